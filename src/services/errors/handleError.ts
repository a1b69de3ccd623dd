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
  /** False for background work, which fails silently. Everything that the user has started must show its errors. */
  displayAlert?: boolean;
  image?: ImageSourcePropType;
  /** False if a request without a response needs no message: the caller shows the failure, or the user doesn't wait. */
  showsLostResponse?: boolean;
}

/** The server may have made the change all the same, so this doesn't ask the user to repeat it. */
const NOT_RESPONDING_MESSAGE = 'The service is not responding. Please check again later.';

const isRateLimit = ({ code, message }: ExtractedError) =>
  code === ERROR_CODE.TOO_MANY_REQUESTS || message === ERROR_CODE.TOO_MANY_REQUESTS;

export const isRateLimitError = (failure: unknown) => isRateLimit(extractError(failure));

export const isConnectionFailure = (error: unknown) =>
  error instanceof ConnectionFailure || (isAxiosError(error) && !error.response);

const hasOwnNotice = ({ code }: ExtractedError) =>
  code === ERROR_CODE.INVALID_IP_ADDRESS ||
  // The session check that follows renews the session or shows its own message.
  (code === ERROR_CODE.UNAUTHORIZED && getState().authentication.isSignedIn);

/** Shows an error to the user and reports it. */
export function handleError({
  error,
  customMessage = '',
  displayAlert = true,
  image = ImageAssets.TOAST_ERROR,
  showsLostResponse = true,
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
  if (hasOwnNotice(failure)) return;
  const isLost = isConnectionFailure(error);
  if (failure.statusCode !== 0 || (customMessage && !isLost)) {
    const content = customMessage || ERROR_MESSAGE[failure.code] || failure.message || ERROR_MESSAGE_UNKNOWN_ERROR;
    AlertService.show({ title: 'Error', content, image });
  } else if (showsLostResponse && getState().app.isConnected) {
    // Offline, another notice covers the app.
    ToastService.error({ msg: isLost ? NOT_RESPONDING_MESSAGE : TRY_AGAIN_MESSAGE });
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
