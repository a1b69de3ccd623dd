export type CloudProvider = 'google' | 'dropbox';

/** Fetches and stores a new access token. Resolves to undefined if that isn't possible. */
type Renewal = () => Promise<string | undefined>;

const renewals: Partial<Record<CloudProvider, Renewal>> = {};

/** Registers how to renew a provider's token. The API clients can't import that code, because it depends on them. */
export function setCloudRenewal(provider: CloudProvider, renewal: Renewal) {
  renewals[provider] = renewal;
}

const running: Partial<Record<CloudProvider, Promise<string | undefined>>> = {};

/** Simultaneous calls share one renewal, because Google's library cancels the previous one. */
export function renewCloudToken(provider: CloudProvider) {
  const renew = async () => renewals[provider]?.();
  running[provider] ??= renew()
    .catch(() => undefined)
    .finally(() => delete running[provider]);
  return running[provider];
}
