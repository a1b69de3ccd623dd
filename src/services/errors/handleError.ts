import { isAxiosError } from 'axios';
import type { ImageSourcePropType } from 'react-native';
import { ConnectionFailure } from '@/platform/basics/fetchWithTimeout';
import type { ExtractedError } from '@/state/records';
import { ImageAssets } from '@/ui/images/imageAssets';
import { AlertService } from '../dialogs/alertService';
import { ToastService } from '../dialogs/toastService';
import { UserChangedError } from '../requests/currentUser';
import { RejectedError, TRY_AGAIN_MESSAGE } from '../requests/rejection';
import { getState } from '../storeAccess';
import { Crashlog } from './crashlog';
import { ERROR_CODE, ERROR_MESSAGE, ERROR_MESSAGE_UNKNOWN_ERROR } from './errorTables';
import { extractError } from './extractError';

interface ErrorOptions {
  error: unknown;
  /** Shown instead of the service's message. */
  customMessage?: string;
  displayAlert?: boolean;
  image?: ImageSourcePropType;
  /**
   * True if the user was waiting for the result, so that a lost response is shown as well. By default, true while the
   * loading overlay is visible.
   */
  isAwaited?: boolean;
}

/** Only shown while the device is online: offline, another notice covers the app. */
const NOT_RESPONDING_MESSAGE = 'The service is not responding. Please check later whether it was done.';

const isRateLimit = ({ code, message }: ExtractedError) =>
  code === ERROR_CODE.TOO_MANY_REQUESTS || message === ERROR_CODE.TOO_MANY_REQUESTS;

export const isRateLimitError = (failure: unknown) => isRateLimit(extractError(failure));

export const isConnectionFailure = (error: unknown) =>
  error instanceof ConnectionFailure || (isAxiosError(error) && !error.response);

/** Errors without a response are only shown if the caller has a message for them and the connection didn't fail. */
const isSilent = (error: unknown, { code, statusCode }: ExtractedError, customMessage: string) =>
  code === ERROR_CODE.INVALID_IP_ADDRESS ||
  // The session check that follows renews the session or shows its own message.
  (code === ERROR_CODE.UNAUTHORIZED && getState().authentication.isSignedIn) ||
  (statusCode === 0 && (!customMessage || isConnectionFailure(error)));

/** Shows an error to the user and reports it. */
export function handleError({
  error,
  customMessage = '',
  displayAlert = true,
  image = ImageAssets.TOAST_ERROR,
  isAwaited,
}: ErrorOptions) {
  if (error instanceof UserChangedError) return;
  if (!displayAlert) {
    Crashlog.reportError(error);
    return;
  }
  if (error instanceof RejectedError) {
    ToastService.error({ msg: customMessage || error.message });
    return;
  }
  const failure = extractError(error);
  if (!isSilent(error, failure, customMessage)) {
    const content = customMessage || ERROR_MESSAGE[failure.code] || failure.message || ERROR_MESSAGE_UNKNOWN_ERROR;
    AlertService.show({ title: 'Error', content, image });
  } else if (failure.statusCode === 0) {
    const { isConnected, loading } = getState().app;
    const msg = isConnectionFailure(error) ? NOT_RESPONDING_MESSAGE : TRY_AGAIN_MESSAGE;
    if (isConnected && (isAwaited ?? loading)) ToastService.error({ msg });
  }
}

interface DuplicationFailure {
  error: unknown;
  onFail?: (message: string) => void;
}

/** Passes the message about a reached daily limit to `onFail`. Other errors are shown as usual. */
export function handleErrorLimitAndOverSize({ onFail, error }: DuplicationFailure) {
  if (isRateLimitError(error)) {
    onFail?.(ERROR_MESSAGE[ERROR_CODE.TOO_MANY_REQUESTS] as string);
  } else {
    handleError({ error });
  }
}
