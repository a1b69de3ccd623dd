import type { LinkService } from './linkService.types';

/** Builds without the link service's key get their links from the system alone. */
export const linkService: LinkService = {
  getLaunchRecord: async () => ({}),
  onRecord: () => () => {},
};
