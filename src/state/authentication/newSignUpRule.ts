import dayjs from 'dayjs';
import { ENABLE_NEW_AUTHEN_DATE } from '@/platform/settings/configuration';
import { PLAN_TYPE } from '../organization/organizationEnums';
import type { UserData } from '../records';
import { timeOf } from '../timeOf';

const DAY = 'YYYY-MM-DD'.length;

/**
 * Returns true if the user must start with the Zurava onboarding: new free accounts without a Zurava. Only old accounts
 * can lack a creation date.
 */
export function isUserInNewAuthenTestingScope(user: Pick<UserData, 'createdAt' | 'hasJoinedOrg' | 'payment'>) {
  const creationDay = dayjs(new Date(timeOf(user.createdAt)).toISOString().slice(0, DAY));
  return (
    dayjs(ENABLE_NEW_AUTHEN_DATE).isBefore(creationDay) &&
    user.hasJoinedOrg !== true &&
    user.payment?.type === PLAN_TYPE.FREE
  );
}
