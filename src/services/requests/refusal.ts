import { ToastService } from '@/services/dialogs/toastService';
import type { BasicResponse } from '@/state/records';

const TRY_AGAIN = 'Something went wrong. Please try again!';

/** The service may answer without a failure and still not have done it. */
export const isDone = (answer: BasicResponse | null | undefined) => answer?.statusCode === 200;

export const tellRefusal = (message?: string) => ToastService.error({ msg: message || TRY_AGAIN });
