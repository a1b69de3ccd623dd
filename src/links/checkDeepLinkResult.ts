import { fromBase64 } from '@/platform/basics/base64';
import { AlertService } from '@/services/dialogs/alertService';
import { dispatchAndWait, isSignedIn } from '@/services/storeAccess';
import {
  checkURL,
  DOCLIST_PERSONAL_REGEX,
  DOCLIST_TEAM_REGEX,
  DOCLIST_ZURAVA_REGEX,
  INVITATION_REGISTRATION_TAVIX_USER_REGEX,
  NOTIFICATION_GENERAL_TAB_REGEX,
  NOTIFICATION_INVITE_TAB_REGEX,
  NOTIFICATION_REQUEST_TAB_REGEX,
  OPEN_FORM,
  SHARE_LINK_DOCUMENT_REGEX,
  SHARE_LINK_GUEST_MODE_DOCUMENT_REGEX,
  SIGNIN_REGEX,
  SIGNUP_REGEX,
} from '@/services/texts/linkPatterns';
import { keepInvitation, readInvitation } from '@/session/pendingInvitation';
import { openInvitation } from '@/state/authentication/authenticationSlice';
import { DocumentFilterTypes } from '@/state/document/documentEnums';
import { RouteName } from '@/state/navigation/routeName';
import { NotificationTabFilterTypes } from '@/state/notification/notificationEnums';
import { ImageAssets } from '@/ui/images/imageAssets';
import { DEEPLINK_FLOW, type DeepLinkResult } from './deepLinks';
import { handleDocumentLink } from './documentLinks';
import { handleTemplateLink } from './incomingDocuments';
import { landOn, navigateTo } from './linkResults';

/** Returns the last match, or an empty string. */
export const getStringRegex = (text: string, pattern: RegExp) => text.match(pattern)?.at(-1) ?? '';

/**
 * Decodes the token without verifying its signature and expiration, which the server does: the device's clock may be
 * wrong.
 */
const decodeInvitation = (token: string): { email: string } =>
  JSON.parse(new TextDecoder().decode(fromBase64(token.split('.')[1].replaceAll('-', '+').replaceAll('_', '/'))));

async function handleInvitationLink(url: string): Promise<Partial<DeepLinkResult>> {
  let invitationToken: string;
  let invitationEmail: string;
  try {
    const token = getStringRegex(url, INVITATION_REGISTRATION_TAVIX_USER_REGEX).slice('?token='.length);
    // Mail apps and browsers may escape the equals sign at the end of the token.
    invitationToken = decodeURIComponent(token);
    invitationEmail = decodeInvitation(invitationToken).email;
  } catch {
    return {};
  }
  const screen =
    isSignedIn() &&
    (await dispatchAndWait<RouteName | undefined>((callBack) => openInvitation({ invitationToken, callBack })));
  // Check again, because the request may have shown that the stored session has expired.
  if (!isSignedIn()) {
    // Android reports the link again if the app was killed.
    if (readInvitation().invitationToken !== invitationToken) keepInvitation({ invitationEmail, invitationToken });
    return landOn(RouteName.SIGN_IN);
  }
  return screen ? landOn(screen) : {};
}

function handleDocumentListLink(url: string, pattern: RegExp, selectedTabValue: DocumentFilterTypes) {
  const [, orgId, , , teamId] = getStringRegex(url, pattern).split('/');
  return { ...navigateTo(RouteName.DOCUMENT, { selectedTabValue, orgId, teamId }), persistPayload: true };
}

const handleNotificationLink = (selectedTabValue: NotificationTabFilterTypes) =>
  navigateTo(RouteName.NOTIFICATION, { selectedTabValue });

type LinkHandler = (url: string, flow: DEEPLINK_FLOW) => Partial<DeepLinkResult> | Promise<Partial<DeepLinkResult>>;

const handleSignInLink: LinkHandler = () => (isSignedIn() ? {} : landOn(RouteName.SIGN_IN));

/** Every handler with a matching pattern runs, in this order. Later results override earlier ones. */
const linkHandlers: [RegExp, LinkHandler][] = [
  [SHARE_LINK_DOCUMENT_REGEX, handleDocumentLink],
  [INVITATION_REGISTRATION_TAVIX_USER_REGEX, handleInvitationLink],
  [OPEN_FORM, handleTemplateLink],
  [SIGNUP_REGEX, handleSignInLink],
  [SIGNIN_REGEX, handleSignInLink],
  [DOCLIST_ZURAVA_REGEX, (url) => handleDocumentListLink(url, DOCLIST_ZURAVA_REGEX, DocumentFilterTypes.Zurava)],
  [DOCLIST_TEAM_REGEX, (url) => handleDocumentListLink(url, DOCLIST_TEAM_REGEX, DocumentFilterTypes.Team)],
  [
    DOCLIST_PERSONAL_REGEX,
    (url) => handleDocumentListLink(url, DOCLIST_PERSONAL_REGEX, DocumentFilterTypes.MyDocument),
  ],
  [NOTIFICATION_GENERAL_TAB_REGEX, () => handleNotificationLink(NotificationTabFilterTypes.General)],
  [NOTIFICATION_INVITE_TAB_REGEX, () => handleNotificationLink(NotificationTabFilterTypes.Invites)],
  [NOTIFICATION_REQUEST_TAB_REGEX, () => handleNotificationLink(NotificationTabFilterTypes.Request)],
];

const showGoogleSignInRequired = () =>
  AlertService.show({
    image: ImageAssets.TOAST_INFO,
    title: 'Enable Google sign-in',
    content:
      'Please change your sign-in method to Google to access this document.\nVisit your Profile Settings on a web browser to adjust this setting.',
  });

/**
 * Handles a link and returns the navigation that remains, if any. This can take seconds and prompt the user. Rejects if
 * the link should be ignored.
 */
export async function checkDeepLinkResult(
  url: string,
  flow: DEEPLINK_FLOW = DEEPLINK_FLOW.APP_LINK,
): Promise<DeepLinkResult | undefined> {
  if (checkURL(url, SHARE_LINK_GUEST_MODE_DOCUMENT_REGEX)) {
    showGoogleSignInRequired();
    return undefined;
  }
  const result: DeepLinkResult = { didDeepLinkLand: false, persistPayload: false };
  for (const [pattern, handleLink] of linkHandlers) {
    if (checkURL(url, pattern)) Object.assign(result, await handleLink(url, flow));
  }
  return result;
}
