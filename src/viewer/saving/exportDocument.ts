/*
 * Writes the open document to a temporary PDF and hands it to the user, either into the download
 * folder or through the system's share sheet. Both menu entries end in handlePressDownload, which
 * saves the file, passes it to saveOrShareFile, reports failures and finally discards the file.
 * The mode selects the route and the texts.
 */
import { discardFile } from '@/platform/files/discardFile';
import { saveToDownloads, shareFile } from '@/platform/files/exportFile';
import { ToastService } from '@/services/dialogs/toastService';
import { Crashlog } from '@/services/errors/crashlog';
import { scheduleRatingPrompt } from '@/services/ratingPrompt';
import { delay } from '@/services/requestHelpers';
import { getNameWithoutTypeFile, replaceSpecialCharacterOfDocumentName } from '@/services/texts/fileNames';
import { ELEMENT_NAME_CLICK, ELEMENT_PURPOSE_CLICK, TAG_NAME_CLICK } from '@/services/tracking/trackingConstants';
import { TrackingEvent } from '@/services/tracking/trackingEvent';
import { SourceRatingPrompt } from '@/state/rating/ratingSlice';
import { viewerPlatform } from '@/viewer-bridge/viewerPlatform';
import type { OpenViewer } from '../session/OpenViewer';
import type { ViewerMenuEntry } from '../session/viewerMenuEntry';

type Mode = 'Download' | 'SendACopy';

/** The viewer saves every type of document as a PDF. */
const nameOfCopy = (name = '') => `${getNameWithoutTypeFile(replaceSpecialCharacterOfDocumentName(name))}.pdf`;

async function saveOrShareFile(path: string, name: string, mode: Mode) {
  if (mode === 'Download' && viewerPlatform.hasDownloadFolder) {
    // A false result ends this quietly, with neither a success message nor a rating prompt.
    if (!(await saveToDownloads(path, name))) return;
    ToastService.success({ msg: 'Download successfully' });
    scheduleRatingPrompt(SourceRatingPrompt.DOWNLOAD);
    return;
  }
  // The menu must have closed before the system's share sheet opens.
  await delay(viewerPlatform.sheetDelayMs);
  // A download also arrives here on platforms without a download folder, which is why the title
  // still depends on the mode.
  await shareFile(path, name, mode === 'Download' ? 'Download PDF' : 'Send a copy', () =>
    scheduleRatingPrompt(SourceRatingPrompt.DOWNLOAD, true),
  );
}

/** Saves a copy of the document with its annotations, and downloads or shares it. */
async function handlePressDownload(viewer: OpenViewer, mode: Mode = 'Download') {
  const name = nameOfCopy(viewer.document.name);
  let path: string | undefined;
  try {
    path = await viewer.current?.saveDocument();
    // A viewer that is gone and a save without a result are treated like any other failure:
    // reported, and shown to the user.
    if (!path) throw new Error('No file');
    await saveOrShareFile(path, name, mode);
  } catch (error) {
    Crashlog.reportError(error);
    ToastService.error({ msg: mode === 'Download' ? 'The download failed' : 'The copy could not be sent' });
  } finally {
    // Runs after success and failure alike. The export is awaited above, so the file isn't
    // discarded before that call has settled. Without a path, nothing was written that would have
    // to go.
    if (path) await discardFile(path);
  }
}

export function handleSendACopy(viewer: OpenViewer) {
  void TrackingEvent.logEventClick({
    elementName: ELEMENT_NAME_CLICK.SEND_A_COPY,
    elementPurpose: ELEMENT_PURPOSE_CLICK.SEND_A_DOCUMENT_COPY_FROM_VIEWER,
    tagName: TAG_NAME_CLICK.BUTTON,
    elementValue: 'Send a copy',
  });
  return handlePressDownload(viewer, 'SendACopy');
}

/**
 * Takes the viewer first and returns a function that builds the entry, so the menu can create it
 * later without knowing the viewer.
 */
export const downloadEntry =
  (viewer: OpenViewer): ViewerMenuEntry =>
  () => ({
    id: 'download',
    title: 'Download',
    icon: 'basic-download',
    onPress: () => void handlePressDownload(viewer),
  });

export const sendACopyEntry =
  (viewer: OpenViewer): ViewerMenuEntry =>
  () => ({
    id: 'sendACopy',
    title: 'Send a copy',
    icon: 'send-a-copy',
    onPress: () => void handleSendACopy(viewer),
  });
