/*
 * Turns what the viewer reports as changed into recorded, merged and sent changes. For an exported
 * annotation the action, type and mentions are worked out first; a new comment without text then
 * waits in a dialog, while other changes are recorded, scheduled for the comment panels and
 * emitted, after an image upload if a stamp needs one. Form fields take a shorter path, which
 * builds its own XFDF and ends in the device edits or the outbox. Both paths record into the same
 * `lastChanges`, which tells later steps whether a change is outdated. Old texts and authors must
 * be read before the merge that replaces them.
 */
import { escapeMarkup } from '@/comments/commentMarkup';
import { getMentionEmail, getNewMentionEmail } from '@/comments/mentions';
import { randomId } from '@/platform/basics/randomId';
import { Crashlog } from '@/services/errors/crashlog';
import { isSignedIn } from '@/services/storeAccess';
import { DocService, isOnDevice } from '@/state/document/documentEnums';
import type { ExportedCommand, FormFieldChange } from '@/viewer-bridge/document-view/messages';
import type { EmittedChange } from '@/viewer-bridge/ViewerContext';
import { viewerPlatform } from '@/viewer-bridge/viewerPlatform';
import type { XfdfCommand } from '@/xfdf/annotationDetail';
import type { AtPageRevision } from '@/xfdf/pageSteps';
import { PDFCore } from '@/xfdf/pdfCore';
import { AnnotationEvent, AnnotationNodeName, DocumentAnnotationTypeEnum } from '@/xfdf/xfdfVocabulary';
import { changeOutbox, toOutgoingChange } from '../outbox/changeOutbox';
import { editsOf } from '../outbox/deviceEdits';
import type { CommentDialogs } from '../session/CommentDialogs';
import type { OpenViewer } from '../session/OpenViewer';
import { hasPermission } from '../session/permissions';
import type { SharedAnnotations } from '../session/SharedAnnotations';
import { signedInUser } from '../session/signedInUser';
import type { CreateViewerFeature } from '../session/viewerFeature';
import { QueueService, type QueueTaskTag } from '../stamps/queueService';
import { hasEmbeddedImage, StampImageService } from '../stamps/stampImageService';
import { trackingEventAnnotations } from '../viewerTracking';
import { authorOf, emitAnnotation, findAnnotation, notifyAuthor } from './annotationEmit';
import { withdrawChange } from './undoRedo';
import { convertFieldValue, convertSubjectValue } from './viewerRules';

/**
 * Stands for the absence of a tool. `onToolChanged` ignores it, so that the tool which drew an
 * annotation is still known when the export arrives after the tool was put down.
 */
const NO_TOOL = 'unknown tool';

/**
 * Called without an argument on success, and with the error if the upload of an image failed.
 */
type Completion = (error?: unknown) => void;

/**
 * The lazy `[\s\S]*?` also matches line breaks and stops at the first closing tag; a greedy match
 * could swallow the markup between two appearances.
 */
const withoutAppearance = (xfdf: XfdfCommand) => xfdf.replace(/<appearance>[\s\S]*?<\/appearance>/, '');

/** Returns the annotation type, which is also sent as `subject`. Comments keep their own subject. */
function describe(xfdf: XfdfCommand, action: string, lastTool: string) {
  const elementName = PDFCore.getAnnotationNameTag(xfdf);
  return convertSubjectValue(elementName, PDFCore.getCustomDatasFromXfdf(xfdf, action), lastTool);
}

/**
 * Returns an empty string both for an unknown annotation and for one without text, so callers can
 * fall back to `lastContents` with `||`.
 */
function contentOf(annotationId: string) {
  const annotation = findAnnotation(annotationId);
  return (annotation && PDFCore.getCommentContent(annotation.xfdf)) ?? '';
}

/**
 * All three conditions must hold: the platform exports images inside stamps, the document belongs
 * to the `LOCAL` service, and this command really contains image data. Other changes are emitted
 * at once.
 */
const needsUpload = ({ document }: OpenViewer, { action = '', xfdfCommand = '' }: EmittedChange) =>
  viewerPlatform.exportsStampsWithImage &&
  document.service === DocService.LOCAL &&
  hasEmbeddedImage({ xfdfCommand, action });

