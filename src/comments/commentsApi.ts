/*
 * Fetches the people who can be mentioned in a document, optionally by a search key.
 */
import { query } from '@/services/requests/calls';
import * as operations from './commentGraphql';

/**
 * Keep in step with the fields that `GET_MENTION_LIST` selects.
 */
export interface MentionCandidate {
  _id: string;
  email: string;
  name?: string;
  avatarRemoteId?: string;
}

export const getMentionListApi = ({ documentId, searchKey }: { documentId: string; searchKey?: string }) =>
  query<{ getMentionList: { mentionList: MentionCandidate[] } }>(operations.GET_MENTION_LIST, {
    input: { documentId, searchKey, excludeUserIds: [] },
  });
