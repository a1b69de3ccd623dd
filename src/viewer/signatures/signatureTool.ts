/*
 * Connects the viewer's signature tool with the signatures saved in the user's account. On
 * request, the list is loaded and passed to the viewer in one of two forms, depending on the
 * platform. Where loading is slow, progress goes through the store to the overlay. Additions and
 * deletions share one queue, so that an upload ends before a later deletion starts.
 */
import { discardFile } from '@/platform/discardFile';
import { fileStore } from '@/platform/fileStore';
import { SerialQueue } from '@/platform/serialQueue';
import { CRASH_LOG_EVENT, Crashlog } from '@/services/crashlog';
import { socket } from '@/services/socketClient';
import { SocketEvent } from '@/services/socketEvent';
import { dispatch, dispatchAndWait, getState } from '@/services/storeAccess';
import {
  deleteDefaultSignatures,
  getUserSignatureSignedUrls,
  setLoadingSyncSignature,
  setUserSignatureSignedUrls,
} from '@/state/authentication/authenticationSlice';
import type { SignatureSignedUrl } from '@/state/records';
import { viewerPlatform } from '@/viewer-bridge/viewerPlatform';
import { StampImageService } from '../stamps/stampImageService';
import { openedDocument, signedInUser, type ViewerSession } from '../ViewerSession';
import type { CreateViewerFeature } from '../viewerFeature';
import { LoadingSyncSignature } from './LoadingSyncSignature';

const PUBLISH_DELAY_MS = 200;

/** Saved signatures belong to the account: the viewer asks for them and tells when the user adds or deletes one. */
function createSignatureTool({ viewer }: ViewerSession) {
  // Highest progress so far, from 0 to 1. Kept here because the store receives it late and only as
  // a percentage.
  let progress = 0;
  let publishing: ReturnType<typeof setTimeout> | undefined;
  const changes = new SerialQueue();

  /** The account's list changes in the order of the viewer's, since signatures are named by their position. */
  function inOrder(change: () => Promise<void>) {
    // Errors end here as reports, since the event handlers don't wait for the result.
    changes.run(change).catch(Crashlog.reportError);
  }

  function setProgress(value: number) {
    progress = value;
    // Restarts the delay, so of several values in quick succession only the last reaches the
    // store.
    clearTimeout(publishing);
    publishing = setTimeout(
      () => dispatch(setLoadingSyncSignature({ percent: Math.floor(value * 100) })),
      PUBLISH_DELAY_MS,
    );
  }

  async function passToViewer(signatures: SignatureSignedUrl[]) {
    Crashlog.trackEvents({
      eventName: CRASH_LOG_EVENT.IMPORT_SIGNATURE_FIRST_TIME,
      eventInfo: JSON.stringify({ signatures: signatures.length }),
    });
    if (!viewerPlatform.loadsSignaturesSlowly) {
      // This platform takes an object with the addresses by ID, such as { a: '/a', b: '/b' }; the
      // other takes only the addresses, in order.
      const addresses = signatures.map(({ remoteId, presignedUrl }) => [remoteId, presignedUrl]);
      await viewer.current?.saveSignatureAndroid(Object.fromEntries(addresses));
      return;
    }
    // With an empty list there is nothing to wait for, so the overlay stays hidden.
    if (signatures.length > 0) dispatch(setLoadingSyncSignature({ isVisible: true, percent: 0 }));
    await viewer.current?.saveSignatureIOS(signatures.map(({ presignedUrl }) => presignedUrl));
    // Reached only after the viewer has taken the list. The resulting 100 percent makes the
    // overlay hide itself.
    setProgress(1);
    await viewer.current?.setIsAlreadyGotListUserSignatures(true);
    await viewer.current?.selectSignatureTool();
  }

  /** The viewer asks again when it needs them next. */
  function giveUp() {
    void viewer.current?.setIsAlreadyGotListUserSignatures(false);
    if (viewerPlatform.loadsSignaturesSlowly) dispatch(setLoadingSyncSignature({ isVisible: false }));
  }

  function onGetUserListSignature() {
    dispatch(
      getUserSignatureSignedUrls({
        // An error while passing the list on is handled like a failed request, so the overlay
        // doesn't stay open.
        callBackSuccess: (signatures) => void passToViewer(signatures).catch(giveUp),
        callBackFailed: giveUp,
      }),
    );
  }

  async function storeSignature(path: string) {
    const dataUrl = `data:image/png;base64,${await fileStore.readBase64(path)}`;
    // Read before the upload, so the socket event names this user even if the account changes
    // meanwhile.
    const userId = signedInUser()._id;
    try {
      const documentId = openedDocument()._id ?? '';
      const uploaded = await StampImageService.compressAndUploadBase64Image(documentId, dataUrl, true);
      const { remoteId, getSignedUrl, encodeSignatureData } = uploaded;
      // Read after the upload, so signatures added to the list in the meantime are kept.
      const { userSignatureSignedUrls } = getState().authentication;
      // Appended at the end, because positions in the list identify signatures.
      dispatch(setUserSignatureSignedUrls([...userSignatureSignedUrls, { remoteId, presignedUrl: getSignedUrl }]));
      socket.emit(SocketEvent.ADD_NEW_SIGNATURE, {
        _id: userId,
        signedUrl: getSignedUrl,
        encodeSignature: encodeSignatureData,
      });
    } catch (error) {
      Crashlog.reportError(error);
      // The viewer counts one more than the account has, and would delete the wrong one by its position.
      void viewer.current?.setIsAlreadyGotListUserSignatures(false);
    } finally {
      // Runs after success and failure alike, as the image file isn't needed once the upload has
      // been tried.
      await discardFile(path);
    }
  }

  // Sorts a copy, since sorting in place would change the viewer's event. Positions [0, 2] are
  // sent as [2, 0]: removing 2 first leaves 0 pointing at the same signature.
  const deleteSignatures = (positions: number[]) =>
    dispatchAndWait<void>((resolve) => {
      // From the last on: each deletion moves up those behind it.
      const signatures = [...positions].sort((a, b) => b - a);
      return deleteDefaultSignatures({ signatures, callBackSuccess: resolve, callBackFailure: resolve });
    });

  return {
    onGetUserListSignature,

    onAddNewSignature({ onSignatureChangeValue: path }: { onSignatureChangeValue: string }) {
      // An empty path means there is no image to store.
      if (path) inOrder(() => storeSignature(path));
    },

    onDeleteSignature({ onSignatureChangeValue: positions }: { onSignatureChangeValue: number[] }) {
      inOrder(() => deleteSignatures(positions));
    },

    /** Only growing values below 1 count; the last one comes when the viewer has taken the list. */
    onProgressLoadingSignature({ progress: value }: { progress: number }) {
      // After 0.5, a late 0.3 is ignored, so the ring never moves back. A reported 1 is ignored
      // too, as `passToViewer` sets it.
      if (viewerPlatform.loadsSignaturesSlowly && value > progress && value < 1) setProgress(value);
    },
  };
}

/**
 * The overlay is left out where signatures load quickly, because no progress is reported there.
 */
export const savedSignatures: CreateViewerFeature = (session) => ({
  eventHandlers: createSignatureTool(session),
  Overlay: viewerPlatform.loadsSignaturesSlowly ? LoadingSyncSignature : undefined,
});
