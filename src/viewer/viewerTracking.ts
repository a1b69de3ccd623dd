/*
 * Turns what happens in the viewer into tracking events. `trackingEventLoaded` reports an opened
 * document with its timings and origin, `trackingEventAnnotations` reports annotation changes, and
 * the `viewerReports` feature forwards reports that come from the viewer itself. Property values
 * such as flags and times are mostly sent as text, with 'null' or an empty string where something
 * is unknown. Most events are sent without waiting for them; only the report of an opening awaits
 * its calls and catches their errors.
 */
import { GoogleService } from '@/cloud/googleService';
import { CRASH_LOG_EVENT, Crashlog } from '@/services/errors/crashlog';
import { formatToMb } from '@/services/texts/fileNames';
import { FlowSource, TRACKING_EVENT } from '@/services/tracking/trackingConstants';
import { TrackingEvent } from '@/services/tracking/trackingEvent';
import { DocService } from '@/state/document/documentEnums';
import type { DocumentDetail } from '@/state/document/documentState';
import { convertMimeTypeToLowerCase, supportedExtensions } from '@/state/document/fileNameExtension';
import { viewerPlatform } from '@/viewer-bridge/viewerPlatform';
import type { XfdfCommand } from '@/xfdf/annotationDetail';
import { PDFCore } from '@/xfdf/pdfCore';
import { MAXIMUM_FILE_SIZE } from '@/xfdf/sizeLimit';
import { AnnotationEvent, DocumentAnnotationTypeEnum } from '@/xfdf/xfdfVocabulary';
import type { OpenViewer } from './session/OpenViewer';
import type { ViewerParams } from './session/openingParams';
import type { CreateViewerFeature } from './session/viewerFeature';

/**
 * The first match wins, so the order is a ranking: with both `fromDeeplink` and `fromEmail` set,
 * the result is `DEEP_LINK`. Without any flag it is `DIRECT`.
 */
function flowSourceOf(params: ViewerParams) {
  if (params.fromShareExtension) return FlowSource.OPEN_WITH_TAVIX;
  if (params.fromDeeplink) return FlowSource.DEEP_LINK;
  if (params.fromGoogle) return FlowSource.OPEN_GOOGLE;
  if (params.fromTemplateLink) return FlowSource.TEMPLATES_LIBRARY;
  return params.fromEmail ? FlowSource.EMAIL : FlowSource.DIRECT;
}

/**
 * Missing values count as 'false', as do 0 and an empty string.
 */
const yesNo = (isSo: unknown) => (isSo ? 'true' : 'false');

/** Properties that only files in Google Drive have. */
async function driveFileInfo({ service, remoteId, enableGoogleSync }: DocumentDetail) {
  // Avoids a request to Google for files stored elsewhere. `isEnabledAutoSync` is then absent, not
  // 'null'.
  if (service !== DocService.GOOGLE) return { md5Checksum: 'null', sharedOnDrive: 'null' };
  // An error here isn't caught until `trackingEventLoaded`, which then doesn't send `PDF_OPEN`.
  const { data } = await GoogleService.getFileInfo(remoteId ?? '');
  return {
    md5Checksum: data.md5Checksum,
    sharedOnDrive: yesNo(!data.ownedByMe),
    isEnabledAutoSync: yesNo(enableGoogleSync),
  };
}

export async function trackingEventLoaded({ current, document }: OpenViewer, params: ViewerParams) {
  // Taken before the first await, so that the time spent on collecting analytics isn't counted as
  // rendering time.
  const firstPageDrawn = performance.now();
  try {
    // If the viewer is already gone, `facts` is undefined: no `DOCUMENT_INFO` is sent, and the
    // page sizes below become 'NaN'.
    const facts = await current?.getDataAnalytics();
    if (Number(facts?.fieldCount ?? 0) > 0) {
      const isAppliedPageTools = yesNo(document.manipulationStep);
      await TrackingEvent.logEvent(TRACKING_EVENT.DOCUMENT_INFO, {
        numFillableFields: facts?.fieldCount,
        isAppliedPageTools,
      });
    }
    // The times are sent relative to this one, so all must come from the clock of
    // `performance.now()`. With a click at 1000, a download from 1200 to 3000 and the first page
    // at 3500, they are 200, 2000 and 2500.
    const opened = params.timeUserClickOpenDocumentMS;
    const type = convertMimeTypeToLowerCase(document.mimeType);
    await TrackingEvent.logEvent(TRACKING_EVENT.PDF_OPEN, {
      isLinearized: yesNo(facts?.isLinearized),
      source: document.service ?? '',
      TavixFileId: document._id ?? '',
      PDFPageHeight: String(Math.round(facts?.heightFirstPage ?? Number.NaN)),
      PDFPageWidth: String(Math.round(facts?.widthFirstPage ?? Number.NaN)),
      sizeMB: String(formatToMb(document.size ?? 0)),
      timeToStartDownloadMS: String(params.timeToStartDownloadMS - opened),
      timeToDownloadCompleteMS: String(params.timeToDownloadCompleteMS - opened),
      timeToFirstPageRenderedMS: String(firstPageDrawn - opened),
      documentType: supportedExtensions.includes(type) ? type : 'null',
      ...(await driveFileInfo(document)),
      flow: flowSourceOf(params),
      TavixUserIdDocOwner: document.ownerId ?? '',
    });
    // Reached only after `PDF_OPEN` was logged without an error.
    if (viewerPlatform.reportsOpenings) {
      const eventInfo = `Document id: ${document.remoteId}`;
      Crashlog.trackEvents({ eventName: CRASH_LOG_EVENT.OPEN_DOCUMENT, eventInfo });
    }
  } catch (error) {
    // Reported and not rethrown, so a failure in tracking doesn't reject the promise of the
    // caller.
    Crashlog.reportError(error);
  }
}

