/*
 * Holds the GraphQL documents behind the session calls. Documents that need the whole user spread
 * the UserData fragment and append its definition, without which the server would refuse them. The
 * name of a root field is also the key of the result, so renaming one means changing the type of
 * its call as well.
 */
import { gql } from '@apollo/client';
import { UserData } from '@/services/graphql/fragments';

export const VERIFY_TOKEN = gql`
  query verifyToken($input: VerifyTokenInput!) {
    verifyToken(input: $input) {
      token
      user {
        ...UserData
      }
    }
  }
  ${UserData}
`;

/**
 * Has the same operation name as the document above, so whatever goes by that name can't tell the
 * two apart.
 */
export const QUERY_USER_TO_SELECT_WORKSPACE = gql`
  query verifyToken($input: VerifyTokenInput!) {
    verifyToken(input: $input) {
      token
      user {
        payment {
          type
        }
        setting {
          defaultWorkspace
        }
        email
        isPopularDomain
        lastAccessedOrgUrl
      }
    }
  }
`;

export const UPDATE_ANNOUNCEMENT_BAR = gql`
  mutation updateUserMobileFreeToolsBanner {
    updateUserMobileFreeToolsBanner {
      metadata {
        hasShownMobileFreeToolsBanner
      }
    }
  }
`;

/**
 * Despite the operation's name, the variable is a position in the list and not an id.
 */
export const DELETE_SIGNATURE_BY_ID = gql`
  mutation DeleteSignatureById($index: Int!) {
    deleteSignatureByIndex(index: $index) {
      signatures
    }
  }
`;

export const GET_USER_SIGNATURE_SIGNED_URLS = gql`
  query getUserSignatureSignedUrls {
    getUserSignatureSignedUrls {
      remoteId
      presignedUrl
    }
  }
`;

/**
 * The code and the offset are required, so the server refuses a call without them before running
 * it; the redirect address may be left out.
 */
export const SIGN_IN_BY_TAVIX = gql`
  query signinWithTavix($code: String!, $timezoneOffset: Int!, $redirectUri: String) {
    signinWithTavix(code: $code, timezoneOffset: $timezoneOffset, redirectUri: $redirectUri) {
      token
      idToken
      refreshToken
      user {
        ...UserData
      }
    }
  }
  ${UserData}
`;

/**
 * hasJoinedOrg is selected next to the fragment, so a user from the other documents here comes
 * without it unless the fragment contains it.
 */
export const GET_ME_QUERY = gql`
  query getMe($timezoneOffset: Int, $invitationToken: String, $skipOnboardingFlow: Boolean) {
    getMe(
      timezoneOffset: $timezoneOffset
      invitationToken: $invitationToken
      skipOnboardingFlow: $skipOnboardingFlow
    ) {
      token
      user {
        ...UserData
        hasJoinedOrg
      }
    }
  }
  ${UserData}
`;

/**
 * The operation and its root field have different names: the result is found under
 * getCredentialsFromOpenGoogle.
 */
export const GET_CREDENTIALS_FROM_OPEN_GOOGLE = gql`
  query getCredentialsForOpenGoogleFromMobile($credentialId: String!) {
    getCredentialsFromOpenGoogle(credentialId: $credentialId) {
      email
      token
      refreshToken
      googleAccessToken
      userId
    }
  }
`;

export const UPDATE_DEFAULT_WORKSPACE = gql`
  mutation updateDefaultWorkspace($orgId: ID!) {
    updateDefaultWorkspace(orgId: $orgId) {
      setting {
        defaultWorkspace
      }
    }
  }
`;
