/*
 * Takes one chosen file from its local path to a stored document. It checks type, size and
 * password, corrects the image type or linearizes a PDF, draws a thumbnail and uploads both. The
 * turn promise holds back the password prompt and failure reports, and is handed to the upload, so
 * the other preparations needn't wait for it. Steps report problems by throwing, and uploadFile
 * translates them into a message and a failure kind in one place.
 */
import { randomId } from '@/platform/basics/randomId';
import { discardFile } from '@/platform/files/discardFile';
import { fileStore } from '@/platform/files/fileStore';
import { temporaryFolder } from '@/platform/files/temporaryFolder';
import { ERROR_CODE } from '@/services/errors/errorTables';
import { extractError } from '@/services/errors/extractError';
import { isConnectionFailure } from '@/services/errors/handleError';
import { InitWithLinearized } from '@/services/nativeModules';
import { assertCurrentUser } from '@/services/requests/currentUser';
import {
  canBeUpload,
  convertMimeType,
  getNameWithoutTypeFile,
  getUploadErrorMessage,
  isImage,
  isPdfFile,
  UploadFileErrorMessageType,
} from '@/services/texts/fileNames';
import { SPECIAL_CHARACTER_REGEX } from '@/services/texts/linkPatterns';
import { TRACKING_EVENT } from '@/services/tracking/trackingConstants';
import { TrackingEvent } from '@/services/tracking/trackingEvent';
import { DocumentFilterTypes } from '@/state/document/documentEnums';
import { convertMimeTypeToLowerCase } from '@/state/document/fileNameExtension';
import { isTooLarge, MAXIMUM_FILE_SIZE } from '@/xfdf/sizeLimit';
import { checkPasswordPDF } from './checkPasswordPDF';
import { matchImageType } from './matchImageType';
import { thumbnailGenerator } from './thumbnailGenerator';
import type { FailureKind, UploadCallbacks } from './uploadQueue';
import type { UploadStackItem } from './uploadStackItem';
import { type UploadResponse, type UploadRootField, uploadToServer } from './uploadToServer';

/** Thrown for files with a type, size or content that the server will never accept. */
export class UnacceptableFile extends Error {}

const DEFAULT_MESSAGE = 'Something went wrong';

/**
 * At most one of the flags is set, and none for a personal upload. rootField must name the
 * mutation that the flags lead to, because the document is read from that field of the answer.
 */
interface UploadTarget {
  isTeamUpload?: boolean;
  isMyDocsInZurava?: boolean;
  isZurava?: boolean;
  rootField: UploadRootField;
  trackingName: string;
}

/**
 * Team comes first, so it also applies if isPersonal is set. Any other tab of a personal workspace
 * falls through to the last line.
 */
function findUploadTarget({ currentDocType, userInfo }: UploadStackItem): UploadTarget {
  if (currentDocType === DocumentFilterTypes.Team) {
    return { isTeamUpload: true, rootField: 'uploadDocumentToOrgTeam', trackingName: 'team' };
  }
  if (!userInfo.isPersonal && currentDocType === DocumentFilterTypes.Zurava) {
    return { isZurava: true, rootField: 'uploadDocumentToOrganization', trackingName: 'zurava' };
  }
  if (!userInfo.isPersonal && currentDocType === DocumentFilterTypes.MyDocument) {
    return { isMyDocsInZurava: true, rootField: 'uploadDocumentToPersonal', trackingName: 'myDocuments' };
  }
  return { rootField: 'uploadDocumentToPersonal', trackingName: 'personal' };
}

/** Some native modules can't read paths with special characters. They get a copy with a plain name. */
async function copyWithPlainName({ uri, name, type }: UploadStackItem) {
  // The URI may contain the name raw or encoded in two ways. "A&B 1.pdf" becomes "A%26B%201.pdf"
  // with encodeURIComponent, but "A&B%201.pdf" with encodeURI.
  const isInUri = uri.includes(name) || uri.includes(encodeURIComponent(name)) || uri.includes(encodeURI(name));
  // If the path doesn't contain the name, special characters in the name do no harm, and the copy
  // is saved.
  if (!isInUri || getNameWithoutTypeFile(name).search(SPECIAL_CHARACTER_REGEX) < 0) return undefined;
  const copy = `${temporaryFolder}${randomId()}.${convertMimeTypeToLowerCase(type)}`;
  await fileStore.copy(uri, copy);
  return copy;
}

/** Throws if the file can't be uploaded. Resolves to the password of a protected file. */
async function unlock(file: UploadStackItem, turn: Promise<void>, passwordInit: string) {
  if (!canBeUpload(file.type)) {
    throw new UnacceptableFile('File type must be: .pdf, .png, .jpeg, .jpg, .pptx, .docx, .xlsx');
  }
  // uploadFile looks up a missing size beforehand. One that is still unknown is refused like a
  // file that is too large.
  if (file.size === undefined || isTooLarge(file.size)) {
    throw new UnacceptableFile(getUploadErrorMessage(UploadFileErrorMessageType.PDF_SIZE, MAXIMUM_FILE_SIZE));
  }
  // Images aren't checked for a password, so the given one passes through unchanged.
  if (isImage(file.type)) return passwordInit;

  const check = await checkPasswordPDF({
    uri: file.uri,
    mimeType: file.type,
    passwordInit,
    prompt: { fileName: file.name },
    // Keeps a prompt from appearing before its file's turn. The user is checked after the wait,
    // because the account can change during it. If either line throws, checkPasswordPDF catches it
    // and returns an unsuccessful check.
    async beforePasswordPrompt() {
      await turn;
      assertCurrentUser(file.ownerId);
    },
  });
  // This text is how checkPasswordPDF marks a damaged file, so both places must use the same
  // words. A cancelled prompt or wrong password ends in the plain error below, which permits a
  // retry.
  if (check.errorMessage === 'Invalid file format') throw new UnacceptableFile('File type must be: .pdf.');
  if (!check.isUnlockSuccess) throw new Error('Please try to upload the document again.');
  return check.password;
}

