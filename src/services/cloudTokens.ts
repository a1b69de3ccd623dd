export type CloudProvider = 'google' | 'dropbox';

interface CloudAccess {
  /** Stores the provider's new token and answers it; nothing when there is no way to one. */
  renew(): Promise<string | undefined>;
  /** Leaves the account at the provider; what the app has stored of it goes by itself. */
  leave?(accessToken: string): Promise<void>;
}

const accesses: Partial<Record<CloudProvider, CloudAccess>> = {};

/** The cloud drives' own code lies above the clients and above sign-out, so it hands in its ways. */
export function setCloudAccess(provider: CloudProvider, access: CloudAccess) {
  accesses[provider] = access;
}

export async function renewCloudToken(provider: CloudProvider) {
  try {
    return await accesses[provider]?.renew();
  } catch {
    return undefined;
  }
}

export const leaveCloudAccount = async (provider: CloudProvider, accessToken: string) =>
  accesses[provider]?.leave?.(accessToken);
