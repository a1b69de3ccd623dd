/*
 * Carries out copies and moves of documents when their actions are dispatched. Two factories,
 * `copySaga` and `moveSaga`, hold the course of each kind of work, and `sendWithFile` gives them a
 * request that fits the document. `transferSagas` ties the four resulting sagas to their actions.
 * Outcomes go back through the callbacks in the payload, beside toasts and the shared error
 * handlers.
 */
import { ToastService } from '@/services/dialogs/toastService';
import { ERROR_CODE } from '@/services/errorTables';
import { extractError } from '@/services/extractError';
import { handleError, handleErrorLimitAndOverSize } from '@/services/handleError';
import { ask, insist } from '@/services/requests/ask';
import { type GraphqlAnswer, readUploadAnswer } from '@/services/requests/clientUpload';
import { covered } from '@/services/requests/workers';
import { latestInSession } from '@/state/authentication/latestInSession';
import {
  duplicateDocument,
  moveDocuments,
  moveDocumentToFolder,
  setLoadingDocument,
  type UploadFile,
} from '@/state/document/documentSlice';
import { duplicateDocsInFolder } from '@/state/folder/folderSlice';
import { NavigationService } from '@/state/navigation/navigationService';
import { RouteName } from '@/state/navigation/routeName';
import * as api from './transferApi';

/** The file of a cloud drive's document travels along; everything else the service has. */
const sendWithFile =
  <Request extends object>(
    plain: (request: Request) => Promise<{ data?: object | null }>,
    withFile: (request: Request & { file: UploadFile }) => Promise<{ data: GraphqlAnswer<object> }>,
  ) =>
  async (request: Request, file: UploadFile | undefined) =>
    file ? readUploadAnswer(await withFile({ ...request, file })) : plain(request);

type Copy = ReturnType<typeof duplicateDocument> | ReturnType<typeof duplicateDocsInFolder>;
type Move = ReturnType<typeof moveDocuments> | ReturnType<typeof moveDocumentToFolder>;

/** A colleague may have deleted the folder while it stood in the list. */
function tellMissingPlace(error: unknown, { onPlaceMissing }: (Copy | Move)['payload']) {
  // Comes on top of the general error handling, for copies and moves alike. Other error codes
  // leave the list of places as it is.
  if (extractError(error).code === ERROR_CODE.NOT_FOUND) onPlaceMissing?.();
}

/** Runs a copy and tells how it went; the copy itself reaches the lists by live update. */
const copySaga = (send: (request: { params: object }, file?: UploadFile) => Promise<object | null | undefined>) =>
  function* copyDocument({ payload }: Copy) {
    const { params, file, customComponentToastMessage, onFail, closeAction } = payload;
    try {
      // `file` decides the request: undefined sends `params` alone, a file sends both and has the
      // upload's answer read.
      yield* ask(send, { params }, file);
      // The person may have left the copy screen while the request ran. Without this check, going
      // back would close whatever screen they are on now.
      if (NavigationService.checkMatchScreen(RouteName.MAKE_A_COPY)) NavigationService.goBack();
      if (customComponentToastMessage) ToastService.success({ renderContent: () => customComponentToastMessage });
    } catch (error) {
      handleErrorLimitAndOverSize({ error, onFail });
      tellMissingPlace(error, payload);
    } finally {
      // Runs after success and failure, and also when the saga is cancelled, which skips the
      // `catch` block. So what `closeAction` ends doesn't stay open.
      closeAction?.();
    }
  };

const moveSaga = (send: (request: { input: object }, file?: UploadFile) => Promise<object | null | undefined>) =>
  function* moveThem({ payload }: Move) {
    const { input, file, callBackSuccess, callBackFailure } = payload;
    try {
      // A file makes a long way: it isn't sent again unasked.
      yield* (file ? ask : insist)(send, { input }, file);
      callBackSuccess?.();
    } catch (error) {
      callBackFailure?.();
      handleError({ error });
      tellMissingPlace(error, payload);
    }
  };

/**
 * In each pair, the first request is for documents without a file and the second for those with
 * one. Swapping them would still run, but send the file to the wrong request.
 */
const copyToPlace = copySaga(sendWithFile(api.duplicateDocumentTavixApi, api.duplicateDocumentApi));
const copyToFolder = copySaga(sendWithFile(api.duplicateDocsInFolderApiTavix, api.duplicateDocsInFolderApi));
const moveToPlace = moveSaga(sendWithFile(api.moveDocumentsApi, api.moveDocumentsWithFileApi));
const moveToFolder = moveSaga(sendWithFile(api.moveDocumentsToFolderApi, api.moveDocumentToFolderWithFileApi));

/**
 * Only the copies are wrapped with `setLoadingDocument`. The moves report through
 * `callBackSuccess` and `callBackFailure` alone.
 */
export function* transferSagas() {
  yield latestInSession(duplicateDocument, covered(setLoadingDocument, copyToPlace));
  yield latestInSession(duplicateDocsInFolder, covered(setLoadingDocument, copyToFolder));
  yield latestInSession(moveDocuments, moveToPlace);
  yield latestInSession(moveDocumentToFolder, moveToFolder);
}
