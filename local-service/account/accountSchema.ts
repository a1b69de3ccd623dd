/**
 * Declares, as GraphQL schema text, the user account with its settings and metadata, the payloads
 * of signing in, and the queries and mutations on them. `BasicResponse` is used but not declared
 * here, so the text has to be joined with a schema that declares it. Apart from `_id`, `email` and
 * the elements of lists, output fields are nullable: a resolver that yields null for a user's
 * `email` turns the whole user into null, not just that field. `nextModalAppearanceTime` is a
 * Float because GraphQL's Int has 32 bits, too few for a time in epoch milliseconds.
 */
export const accountSchema = /* GraphQL */ `
  type TabStatus { hasNewNoti: Boolean unreadCount: Int }
  type NotificationStatus { general: TabStatus invites: TabStatus requests: TabStatus }
  type UserPayment { type: String customerRemoteId: String }
  type FeedbackModalStatus { status: String nextModalAppearanceTime: Float }
  type UserRating { mobileFeedbackModalStatus: FeedbackModalStatus }
  type UserMetadata {
    hasShownMobileFreeToolsBanner: Boolean
    hasInformedMyDocumentUpload: Boolean
    rating: UserRating
  }
  type UserSetting { defaultWorkspace: String }

  type User {
    _id: ID!
    notificationStatus: NotificationStatus
    deletedAt: String
    email: String!
    hasJoinedOrg: Boolean
    name: String
    avatarRemoteId: String
    isNotify: Boolean
    lastLogin: String
    lastAccessedOrgUrl: String
    payment: UserPayment
    metadata: UserMetadata
    loginService: String
    createdAt: String
    isPopularDomain: Boolean
    migratedOrgUrl: String
    signatures: [String!]
    isUsingPassword: Boolean
    setting: UserSetting
  }

  type SessionPayload { token: String user: User }
  type SignInPayload { token: String idToken: String refreshToken: String user: User }
  type HandOverCredentials {
    email: String
    token: String
    refreshToken: String
    googleAccessToken: String
    userId: ID
  }
  type SignedPicture { remoteId: String presignedUrl: String }

  enum FeedbackStatus { NEVER_INTERACT OPEN HIDE }
  input MobileFeedbackModalStatusInput { status: FeedbackStatus! isRateLater: Boolean }
  type FeedbackPayload { mobileFeedbackModalStatus: FeedbackModalStatus }
  input HubspotPropertiesInput { key: String! value: String! }

  input VerifyTokenInput { timezoneOffset: Int }

  type Query {
    verifyToken(input: VerifyTokenInput!): SessionPayload
    signinWithTavix(code: String!, timezoneOffset: Int!, redirectUri: String): SignInPayload
    getMe(timezoneOffset: Int, invitationToken: String, skipOnboardingFlow: Boolean): SessionPayload
    getCredentialsFromOpenGoogle(credentialId: String!): HandOverCredentials
    getUserSignatureSignedUrls: [SignedPicture!]
  }

  type Mutation {
    updateUserMobileFreeToolsBanner: User
    deleteSignatureByIndex(index: Int!): User
    updateDefaultWorkspace(orgId: ID!): User
    updateMobileFeedbackModalStatus(input: MobileFeedbackModalStatusInput!): FeedbackPayload
    saveHubspotProperties(input: HubspotPropertiesInput!): BasicResponse
  }
`;
