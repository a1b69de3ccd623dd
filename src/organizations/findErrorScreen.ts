import { ERROR_CODE } from '@/services/errors/errorTables';
import { extractError } from '@/services/errors/extractError';
import { RouteName } from '@/state/navigation/routeName';

const screens: Partial<Record<string, RouteName>> = {
  [ERROR_CODE.NOT_FOUND]: RouteName.NOT_FOUND,
  [ERROR_CODE.INVALID_INPUT]: RouteName.NOT_FOUND,
  [ERROR_CODE.NO_PERMISSION]: RouteName.UNAUTHORIZED_ZURAVA,
};

/** Returns the screen that explains why the user can't open a Zurava or team. Undefined for other errors. */
export const findErrorScreen = (error: unknown) => screens[extractError(error).code];