/**
 * Actions that aren't listed here are logged as `ANNOTATION_CREATED`.
 */
const annotationEvents: Partial<Record<string, string>> = {
  [AnnotationEvent.MODIFY]: TRACKING_EVENT.ANNOTATION_MODIFIED,
  [AnnotationEvent.DELETE]: TRACKING_EVENT.ANNOTATION_DELETED,
};

export function trackingEventAnnotations({ document }: OpenViewer, xfdf: XfdfCommand, action: string, type?: string) {
  const { _id: TavixFileId = '', service: source = '' } = document;
  const event = annotationEvents[action] ?? TRACKING_EVENT.ANNOTATION_CREATED;
  void TrackingEvent.logEvent(event, { source, TavixFileId, type });
  // The events below come on top of the general one. Adding an annotation with the subject
  // "Signature" logs `ANNOTATION_CREATED` and then `SIGNATURE_CREATED`; changing it logs only
  // `ANNOTATION_MODIFIED`.
  if (action !== AnnotationEvent.ADD) return;
  if (type === DocumentAnnotationTypeEnum.HIGHLIGHT) {
    void TrackingEvent.logEvent(TRACKING_EVENT.HIGHT_LIGHT_CREATED, { TavixFileId });
  }
  // Lower case, so that "Stamp" and "stamp" both match.
  const subject = PDFCore.getAttributeFromXfdf(xfdf, 'subject').toLowerCase();
  if (subject === 'stamp') void TrackingEvent.logEvent(TRACKING_EVENT.IMAGE_ADDED, { TavixFileId });
  if (subject === 'signature') void TrackingEvent.logEvent(TRACKING_EVENT.SIGNATURE_CREATED, { TavixFileId });
}

interface ViewerReport {
  eventName: string;
  eventInfo: string;
  pageNumbers?: number[];
}

/** Forwards known reports of the viewer. Others are ignored. */
function trackViewerReport({ document }: OpenViewer, { eventName, eventInfo, pageNumbers = [] }: ViewerReport) {
  const { _id: TavixFileId = '' } = document;
  // Name and info are compared as one text, so both must match exactly, including case.
  const report = `${eventName} ${eventInfo}`;
  if (report === `Page Tools ${TRACKING_EVENT.DOCUMENT_SPLIT_PAGES}`) {
    // Sent as text, such as "[1,2]", or "[]" if the report has no page numbers.
    const pages = JSON.stringify(pageNumbers);
    void TrackingEvent.logEvent(TRACKING_EVENT.DOCUMENT_SPLIT_PAGES, { TavixFileId, pages });
  } else if (report === `Page Tools ${TRACKING_EVENT.DOCUMENT_ADD_MERGE_PAGE_ALERT}`) {
    void TrackingEvent.logEvent(TRACKING_EVENT.DOCUMENT_ADD_MERGE_PAGE_ALERT, {
      TavixFileId,
      bannerName: 'exceededFileSize',
      bannerPurpose: `Indicate the document’s file size has exceeded ${MAXIMUM_FILE_SIZE} MB`,
    });
  } else if (report === `${TRACKING_EVENT.CONFIRM_LOW_MEM_WARNING} onTrackMemLow`) {
    void TrackingEvent.logConfirmLowMemoryWarningModal();
  }
}

export const viewerReports: CreateViewerFeature = ({ viewer }) => ({
  eventHandlers: {
    // Passes the viewer and not its document, so each report reads the ID that the document has at
    // that moment.
    onTrackingEvents: (report) => trackViewerReport(viewer, report),
    onLogCrashEvents: Crashlog.trackEvents,
  },
});
