/*
 * Plays the link service in the browser: the launch record is read once from the loaded URL's
 * query, and later records come through the development bridge.
 */
import { readLoadedLink } from '../settings/loadedUrl';
import { onExternalEvent } from './developmentBridge';
import type { LinkRecord, LinkService } from './linkService.types';

/** A URL with a `$deeplink_path` parameter counts as a link of the link service. */
function readLaunchRecord(): LinkRecord {
  const link = readLoadedLink();
  const query = link ? Object.fromEntries(new URL(link).searchParams) : {};
  return query.$deeplink_path ? { ...query, '+clicked_branch_link': true } : {};
}

const launchRecord = readLaunchRecord();
let isLaunchTold = !launchRecord.$deeplink_path;

export const linkService: LinkService = {
  getLaunchRecord: async () => launchRecord,
  onRecord(listener) {
    // Only the first subscriber gets the launch record, and gets it before `onRecord` has returned
    // its unsubscribe function.
    if (!isLaunchTold) listener({ params: launchRecord });
    isLaunchTold = true;
    return onExternalEvent('linkService', (params) => listener({ params }));
  },
};
