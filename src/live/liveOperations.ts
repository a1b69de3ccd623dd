import { gql } from '@apollo/client';
import { FolderData } from '@/services/fragments';

// The user's own folders are announced from every workspace, and only this field tells which one.
const LiveFolderData = gql`
  fragment LiveFolderData on Folder {
    ...FolderData
    belongsTo {
      workspaceId
    }
  }
  ${FolderData}
`;

export const SUB_CREATE_FOLDER = gql`
  subscription createFolderSubscription($input: CreateFolderSubscriptionInput!) {
    createFolderSubscription(input: $input) {
      folder {
        ...LiveFolderData
      }
      clientId
    }
  }
  ${LiveFolderData}
`;

export const SUB_UPDATE_FOLDER = gql`
  subscription updateFolderSubscription($input: UpdateFolderSubscriptionInput!) {
    updateFolderSubscription(input: $input) {
      folder {
        ...LiveFolderData
      }
      userId
      subscriptionEvent
    }
  }
  ${LiveFolderData}
`;
