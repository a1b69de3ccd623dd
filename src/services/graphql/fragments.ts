/*
 * Defines the field selections for users, documents, folders, notifications, organizations, teams
 * and plain responses. Each constant is a parsed `gql` document, which a query interpolates after
 * its own text and spreads by the fragment's name. A field added to or removed from a fragment
 * changes each query that spreads it.
 */
import { gql } from '@apollo/client';

/**
 * GraphQL fragments of the service's records. All queries select the same fields, so that a record from a list can
 * replace a detailed one and vice versa. Documents that use a fragment must append its definition.
 */

export const UserNewNotificationsData = gql`
  fragment UserNewNotificationsData on User {
    notificationStatus {
      general { hasNewNoti unreadCount }
      invites { hasNewNoti unreadCount }
      requests { hasNewNoti unreadCount }
    }
  }
`;

/**
 * Spreads another fragment, whose definition is therefore interpolated at the end. A query that
 * appends `UserData` gets both definitions and needn't append the second one itself.
 */
export const UserData = gql`
  fragment UserData on User {
    ...UserNewNotificationsData
    _id
    deletedAt
    email
    hasJoinedOrg
    name
    avatarRemoteId
    isNotify
    lastLogin
    lastAccessedOrgUrl
    payment { type customerRemoteId }
    metadata {
      hasShownMobileFreeToolsBanner
      hasInformedMyDocumentUpload
      rating { mobileFeedbackModalStatus { status nextModalAppearanceTime } }
    }
    loginService
    createdAt
    isPopularDomain
    migratedOrgUrl
    signatures
    isUsingPassword
    setting { defaultWorkspace }
  }
  ${UserNewNotificationsData}
`;

export const DocumentData = gql`
  fragment DocumentData on Document {
    _id
    name
    enableGoogleSync
    isShared
    bookmarks
    remoteId
    signedUrl
    remoteEmail
    size
    service
    mimeType
    ownerId
    ownerName
    lastModify
    lastAccess
    createdAt
    roleOfDocument
    isPersonal
    shareSetting { permission linkType }
    manipulationStep
    thumbnail
    listUserStar
    documentType
    clientId
    folderData { _id name canOpen }
    folderId
    belongsTo {
      type
      workspaceId
      location { _id name ownedOrgId url }
    }
    imageSignedUrls
  }
`;

/**
 * Selects less of `location` than `DocumentData` does: code that handles both kinds of record
 * can't expect `ownedOrgId` or `url` for a folder.
 */
export const FolderData = gql`
  fragment FolderData on Folder {
    _id
    ownerId
    ownerName
    name
    createdAt
    color
    listUserStar
    totalDocument
    belongsTo { type location { _id name } }
  }
`;

export const BasicResponse = gql`
  fragment BasicResponse on BasicResponse {
    message
    statusCode
  }
`;

/**
 * Has the same fields as `BasicResponse` but another fragment name. A query must spread the name
 * that belongs to the definition it appends.
 */
export const BasicResponseData = gql`
  fragment BasicResponseData on BasicResponse {
    message
    statusCode
  }
`;

/**
 * Results arrive under the names written here, so `is_read` keeps its underscore, unlike the other
 * fields.
 */
export const NotificationData = gql`
  fragment NotificationData on Notification {
    _id
    actor { id name type avatarRemoteId actorData }
    is_read
    entity { id name type avatarRemoteId entityData }
    target { targetId targetName type targetData }
    notificationType
    actionType
    createdAt
  }
`;

/**
 * Asks for three members only, so the number of members must come from `totalMember`, not from the
 * length of `members`.
 */
export const OrganizationData = gql`
  fragment OrganizationData on Organization {
    _id
    name
    avatarRemoteId
    payment { customerRemoteId }
    url
    domain
    totalMember
    isDefault
    userRole
    folders { _id name color }
    members(options: { limit: 3 }) { _id name avatarRemoteId }
  }
`;

/**
 * The user's role is called `roleOfUser` here but `userRole` in `OrganizationData`.
 */
export const TeamData = gql`
  fragment TeamData on Team {
    _id
    name
    avatarRemoteId
    roleOfUser
    folders { _id name color }
  }
`;
