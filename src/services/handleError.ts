import { isAxiosError } from 'axios';
import type { ImageSourcePropType } from 'react-native';
import { ConnectionFailure } from '@/platform/fetchWithTimeout';
import type { ExtractedError } from '@/state/records';
import { ImageAssets } from '@/ui/images/imageAssets';
import { Crashlog } from './crashlog';
import { AlertService } from './dialogs/alertService';
import { ToastService } from './dialogs/toastService';
import { ERROR_CODE, ERROR_MESSAGE, ERROR_MESSAGE_UNKNOWN_ERROR } from './errorTables';
import { extractError } from './extractError';
import { UserChangedError } from './requests/currentUser';
import { RejectedError, TRY_AGAIN_MESSAGE } from './requests/rejection';
import { getState } from './storeAccess';

interface ErrorOptions {
  error: unknown;
  /** Says it better than any text of the service. */
  customMessage?: string;
  displayAlert?: boolean;
  image?: ImageSourcePropType;
  /** The user could do nothing else meanwhile, so a lost response is told, too. By default, if an overlay covers the app. */
  isAwaited?: boolean;
}

/** Without a connection, a notice covers the app. */
const NOT_RESPONDING_MESSAGE = 'The service is not responding. Please check later whether it was done.';

const isRateLimit = ({ code, message }: ExtractedError) =>
  code === ERROR_CODE.TOO_MANY_REQUESTS || message === ERROR_CODE.TOO_MANY_REQUESTS;

export const isRateLimitError = (failure: unknown) => isRateLimit(extractError(failure));

export const isConnectionFailure = (error: unknown) =>
  error instanceof ConnectionFailure || (isAxiosError(error) && !error.response);

/** What no server answered is told only by callers that have a text for it, and never for want of a connection. */
const isSilent = (error: unknown, { code, statusCode }: ExtractedError, customMessage: string) =>
  code === ERROR_CODE.INVALID_IP_ADDRESS ||
  // The check of the session that follows ends in a new one, or in a notice of its own.
  (code === ERROR_CODE.UNAUTHORIZED && getState().authentication.isSignedIn) ||
  (statusCode === 0 && (!customMessage || isConnectionFailure(error)));

/** The usual way to tell the user that something failed. */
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

/** A reached daily limit is the caller's to show; everything else goes the usual way. */
export function handleErrorLimitAndOverSize({ onFail, error }: DuplicationFailure) {
  if (isRateLimitError(error)) {
    onFail?.(ERROR_MESSAGE[ERROR_CODE.TOO_MANY_REQUESTS] as string);
  } else {
    handleError({ error });
  }
}
