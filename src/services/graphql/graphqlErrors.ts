import { CombinedGraphQLErrors } from '@apollo/client';
import { ErrorLink } from '@apollo/client/link/error';
import { reportError } from '@/platform/telemetry/reportError';
import { verifyToken } from '@/state/authentication/authenticationSlice';
import { AccessRestrictionService } from '../dialogs/accessRestrictionService';
import { ModalInternalErrorService } from '../dialogs/modalInternalErrorService';
import { checkIsInternalError, ERROR_CODE } from '../errors/errorTables';
import { dispatch, getState } from '../storeAccess';

interface ServiceError {
  message: string;
  extensions?: { code?: string; statusCode?: number };
}

const SESSION_CHECK = 'verifyToken';

const MIN_CHECK_INTERVAL_MS = 30_000;

let lastCheck = { refreshToken: '', startedAt: 0 };

/**
 * Checks the session after a request was rejected as unauthorized, which renews it or shows "Still with us?". If the
 * session turned out to be valid, it isn't checked again for a while: every check reloads the lists, so a request that
 * is always rejected would start the next one.
 */
function checkRejectedSession() {
  const { refreshToken } = getState().authentication;
  const now = performance.now();
  if (refreshToken === lastCheck.refreshToken && now - lastCheck.startedAt < MIN_CHECK_INTERVAL_MS) return;
  lastCheck = { refreshToken, startedAt: now };
  dispatch(verifyToken());
}

function handleServiceError(serviceError: ServiceError, operationName = '') {
  const { message, extensions } = serviceError;
  if (!extensions) return;
  const { authentication, app } = getState();
  if (extensions.code === ERROR_CODE.INVALID_IP_ADDRESS && authentication.currentUser.email) {
    AccessRestrictionService.show();
    return;
  }
  const isInternal =
    operationName === SESSION_CHECK &&
    checkIsInternalError({
      // The service answered, so only the error's own status counts.
      networkStatusCode: 0,
      networkStatusResponse: 0,
      graphqlStatusCode: extensions.statusCode ?? 0,
    });
  if (isInternal || extensions.code === ERROR_CODE.UNAUTHORIZED) {
    if (authentication.fetchTokenSuccess) checkRejectedSession();
    // The check itself has failed. It repeats until the service works again, which also ends the notice. Without a
    // session, the response has arrived after sign-out.
    else if (isInternal && authentication.accessToken && !app.showInternalError) ModalInternalErrorService.show();
  }
  const lines = [
    `OperationName: ${operationName}`,
    `Code: ${extensions.code ?? ''}`,
    `StatusCode: ${extensions.statusCode ?? ''}`,
    `Message: ${message}`,
  ];
  reportError(new Error(lines.join('\n')), serviceError);
}

/** Reports every GraphQL and network error. The caller still has to handle it: this link doesn't retry or sign out. */
export const errorLink = new ErrorLink(({ error, operation }) => {
  if (CombinedGraphQLErrors.is(error)) {
    for (const serviceError of error.errors) {
      handleServiceError(serviceError, operation.operationName);
    }
  } else {
    reportError(new Error(`Network Error: ${error.message}`), error);
  }
});
