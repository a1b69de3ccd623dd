export type CloudProvider = 'google' | 'dropbox';

/** Fetches and stores a new access token. Resolves to undefined if that isn't possible. */
type Renewal = () => Promise<string | undefined>;

const renewals: Partial<Record<CloudProvider, Renewal>> = {};

/** Registers how to renew a provider's token. The API clients can't import that code, because it depends on them. */
export function setCloudRenewal(provider: CloudProvider, renewal: Renewal) {
  renewals[provider] = renewal;
}

export async function renewCloudToken(provider: CloudProvider) {
  try {
    return await renewals[provider]?.();
  } catch {
    return undefined;
  }
}