/** Uploads the stamp's image first, so that other users receive only its URL. */
async function emitAfterImageUpload(
  { lastChanges, viewer }: SharedAnnotations,
  change: EmittedChange,
  onDone: Completion,
  uploadTag?: QueueTaskTag,
) {
  const { action = '', xfdfCommand = '' } = change;
  const element = PDFCore.getAnnotationNodeFromXfdfCommand(xfdfCommand, action) || undefined;
  const { SIGNATURE, STAMP } = DocumentAnnotationTypeEnum;
  try {
    const { newXfdfCommand, imageRemoteId } = await StampImageService.convertXFDFStampImageFromBase64ToUrl(
      { documentId: viewer.documentId, xfdfCommand, action, viewer },
      QueueService.HIGH_PRIORITY,
      uploadTag,
    );
    // The type comes from the element itself and overrides the one in `change`, because the last
    // tool says nothing about a stamp that is exported again later.
    const annotationType = PDFCore.isSignatureNode(element) ? SIGNATURE : STAMP;
    const uploaded = { ...change, annotationType, xfdfCommand: newXfdfCommand, imageRemoteId };
    // Both the ID and the comparison use the command from before the upload, since that is the one
    // `export` recorded. The converted command would not match it.
    const annotationId = PDFCore.getAttributeFromXfdf(xfdfCommand, 'name');
    // The user may have undone the addition meanwhile.
    if (!lastChanges.hasNewer({ annotationId, xfdf: xfdfCommand })) void emitAnnotation(uploaded, viewer);
    // Also reached when a newer change made this one obsolete: for the caller, the upload is
    // finished either way.
    onDone();
  } catch (error) {
    // The error is not thrown again. The returned promise still resolves, and the caller learns of
    // the failure through `onDone`.
    Crashlog.reportError(error);
    onDone(error);
  }
}

/** Handles changes exported by the viewer: updates the comment panels and sends them to the server. */
export class AnnotationExporter {
  private lastTool = NO_TOOL;
  /**
   * Texts by annotation ID, for annotations missing in the store: not merged yet, or deleted and possibly restored by
   * undo.
   */
  private readonly lastContents = new Map<string, string>();

  constructor(
    private readonly annotations: SharedAnnotations,
    private readonly comments: CommentDialogs,
  ) {}

  /**
   * An arrow function, because it is handed over as a bare event handler and would lose `this` as
   * a method.
   */
  readonly onToolChanged = ({ tool }: { tool: string }) => {
    if (tool !== NO_TOOL) this.lastTool = tool;
  };

