import { queryGetDocumentDetail } from '@/documents/documentsApi';
import { ToastService } from '@/services/dialogs/toastService';
import { ERROR_CODE } from '@/services/errors/errorTables';
import { extractError } from '@/services/errors/extractError';
import { handleError, handleErrorLimitAndOverSize } from '@/services/errors/handleError';
import { type GraphqlResponse, readUploadResponse } from '@/services/requests/clientUpload';
import { isResponseLost, runMutation, runMutationOnce } from '@/services/requests/runMutation';
import { withLoading } from '@/services/requests/sagaDecorators';
import { takeLatestInSession } from '@/state/authentication/sessionEffects';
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
import { type SagaGenerator, typedCall } from '@/state/typedEffects';
import { isLocatedIn } from './destinations';
import * as api from './transferApi';
import { COPY_UNCERTAIN_MESSAGE } from './transferTexts';

/** Uploads `file` with the request, if set. Needed for a document whose file is only in a cloud drive. */
const sendWithFile =
  <Request extends object>(
    plain: (request: Request) => Promise<{ data?: object | null }>,
    withFile: (request: Request & { file: UploadFile }) => Promise<{ data: GraphqlResponse<object> }>,
  ) =>
  async (request: Request, file: UploadFile | undefined) =>
    file ? readUploadResponse(await withFile({ ...request, file })) : plain(request);

type Copy = ReturnType<typeof duplicateDocument> | ReturnType<typeof duplicateDocsInFolder>;
type Move = ReturnType<typeof moveDocuments> | ReturnType<typeof moveDocumentToFolder>;

/** Another user may have deleted the folder while it was listed. */
function reportMissingDestination(error: unknown, { onDestinationMissing }: (Copy | Move)['payload']) {
  if (extractError(error).code === ERROR_CODE.NOT_FOUND) onDestinationMissing?.();
}

/** Copies documents and reports the result. A live event adds the copy to the lists. */
const copySaga = (send: (request: { params: object }, file?: UploadFile) => Promise<object | null | undefined>) =>
  function* copyDocument({ payload }: Copy) {
    const { params, file, customComponentToastMessage, onFail, closeAction } = payload;
    try {
      yield* runMutation(send, { params }, file);
      NavigationService.leave(RouteName.MAKE_A_COPY);
      if (customComponentToastMessage) ToastService.success({ renderContent: () => customComponentToastMessage });
    } catch (error) {
      // Not retried automatically: that could create a second copy.
      if (isResponseLost(error)) onFail?.(COPY_UNCERTAIN_MESSAGE);
      else handleErrorLimitAndOverSize({ error, onFail });
      reportMissingDestination(error, payload);
    } finally {
      closeAction?.();
    }
  };

/**
 * Checked before a move is sent again, because the first attempt may have cost the user the permission to move the
 * documents. Checks only the first one: either all are moved or none.
 */
function* areMoved({ documentIds, ...destination }: Move['payload']['input']): SagaGenerator<boolean> {
  const { data } = yield* typedCall(queryGetDocumentDetail, documentIds[0]);
  return !!data && isLocatedIn(data.document, destination);
}

const moveSaga = (send: (request: { input: object }, file?: UploadFile) => Promise<object | null | undefined>) =>
  function* moveThem({ payload }: Move) {
    const { input, file, callBackSuccess, callBackFailure } = payload;
    try {
      yield* runMutationOnce(
        () => runMutation(send, { input }, file),
        () => areMoved(input),
      );
      callBackSuccess?.();
    } catch (error) {
      callBackFailure?.();
      handleError({ error });
      reportMissingDestination(error, payload);
    }
  };

const copyToWorkspace = copySaga(sendWithFile(api.duplicateDocumentTavixApi, api.duplicateDocumentApi));
const copyToFolder = copySaga(sendWithFile(api.duplicateDocsInFolderApiTavix, api.duplicateDocsInFolderApi));
const moveToWorkspace = moveSaga(sendWithFile(api.moveDocumentsApi, api.moveDocumentsWithFileApi));
const moveToFolder = moveSaga(sendWithFile(api.moveDocumentsToFolderApi, api.moveDocumentToFolderWithFileApi));

export function* transferSagas() {
  yield takeLatestInSession(duplicateDocument, withLoading(setLoadingDocument, copyToWorkspace));
  yield takeLatestInSession(duplicateDocsInFolder, withLoading(setLoadingDocument, copyToFolder));
  yield takeLatestInSession(moveDocuments, moveToWorkspace);
  yield takeLatestInSession(moveDocumentToFolder, moveToFolder);
}
