/*
 * Keeps the viewer's list of saved signatures in step with the account. A request from the viewer
 * fetches the list through the store, and `passToViewer` hands it over and records its order in
 * `shown`. Additions and deletions change `shown` at once, so that later positions from the viewer
 * still match, while the work on the service waits in one queue. A failed load, upload or deletion
 * clears the viewer's flag for having the list, which makes it load the list again.
 */
import { SerialQueue } from '@/platform/basics/serialQueue';
import { discardFile } from '@/platform/files/discardFile';
import { fileStore } from '@/platform/files/fileStore';
import { ToastService } from '@/services/dialogs/toastService';
import { CRASH_LOG_EVENT, Crashlog } from '@/services/errors/crashlog';
import { socket } from '@/services/socket/socketClient';
import { SocketEvent } from '@/services/socket/socketEvent';
import { dispatch, dispatchAndWait, getState } from '@/services/storeAccess';
import { getUserSignatureSignedUrlsApi } from '@/session/authenticationApi';
import {
  deleteDefaultSignatures,
  getUserSignatureSignedUrls,
  setLoadingSyncSignature,
  setUserSignatureSignedUrls,
} from '@/state/authentication/authenticationSlice';
import type { SignatureSignedUrl } from '@/state/records';
import { viewerPlatform } from '@/viewer-bridge/viewerPlatform';
import type { OpenViewer } from '../session/OpenViewer';
import { signedInUser } from '../session/signedInUser';
import type { CreateViewerFeature } from '../session/viewerFeature';
import { StampImageService } from '../stamps/stampImageService';
import { LoadingSyncSignature } from './LoadingSyncSignature';

/**
 * Each new value restarts this wait, so a burst of progress reports reaches the store as one
 * update with the latest value.
 */
const PUBLISH_DELAY_MS = 200;

/** `remoteId` is undefined while the image is uploading, and if the upload fails. */
interface ShownSignature {
  /**
   * `storeSignature` sets this on the same object that is in `shown`, so a later deletion can find
   * the id.
   */
  remoteId?: string;
}

/**
 * Asks the service instead of the store, because `deleteSignatures` needs the account's current
 * order. A response without data counts as an empty list.
 */
async function readSignatures() {
  const { data } = await getUserSignatureSignedUrlsApi();
  return data?.getUserSignatureSignedUrls ?? [];
}

/**
 * Saved signatures belong to the user's account. The viewer requests them, and reports when the user adds or deletes
 * one.
 */