  /**
   * Works in a fixed order: describe the change, read what the merge will overwrite, record,
   * merge, and send last. With an upload, `onDone` is called when that ends; without one, as soon
   * as the emission has started.
   */
  export(exported: ExportedCommand & AtPageRevision, onDone: Completion = () => {}, uploadTag?: QueueTaskTag) {
    const { lastChanges, merges, pages, pendingImageUploads, viewer } = this.annotations;
    const { pageRevision } = exported;
    if (!viewer.current) {
      onDone();
      return;
    }
    const elementName = PDFCore.getAnnotationNameTag(exported.xfdfCommand);
    // The viewer may leave out the action, in which case it follows from the section of the
    // command that holds the element.
    const action = exported.action || PDFCore.getActionFromXfdf(exported.xfdfCommand, elementName);
    trackingEventAnnotations(viewer, exported.xfdfCommand, action, exported.annotationType);

    // Must come before `merges.schedule`: it compares the new text with the stored one to find new
    // mentions, and after the merge both would be the same.
    const change = this.describeChange(exported, elementName, action);
    const { xfdfCommand = '' } = change;
    // A freshly drawn comment has no text yet. It goes to the dialog and is not recorded, merged
    // or sent here.
    if (elementName === AnnotationNodeName.Comment && action === AnnotationEvent.ADD && !change.comment?.content) {
      // Taken at the moment of drawing, because pages may change while the user is still typing.
      const changesSince = pages.changesFromNow();
      this.comments.drawnComment.set({ action, xfdfCommand, pageRevision, changesSince });
      return;
    }
    const isRemoval = PDFCore.isDeleteXfdfCommand(xfdfCommand);
    // A deletion can name several annotations, whereas other commands are identified by the `name`
    // of their element.
    const ids = isRemoval
      ? PDFCore.getDeletedIdsFromXfdf(xfdfCommand)
      : [PDFCore.getAttributeFromXfdf(xfdfCommand, 'name')];
    if (isRemoval) {
      // Keeps the text before the merge removes the annotation. If the store has none, an earlier
      // remembered text stays, so that restoring a comment doesn't count its mentions as new.
      for (const id of ids) this.lastContents.set(id, contentOf(id) || this.lastContents.get(id) || '');
      // Looked up for the whole list before the merge, as the deletion command itself doesn't
      // contain the authors.
      const authors = ids.map(authorOf);
      for (const author of authors) notifyAuthor(author, action, viewer.document);
      // Only one author fits here, so with several IDs it is the last one, and an empty string if
      // there are no IDs.
      change.comment = { ...change.comment, commentAuthor: authors.at(-1) ?? '' };
    }
    // Recorded before any upload starts, because `emitAfterImageUpload` later asks whether
    // something newer has been recorded since.
    for (const annotationId of ids) lastChanges.record(annotationId, xfdfCommand, true);
    merges.schedule(ids.map((annotationId) => ({ annotationId, xfdf: xfdfCommand })));
    if (!needsUpload(viewer, change)) {
      void emitAnnotation(change, viewer);
      onDone();
      return;
    }
    const [id] = ids;
    const upload = () => emitAfterImageUpload(this.annotations, change, onDone, uploadTag);
    // Holds the command with the image still embedded, as no URL exists yet.
    const kept = { ...toOutgoingChange({ annotationId: id, xfdf: xfdfCommand }, viewer.documentId), pageRevision };
    const isNew = action === AnnotationEvent.ADD;
    // A new stamp is kept in the outbox while its image uploads. Changes to an existing stamp just
    // run the upload.
    const emission = (isNew ? changeOutbox.keepDuringUpload(kept, upload) : upload()).finally(() => {
      // Another export of the same stamp may have replaced the entry meanwhile. Without the
      // comparison, the older upload would remove the newer one from the map.
      if (pendingImageUploads.get(id) === emission) pendingImageUploads.delete(id);
    });
    // Runs before the `finally` callback even if the upload settles quickly, since that callback
    // is asynchronous. The entry therefore can't be left behind.
    pendingImageUploads.set(id, emission);
  }

  /** Prepares a change for sending: removes the appearance, and sets the annotation type as `subject`. */
  private describeChange(
    { imageRemoteId, pageRevision, ...exported }: ExportedCommand & AtPageRevision,
    elementName: string,
    action: string,
  ): EmittedChange {
    const isComment = elementName === AnnotationNodeName.Comment;
    const bare = withoutAppearance(exported.xfdfCommand);
    // The subject is left alone in three cases: a command without an element, such as a deletion;
    // a comment; and a stamp whose image already has a remote ID.
    const isLabelled = !elementName || isComment || !!imageRemoteId;
    const xfdfCommand = isLabelled
      ? bare
      : PDFCore.setAttributeForCommentNode(bare, 'subject', describe(bare, action, this.lastTool));
    const content = PDFCore.getCommentContent(xfdfCommand) ?? '';
    // Contains everyone mentioned in the text, whereas `newlyMentioned` below has only those who
    // weren't mentioned before.
    const mentionedEmails = getMentionEmail(content, this.comments.mentionCandidates.get());
    // Comments and deletions are sent without an annotation type.
    const isNameless = isComment || PDFCore.isDeleteXfdfCommand(xfdfCommand);
    return {
      annotationType: isNameless ? undefined : describe(xfdfCommand, action, this.lastTool),
      action,
      xfdfCommand,
      imageRemoteId,
      pageRevision,
      comment: { mentionedEmails, content, commentAuthor: '' },
      newlyMentioned: this.findNewMentions(PDFCore.getAttributeFromXfdf(xfdfCommand, 'name'), content),
    };
  }

