/*
 * Turns a document link into the navigation that remains. handleDocumentLink reads the query and
 * picks one of three paths: an access request, a document from Google Drive, or a plain document.
 * The first two make requests before they decide, and may show a dialog, navigate or start a
 * sign-in themselves, in which case they return an empty result. The current screen and the
 * store's session state influence all three.
 */
import { queryGetDocumentDetail } from '@/documents/documentsApi';
import { ConfirmModalService } from '@/services/dialogs/confirmModalService';
import { ERROR_CODE } from '@/services/errors/errorTables';
import { extractError } from '@/services/errors/extractError';
import { isConnectionFailure } from '@/services/errors/handleError';
import { delay } from '@/services/requestHelpers';
import { whileAppLoading } from '@/services/requests/loading';
import { dispatch, getState, isSignedIn } from '@/services/storeAccess';
import { AppOpenSource } from '@/services/tracking/trackingConstants';
import { TrackingEvent } from '@/services/tracking/trackingEvent';
import { getCredentialsFromOpenGoogleApi } from '@/session/authenticationApi';
import { queryGetShareesDocument } from '@/sharing/sharingApi';
import { setGoogleAuthorize } from '@/state/authentication/authenticationSlice';
import { NavigationService } from '@/state/navigation/navigationService';
import { RouteName } from '@/state/navigation/routeName';
import { NotificationTabFilterTypes } from '@/state/notification/notificationEnums';
import { ImageAssets } from '@/ui/images/imageAssets';
import { DEEPLINK_FLOW, type DeepLinkResult } from './deepLinks';
import { readQuery } from './findDeliveredLink';
import { navigateTo } from './linkResults';
import { signInFromDrive } from './signInFromDrive';

type Result = Partial<DeepLinkResult>;

const isOn = (...screens: RouteName[]) => screens.some(NavigationService.checkMatchScreen);

/**
 * Errors after which the not-found page is shown. A missing permission is kept apart, because it
 * gets a dialog instead.
 */
const UNREACHABLE: string[] = [
  ERROR_CODE.BAD_REQUEST,
  ERROR_CODE.DOCUMENT_HAS_BEEN_DELETED,
  ERROR_CODE.FORBIDDEN_RESOURCE,
  ERROR_CODE.INVALID_INPUT,
];

/**
 * Other codes than these show nothing here, and the caller still stops the navigation.
 */
function showAccessRequestError(error: unknown) {
  const { code } = extractError(error);
  if (UNREACHABLE.includes(code)) NavigationService.navigate(RouteName.DOCUMENT_NOT_FOUND);
  if (code !== ERROR_CODE.NO_PERMISSION) return;
  void ConfirmModalService.show({
    image: ImageAssets.TOAST_WARNING,
    title: 'Permission denied',
    content: 'You do not have permission to access this file.',
    labelButtonYes: 'Got It',
  });
}

/** Handles links in emails about access requests. Opens the requests if the user can still share the document. */
export async function deeplinkToNotificationScreen(documentId: string): Promise<Result> {
  if (!isSignedIn()) return {};
  try {
    // The requests run one after the other, and the first failure skips the second. Their return
    // values aren't read here; what counts is whether they reject.
    await whileAppLoading(async () => {
      await queryGetDocumentDetail(documentId);
      await queryGetShareesDocument(documentId);
    });
  } catch (error) {
    // The notification screen shows connection errors itself.
    if (!isConnectionFailure(error)) {
      showAccessRequestError(error);
      return {};
    }
  }
  // Reached after success and also after a connection failure.
  return navigateTo(RouteName.NOTIFICATION, { selectedTabValue: NotificationTabFilterTypes.Request });
}

const OPEN_FROM_DRIVE_DELAY_MS = 500;

/**
 * Waits half a second before asking for the credentials. The wait is part of the wrapped function,
 * so the loading state covers it too. On the viewer, or on the document list before
 * finishedSetZurava is set, the same request runs without that loading state.
 */
function fetchDriveCredentials(credentialId: string) {
  const fetchCredentials = async () => {
    await delay(OPEN_FROM_DRIVE_DELAY_MS);
    return (await getCredentialsFromOpenGoogleApi({ credentialId })).getCredentialsFromOpenGoogle;
  };
  const isAtHomeEarly = isOn(RouteName.DOCUMENT) && !getState().authentication.finishedSetZurava;
  return isOn(RouteName.VIEWER) || isAtHomeEarly ? fetchCredentials() : whileAppLoading(fetchCredentials);
}

/** Opens a document from Google Drive. The credentials say which account it belongs to. */
async function openFromDrive(documentId: string, credentialId: string): Promise<Result> {
  void TrackingEvent.logAppOpen(AppOpenSource.OPEN_GOOGLE);
  const credentials = await fetchDriveCredentials(credentialId);
  if (!credentials) return {};
  // There is no account to compare with yet, so the sign-in takes over with the document id. It
  // isn't awaited, and the empty result leaves the caller nothing to navigate to.
  if (!isSignedIn()) {
    void signInFromDrive(credentials, documentId);
    return {};
  }
  // Read after the credentials have arrived, so a screen change during that wait is taken into
  // account. It applies to both results below.
  const didDeepLinkLand = isOn(RouteName.VIEWER, RouteName.REQUEST_ACCESS_DOCUMENT, RouteName.DOCUMENT_LOADING);
  const { email, googleAccessToken: accessToken } = credentials;
  if (email !== getState().authentication.currentUser.email) {
    const params = { documentId, credentialsFromOpenGoogleData: credentials };
    return { ...navigateTo(RouteName.WRONG_ACCOUNT, params), didDeepLinkLand };
  }
  // The token has to be in the store before the caller follows the returned navigation to the
  // loading screen.
  dispatch(setGoogleAuthorize({ accessToken, email }));
  return { ...navigateTo(RouteName.DOCUMENT_LOADING, { documentId, fromGoogle: true }), didDeepLinkLand };
}

const findDocumentId = (url: string) => /viewer\/([^/?&]+)/.exec(url)?.[1] ?? '';

export async function handleDocumentLink(url: string, flow: DEEPLINK_FLOW): Promise<Result> {
  const documentId = findDocumentId(url);
  const query = readQuery(url);
  // Checked before the credentials, so a link with both parameters is treated as an access
  // request.
  if (query.get('action') === 'request_access') {
    if (!getState().authentication.fetchTokenSuccess) return { needsAccount: true };
    return deeplinkToNotificationScreen(documentId);
  }
  const credentialId = query.get('credentials-id');
  if (credentialId) return openFromDrive(documentId, credentialId);

  const params = { documentId, ...(flow === DEEPLINK_FLOW.BRANCH ? { fromEmail: true } : { fromDeeplink: true }) };
  // The id in the store counts only while the viewer is showing; on another screen, the same
  // document is loaded again.
  const isOpen = isOn(RouteName.VIEWER) && getState().document.documentDetail._id === documentId;
  return isOpen ? {} : navigateTo(RouteName.DOCUMENT_LOADING, params);
}