const REPORTED_CODES: string[] = [
  ERROR_CODE.TOO_MANY_REQUESTS,
  ERROR_CODE.UNPROCESSABLE_ERROR,
  ERROR_CODE.UNAUTHORIZED,
];

function readUploadedDocument({ status, data }: UploadResponse, { rootField }: UploadTarget) {
  const code = data?.errors?.[0]?.extensions?.code;
  // The code itself becomes the message, and describeFailure recognizes it there.
  // TOO_MANY_REQUESTS, for example, ends as the text about the daily limit, without being marked
  // as permanent.
  if (code && REPORTED_CODES.includes(code)) throw new Error(code);
  const document = data?.data?.[rootField];
  // Status 200 alone doesn't prove success. The answer must also be free of errors and contain a
  // document with an id.
  if ((status !== 200 && status !== 201) || data?.errors?.length || !document?._id) {
    throw new Error(DEFAULT_MESSAGE);
  }
  return document;
}

/** Returns the message for the user, and whether a retry makes sense. */
function describeFailure(failure: unknown): [string, FailureKind] {
  const { code, message } = extractError(failure);
  // A known code can arrive in either place, since readUploadedDocument throws it as the message.
  const isAny = (known: string) => [code, message].includes(known);
  if (isAny(ERROR_CODE.UNAUTHORIZED)) return [DEFAULT_MESSAGE, 'signedOut'];
  if (isConnectionFailure(failure)) return [message, 'unanswered'];
  const text = isAny(ERROR_CODE.TOO_MANY_REQUESTS)
    ? getUploadErrorMessage(UploadFileErrorMessageType.DAILY_DOCUMENT_UPLOAD)
    : message || DEFAULT_MESSAGE;
  // Sending the same file again can't help in these cases. Other failures get no kind.
  const isPermanent = failure instanceof UnacceptableFile || isAny(ERROR_CODE.UNPROCESSABLE_ERROR);
  return [text, isPermanent ? 'forGood' : undefined];
}

/** Uploads one file. Ends with exactly one call of `uploadSuccess` or `uploadFailure`. */
export async function uploadFile(
  given: UploadStackItem,
  callbacks: UploadCallbacks,
  turn: Promise<void>,
  knownPassword = '',
) {
  // Collects files created on the way, never the user's original.
  const copies: string[] = [];
  try {
    const copy = await copyWithPlainName(given);
    if (copy) copies.push(copy);
    // A new object, so the changes to uri and type below don't reach the caller's item.
    const found = { ...given, uri: copy ?? given.uri, size: given.size ?? (await fileStore.size(given.uri)) };
    const password = await unlock(found, turn, knownPassword);
    const file = await matchImageType(found);
    // Has to come before the PDF step. matchImageType often returns the same object, and after a
    // new uri is assigned to it, this comparison would no longer find a converted image.
    if (file.uri !== found.uri) copies.push(file.uri);
    if (isPdfFile(convertMimeType(file.type))) file.uri = await InitWithLinearized.create(file.uri, password);

    const thumbnail = await thumbnailGenerator(file.uri, file.type, password);
    if (thumbnail) callbacks.setThumbnail(thumbnail.uri);

    // matchImageType leaves this type alone if the content really is JPEG, so the standard name is
    // set here.
    if (file.type === 'image/jpg') file.type = 'image/jpeg';

    const destination = findUploadTarget(file);
    const { isTeamUpload, isMyDocsInZurava, isZurava } = destination;
    const answer = await uploadToServer({
      file,
      thumbnail,
      turn,
      clientId: file.userInfo.userId,
      orgId: file.orgId,
      folderId: file.folderId,
      teamId: file.teamId,
      isTeamUpload,
      isMyDocsInZurava,
      isZurava,
      // Without a known total, the loaded bytes stand in for it: 500 loaded is reported as 500 of
      // 500.
      onUploadProgress: ({ loaded, total }) => callbacks.updateProgressBar({ loaded, total: total ?? loaded }),
      setCancelTokenSource: callbacks.setCancelTokenSource,
    });
    const document = readUploadedDocument(answer, destination);
    TrackingEvent.logEvent(TRACKING_EVENT.UPLOAD_DOCUMENT, {
      TavixFileId: document._id,
      fileName: document.name,
      documentType: convertMimeTypeToLowerCase(file.type),
      source: file.sourceFile ?? 's3',
      destination: destination.trackingName,
      flow: file.isShareExtension ? 'open with tavix' : 'file picker',
    });
    callbacks.uploadSuccess(document);
  } catch (failure) {
    // A failure is reported in turn as well. If the turn itself was rejected, that is ignored
    // here, because the callback must still run.
    await turn.catch(() => {});
    callbacks.uploadFailure(...describeFailure(failure));
  } finally {
    // Runs after success and failure alike. The copies have to exist until then, because the
    // upload reads from them.
    for (const copy of copies) await discardFile(copy);
  }
}
