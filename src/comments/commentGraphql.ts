/*
 * Defines the GraphQL query for people who can be mentioned.
 */
import { gql } from '@apollo/client';

export const GET_MENTION_LIST = gql`
  query getMentionList($input: MentionListInput!) {
    getMentionList(input: $input) {
      mentionList { _id email name avatarRemoteId }
    }
  }
`;