function createSignatureTool(viewer: OpenViewer) {
  // A fraction from 0 to 1. The store gets it as a whole percentage.
  let progress = 0;
  let publishing: ReturnType<typeof setTimeout> | undefined;
  const changes = new SerialQueue();
  /** In the viewer's order. The viewer refers to signatures by position, which may differ in the account. */
  let shown: ShownSignature[] = [];

  // The event handlers don't wait for a change, so an error that it doesn't handle itself ends up
  // in the crash log here.
  function inOrder(change: () => Promise<void>) {
    changes.run(change).catch(Crashlog.reportError);
  }

  function setProgress(value: number) {
    progress = value;
    clearTimeout(publishing);
    // Rounds down, so 0.999 is published as 99 and only a value of 1 gives 100.
    publishing = setTimeout(
      () => dispatch(setLoadingSyncSignature({ percent: Math.floor(value * 100) })),
      PUBLISH_DELAY_MS,
    );
  }

  // Entries without an id or a URL are left out of the viewer's list and of `shown` alike, which
  // keeps their positions equal. If the account holds A, an entry without a URL, and C, then C has
  // position 1 here but 2 in the account.
  async function updateViewer(stored: SignatureSignedUrl[]) {
    const signatures = stored.flatMap(({ remoteId, presignedUrl }) =>
      remoteId && presignedUrl ? { remoteId, presignedUrl } : [],
    );
    if (viewerPlatform.loadsSignaturesSlowly) {
      await viewer.current?.saveSignatureIOS(signatures.map(({ presignedUrl }) => presignedUrl));
    } else {
      const urls = signatures.map(({ remoteId, presignedUrl }) => [remoteId, presignedUrl]);
      await viewer.current?.saveSignatureAndroid(Object.fromEntries(urls));
    }
    // Set after the viewer call, so that a rejected call leaves the previous order in place.
    shown = signatures;
  }

  async function passToViewer(signatures: SignatureSignedUrl[]) {
    Crashlog.trackEvents({
      eventName: CRASH_LOG_EVENT.IMPORT_SIGNATURE_FIRST_TIME,
      eventInfo: JSON.stringify({ signatures: signatures.length }),
    });
    const isSlow = viewerPlatform.loadsSignaturesSlowly;
    // An empty list has nothing to load, so the overlay stays hidden.
    if (isSlow && signatures.length > 0) dispatch(setLoadingSyncSignature({ isVisible: true, percent: 0 }));
    await updateViewer(signatures);
    if (!isSlow) return;
    setProgress(1);
    // Must come before the tool is selected, because the viewer requests the list again while this
    // flag is false.
    await viewer.current?.setIsAlreadyGotListUserSignatures(true);
    await viewer.current?.selectSignatureTool();
  }

  /** Makes the viewer request the signatures again when it next needs them. */
  function giveUp() {
    void viewer.current?.setIsAlreadyGotListUserSignatures(false);
    if (viewerPlatform.loadsSignaturesSlowly) dispatch(setLoadingSyncSignature({ isVisible: false }));
  }

  function onGetUserListSignature() {
    dispatch(
      getUserSignatureSignedUrls({
        callBackSuccess: (signatures) => void passToViewer(signatures).catch(giveUp),
        callBackFailed: giveUp,
      }),
    );
  }

  async function storeSignature(path: string, signature: ShownSignature) {
    const dataUrl = `data:image/png;base64,${await fileStore.readBase64(path)}`;
    // Read before waiting for the upload, during which another user may sign in.
    const userId = signedInUser()._id;
    try {
      const uploaded = await StampImageService.compressAndUploadBase64Image(viewer.documentId, dataUrl, true);
      const { remoteId, getSignedUrl, encodeSignatureData } = uploaded;
      signature.remoteId = remoteId;
      // Read after the upload, so that changes made to the list in the meantime are kept.
      const { userSignatureSignedUrls } = getState().authentication;
      dispatch(setUserSignatureSignedUrls([...userSignatureSignedUrls, { remoteId, presignedUrl: getSignedUrl }]));
      socket.emit(SocketEvent.ADD_NEW_SIGNATURE, {
        _id: userId,
        signedUrl: getSignedUrl,
        encodeSignature: encodeSignatureData,
      });
    } catch (error) {
      Crashlog.reportError(error);
      // The viewer shows a signature that wasn't saved, so it has to load the list again.
      void viewer.current?.setIsAlreadyGotListUserSignatures(false);
    } finally {
      await discardFile(path);
    }
  }

  // The service deletes by position in its own list, so the ids are looked up in a fresh copy: for
  // id c in the account's list a, b, c it sends 2. If no id matches, as after a failed upload,
  // nothing is sent.
  async function deleteSignatures(ids: string[]) {
    const isChosen = ({ remoteId }: SignatureSignedUrl) => ids.includes(remoteId ?? '');
    const signatures = (await readSignatures()).flatMap((each, position) => (isChosen(each) ? position : []));
    if (signatures.length === 0) return;
    // Both callbacks resolve the promise, so a reported failure still reaches the check below.
    const isDeleted = await dispatchAndWait<boolean>((resolve) =>
      deleteDefaultSignatures({
        signatures,
        callBackSuccess: () => resolve(true),
        callBackFailure: () => resolve(false),
      }),
    );
    if (isDeleted) return;
    // The deletion may have succeeded although the response was lost.
    const held = await readSignatures();
    if (!held.some(isChosen)) return;
    // The handler has already taken the entries out of `shown`. This restores them there and in
    // the viewer before the error is reported.
    await updateViewer(held);
    throw new Error('The service still has the signature');
  }

  /** The viewer has already removed the signature from its list, so it has to load the list again. */
  function reportDeletionError(error: unknown) {
    Crashlog.reportError(error);
    ToastService.error({ msg: 'Your signature could not be deleted. Please try again!' });
    giveUp();
  }

  return {
    onGetUserListSignature,

    onAddNewSignature({ onSignatureChangeValue: path }: { onSignatureChangeValue: string }) {
      if (!path) return;
      const signature: ShownSignature = {};
      // Added before the upload, because the viewer already counts the new signature in its
      // positions.
      shown.push(signature);
      inOrder(() => storeSignature(path, signature));
    },

    onDeleteSignature({ onSignatureChangeValue: positions }: { onSignatureChangeValue: number[] }) {
      // All positions refer to the list before the deletion, so they are looked up first. With A,
      // B, C and positions 0 and 2, A and C go and B stays; removing them one by one would shift C
      // to 1.
      const removed = positions.map((position) => shown[position]);
      shown = shown.filter((signature) => !removed.includes(signature));
      // The ids are read when the queue gets here, not when the event arrives. A signature deleted
      // during its upload has its id by then.
      inOrder(() =>
        deleteSignatures(removed.flatMap((signature) => signature?.remoteId ?? [])).catch(reportDeletionError),
      );
    },

    /** Ignores values that don't increase. `passToViewer` sets the last one once the viewer has the list. */
    onProgressLoadingSignature({ progress: value }: { progress: number }) {
      if (viewerPlatform.loadsSignaturesSlowly && value > progress && value < 1) setProgress(value);
    },
  };
}

export const savedSignatures: CreateViewerFeature = ({ viewer }) => ({
  eventHandlers: createSignatureTool(viewer),
  overlay: viewerPlatform.loadsSignaturesSlowly && <LoadingSyncSignature />,
});
