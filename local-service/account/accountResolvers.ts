/*
 * Answers the GraphQL operations on a user's own account, from sign-in to signatures and
 * preferences. Each resolver gets its input and a call with the person, session and services that
 * it needs. Signing in trades a single-use code or ticket for a person, for whom `Sessions` then
 * opens a session. Mutations change the person's record in place, without a step for saving.
 * `fail` throws, so the code after a check can rely on it.
 */
import { organizationRole } from '../database/access';
import { fail } from '../database/errors';
import { removeImages } from '../documents/images';
import { acceptInvitationToken } from '../organizations/invitations';
import { done, type Resolvers } from '../server/operations';
import { accountSchema } from './accountSchema';
import { isContactProperty } from './contactProperties';
import { userView } from './userView';

/**
 * In seconds, unlike `Date.now()`: 1,209,600.
 */
const twoWeeks = 14 * 24 * 3600;

export const accountResolvers: Resolvers<'live' | 'signedTokens' | 'sessions' | 'storage' | 'cloudAccounts'> = {
  schema: accountSchema,
  queries: {
    // A request can get this far with an expired access token, so that is checked here. The new
    // token doesn't end the old one, which stays valid until its own time is up. Without a
    // session, no token is issued.
    verifyToken: (_input, call) => {
      const { person, service, session } = call;
      if (call.hasExpiredToken) fail('token_expired');
      if (person.deletedAt !== null) fail('user_not_found');
      return { token: session && service.sessions.newAccessToken(session), user: userView(call.database, person) };
    },

    signinWithTavix: ({ code, redirectUri }: { code: string; redirectUri?: string | null }, { service, database }) => {
      // This uses up the code even if it fails, so another attempt needs a new one.
      const person = service.sessions.redeemCode(code, redirectUri);
      // The first sign-in turns 0 into the creation time, so `lastLogin` equals `createdAt` until
      // the second sign-in sets the current time.
      person.lastLogin = person.lastLogin === 0 ? person.createdAt : Date.now();
      const tokens = service.sessions.open(person);
      return {
        token: tokens.accessToken,
        idToken: tokens.idToken,
        refreshToken: tokens.refreshToken,
        user: userView(database, person),
      };
    },

    getMe: ({ invitationToken }: { invitationToken?: string | null }, call) => {
      const { person, service, session } = call;
      // Comes before `userView`, so that the returned user reflects the accepted invitation.
      if (invitationToken) acceptInvitationToken(call, invitationToken);
      return { token: session && service.sessions.newAccessToken(session), user: userView(call.database, person) };
    },

    getCredentialsFromOpenGoogle: (
      { credentialId }: { credentialId: string },
      { service, session, isRejected: isRefused },
    ) => {
      // The ticket in the link is enough. Sending a session's tokens along would only expose them.
      if (session || isRefused) fail('bad_request', 'Ask for this without the headers of a session.');
      // Spends the ticket, so opening the same link again fails.
      const person = service.sessions.redeemLoginTicket(credentialId);
      const tokens = service.sessions.open(person);
      return {
        email: person.email,
        token: tokens.accessToken,
        refreshToken: tokens.refreshToken,
        googleAccessToken: service.cloudAccounts.accessTokenFor({
          provider: 'google',
          email: person.email,
          scope: 'https://www.googleapis.com/auth/drive',
          clientId: 'hand-over',
          isOffline: false,
        }).access_token,
        userId: person._id,
      };
    },

    // Keeps the order of `person.signatures`, since `deleteSignatureByIndex` takes positions in
    // that list.
    getUserSignatureSignedUrls: (_input, { person, service, origin }) =>
      person.signatures.map((remoteId) => ({
        remoteId,
        presignedUrl: service.storage.sign(origin, remoteId, 'GET', person._id),
      })),
  },
  mutations: {
    updateUserMobileFreeToolsBanner: (_input, { person, database }) => {
      person.hasShownMobileFreeToolsBanner = true;
      return userView(database, person);
    },

    deleteSignatureByIndex: ({ index }: { index: number }, { person, service, database }) => {
      // `splice` counts negative indexes from the end, so -1 would delete the last signature. An
      // index past the end, such as 2 of 2 signatures, removes nothing and also ends in
      // `not_found`.
      const [remoteId] = index < 0 ? [] : person.signatures.splice(index, 1);
      if (!remoteId) fail('not_found');
      removeImages(service, [remoteId]);
      return userView(database, person);
    },

    updateDefaultWorkspace: ({ orgId }: { orgId: string }, { person, database }) => {
      // A user's own space has the user's id and no organization record, so only other ids need a
      // role.
      const isOwnSpace = orgId === person._id;
      if (!isOwnSpace && !organizationRole(person, database.organizations.get(orgId))) fail('no_permission');
      person.defaultWorkspace = orgId;
      return userView(database, person);
    },

    updateMobileFeedbackModalStatus: (
      { input }: { input: { status: string; isRateLater?: boolean | null } },
      { person },
    ) => {
      // An old date would show the prompt again, so clear it unless the user chose "later".
      const nextModalAppearanceTime = input.isRateLater ? Math.floor(Date.now() / 1000) + twoWeeks : null;
      person.feedbackPrompt = { status: input.status, nextModalAppearanceTime };
      return { mobileFeedbackModalStatus: person.feedbackPrompt };
    },

    saveHubspotProperties: ({ input: { key, value } }: { input: { key: string; value: string } }, { person }) => {
      // Checked before writing, because the key becomes a property name on the person's record.
      if (!isContactProperty(key, value)) fail('invalid_input', `${key} can't be this.`);
      person.contactProperties[key] = value;
      return done;
    },
  },
};
