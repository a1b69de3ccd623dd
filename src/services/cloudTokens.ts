export type CloudProvider = 'google' | 'dropbox';

/** Stores the provider's new token and answers it; nothing when there is no way to one. */
type Renewal = () => Promise<string | undefined>;

const renewals: Partial<Record<CloudProvider, Renewal>> = {};

/** The cloud drives' own code lies above the clients, so it hands in its way to a fresh token. */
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