  /**
   * Returns only new mentions. Moving or recolouring a comment also exports its text, but must not notify people again.
   */
  private findNewMentions(annotationId: string, content: string) {
    const people = this.comments.mentionCandidates.get();
    // Without a mention there is nothing to compare, and the remembered text stays unchanged.
    if (getMentionEmail(content, people).length === 0) return [];
    // The store comes first. The remembered text helps while a merge is pending or after a
    // deletion.
    const contentBefore = contentOf(annotationId) || this.lastContents.get(annotationId) || '';
    this.lastContents.set(annotationId, content);
    return getNewMentionEmail(content, contentBefore, people);
  }
}

/**
 * Pages count from 1 in the message but from 0 in XFDF, so page 3 becomes `page="2"`. A missing
 * page or ID leaves out its attribute.
 */
function formFieldCommand({ fieldName, annotationId, page, fieldValue }: FormFieldChange, date: string): XfdfCommand {
  const attributes = [
    `name="${escapeMarkup(fieldName)}"`,
    ...(annotationId ? [`annotationId="${escapeMarkup(annotationId)}"`] : []),
    ...(page ? [`page="${page - 1}"`] : []),
    `date="${date}"`,
  ].join(' ');
  // Converted first, then escaped: `true` becomes `Yes`, and `a < b & c` becomes `a &lt; b &amp;
  // c`. Unescaped, such text would break the XML.
  const value = escapeMarkup(convertFieldValue(fieldValue));
  return (
    '<?xml version="1.0" encoding="UTF-8" ?><xfdf xmlns="http://ns.adobe.com/xfdf/" xml:space="preserve">' +
    `<fields><field ${attributes}><value>${value}</value></field></fields><add /><modify /><delete /></xfdf>`
  );
}

/**
 * Handles each field on its own: it finds the ID, withdraws or dates the change, records it, and
 * then stores or sends it. Without the permission to fill in forms, nothing is even recorded.
 */
export function onFormFieldValueChanged(
  annotations: SharedAnnotations,
  { fields, isUndo, pageRevision }: { fields: FormFieldChange[]; isUndo?: boolean } & AtPageRevision,
) {
  const { lastChanges, viewer } = annotations;
  const { _id: roomId, newAnnotations = [], service } = viewer.document;
  if (!hasPermission(viewer.document, 'fillForms')) return;
  for (const field of fields) {
    // A field without an ID is tracked by its name. The random ID is the last resort and can't
    // match an earlier change.
    const annotationId = field.annotationId || field.fieldName || randomId();
    // If the change was still waiting to be sent, taking it back is enough, and no opposite change
    // is recorded or sent.
    if (isUndo && withdrawChange(annotations, annotationId)) continue;
    // The last recorded change wins over the value stored with the document, which may be older.
    const before =
      lastChanges.get(annotationId) ?? newAnnotations.find((stored) => stored.annotationId === annotationId);
    // The date has to be later than that of the previous value, even if another device's clock is
    // ahead. With a stored time ending in `000000Z` in the future, the result ends in `000001Z`.
    const date = PDFCore.changeDateAfter(PDFCore.getDateFromXfdf(before?.xfdf ?? ''));
    const change = { annotationId, xfdf: formFieldCommand(field, date) };
    lastChanges.record(annotationId, change.xfdf, true);
    // Documents on the device collect the change in their own edits. For others, sending needs
    // both a signed-in user and a room; otherwise the change is only recorded.
    if (isOnDevice({ service })) editsOf(viewer).addField(change);
    else if (isSignedIn() && roomId) {
      const { _id: userId = '', email } = signedInUser();
      // Not awaited, so that a slow delivery doesn't hold up the remaining fields.
      void changeOutbox.deliver({ ...change, roomId, userId, email, pageRevision }, isUndo);
    }
  }
}

/**
 * Creates one exporter per call, so the last tool and the remembered texts are shared by the
 * events of one viewer but not between viewers.
 */
export const annotationExport: CreateViewerFeature = ({ annotations, comments }) => {
  const exporter = new AnnotationExporter(annotations, comments);
  return {
    eventHandlers: {
      // Wrapped, so that the exporter keeps its `this` and handler arguments beyond the first
      // can't end up as `onDone`.
      onExportAnnotationCommand: (exported) => exporter.export(exported),
      onFormFieldValueChanged: (change) => onFormFieldValueChanged(annotations, change),
      onToolChanged: exporter.onToolChanged,
    },
    contextValues: { emitAnnotation: (change) => emitAnnotation(change, annotations.viewer) },
  };
};
