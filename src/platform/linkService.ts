import { linkedServices } from './linkedServices';
import type { LinkService } from './linkService.types';

function connect(): LinkService {
  // Loaded only where it is linked: without its native half it fails at once.
  const { default: branch }: typeof import('react-native-branch') = require('react-native-branch');
  return {
    getLaunchRecord: async () => (await branch.getLatestReferringParams(true)) ?? {},
    onRecord: (listener) =>
      branch.subscribe({ onOpenComplete: ({ error, params }) => listener({ error, params: params ?? undefined }) }),
  };
}

/** Builds without the link service's key get their links from the system alone. */
const noService: LinkService = {
  getLaunchRecord: async () => ({}),
  onRecord: () => () => {},
};

export const linkService = linkedServices.includes('branch') ? connect() : noService;
