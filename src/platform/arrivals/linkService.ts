import { linkedServices } from '../settings/linkedServices';
import type { LinkService } from './linkService.types';

function connect(): LinkService {
  // Required on demand: without its native module, the package throws as soon as it is loaded.
  const { default: branch }: typeof import('react-native-branch') = require('react-native-branch');
  return {
    getLaunchRecord: async () => (await branch.getLatestReferringParams(true)) ?? {},
    onRecord: (listener) =>
      branch.subscribe({ onOpenComplete: ({ error, params }) => listener({ error, params: params ?? undefined }) }),
  };
}

/** Used in builds without a key for the link service. They only receive links from the operating system. */
const noService: LinkService = {
  getLaunchRecord: async () => ({}),
  onRecord: () => () => {},
};

export const linkService = linkedServices.includes('branch') ? connect() : noService;
