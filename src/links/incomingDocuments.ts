import { currentUserId } from '@/services/requests/currentUser';
import { dispatch, getState, isSignedIn } from '@/services/storeAccess';
import { getIsWorkspaceReady } from '@/state/authentication/authenticationSelectors';
import { selectWorkspaceBeforeUpload } from '@/state/authentication/authenticationSlice';
import { createDocumentByTemplateId } from '@/state/document/documentSlice';
import { setShareExtensionFileWaitingLogin, setTemplateDeepLink } from '@/state/documentUpload/documentUploadSlice';
import { RouteName } from '@/state/navigation/routeName';
import { openFromOutside } from '@/ui/openFromOutside';
import { addUnopened, readUnopened, type Unopened } from '@/viewer/outbox/unopenedFiles';
import type { CopiedFile } from './copyIncomingFile';
import { readQuery } from './findDeliveredLink';

/** Puts the user's oldest unopened file or form into the store, where `useOpenIncomingFiles` finds it. */
export function showNextFile() {
  const userId = currentUserId();
  const canUpload = getIsWorkspaceReady(getState());
  const own = readUnopened().filter(
    ({ isOpen, isPostponed, ownerId }) => !isOpen && (canUpload || !isPostponed) && (!ownerId || ownerId === userId),
  );
  // Forms wait for an account, files don't.
  const next = own.find(({ file }) => file || userId) ?? own.at(0);
  dispatch(setShareExtensionFileWaitingLogin(next?.file));
  dispatch(setTemplateDeepLink(next?.templateLink));
}

/** Selects the workspace for the new document, then offers to open it. Until then, it is kept on the device. */
function offer(document: Pick<Unopened, 'file' | 'templateLink'>) {
  addUnopened({ ...document, ownerId: currentUserId() });
  dispatch(selectWorkspaceBeforeUpload({ callbackSuccess: showNextFile, callbackCancelled: showNextFile }));
}

export function openIncomingFile({ uri: urlLocal, name: nameDocument, size: sizeFile }: CopiedFile) {
  if (sizeFile > 0) offer({ file: { fromShareExtension: true, urlLocal, nameDocument, sizeFile } });
}

/** Returns undefined for links with missing or repeated parameters. */
function readForm(templateLink: string) {
  const query = readQuery(templateLink);
  const [from, remoteId, source] = ['from', 'remoteId', 'source'].map((name) => query.getAll(name));
  if ([from, remoteId, source].some((values) => values.length !== 1)) return undefined;
  return { from: from[0], remoteId: remoteId[0], source: source[0] };
}

export function createDocumentByTemplateDeepLink(templateLink: string, open: (params: object) => void) {
  const form = readForm(templateLink);
  const callbackSuccess = (documentId: string) => open({ documentId, fromTemplateLink: true });
  if (form) dispatch(createDocumentByTemplateId({ ...form, callbackSuccess }));
}

/** A form needs an account, so signed-out users are led to the sign-in page first. */
export function handleTemplateLink(templateLink: string) {
  if (!readForm(templateLink)) return {};
  offer({ templateLink });
  if (!isSignedIn()) void openFromOutside(RouteName.SIGN_IN);
  return {};
}
