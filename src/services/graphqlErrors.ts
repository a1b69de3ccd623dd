import { CombinedGraphQLErrors } from '@apollo/client';
import { ErrorLink } from '@apollo/client/link/error';
import { reportError } from '@/platform/reportError';
import { verifyToken } from '@/state/authentication/authenticationSlice';
import { AccessRestrictionService } from './dialogs/accessRestrictionService';
import { ModalInternalErrorService } from './dialogs/modalInternalErrorService';
import { checkIsInternalError, ERROR_CODE } from './errorTables';
import { dispatch, getState } from './storeAccess';

interface ServiceError {
  message: string;
  extensions?: { code?: string; statusCode?: number };
}

const SESSION_CHECK = 'verifyToken';

function handleServiceError(serviceError: ServiceError, operationName = '') {
  const { message, extensions } = serviceError;
  if (!extensions) return;
  const { authentication, app } = getState();
  if (extensions.code === ERROR_CODE.INVALID_IP_ADDRESS && authentication.currentUser.email) {
    AccessRestrictionService.show();
    return;
  }
  // A session can end at any time. Its check leads to a new one or to "Still with us?"; while it runs the flag is down.
  if (extensions.code === ERROR_CODE.UNAUTHORIZED && authentication.fetchTokenSuccess) dispatch(verifyToken());
  const isInternal = checkIsInternalError({
    // The transport hides every HTTP status, so only the error itself can tell.
    networkStatusCode: 0,
    networkStatusResponse: 0,
    graphqlStatusCode: extensions.statusCode ?? 0,
  });
  if (isInternal && operationName === SESSION_CHECK && !app.showInternalError) ModalInternalErrorService.show();
  const lines = [
    `OperationName: ${operationName}`,
    `Code: ${extensions.code ?? ''}`,
    `StatusCode: ${extensions.statusCode ?? ''}`,
    `Message: ${message}`,
  ];
  reportError(new Error(lines.join('\n')), serviceError);
}

/** Watches every failure and leaves it to the caller: nothing is repeated here, and nobody signed out. */
export const errorLink = new ErrorLink(({ error, operation }) => {
  if (CombinedGraphQLErrors.is(error)) {
    for (const serviceError of error.errors) {
      handleServiceError(serviceError, operation.operationName);
    }
  } else {
    reportError(new Error(`Network Error: ${error.message}`), error);
  }
});
