import dayjs from 'dayjs';
import { ENABLE_NEW_AUTHEN_DATE } from '@/platform/settings/configuration';
import { PLAN_TYPE } from '../organization/organizationEnums';
import type { UserData } from '../records';
import { timeOf } from '../timeOf';

const DAY = 'YYYY-MM-DD'.length;

/** Returns true if the user must start with the Zurava onboarding: new free accounts without a Zurava. */
export function isUserInNewAuthenTestingScope(user: Pick<UserData, 'createdAt' | 'hasJoinedOrg' | 'payment'>) {
  const { createdAt } = user;
  const creationDay = createdAt ? dayjs(new Date(timeOf(createdAt)).toISOString().slice(0, DAY)) : dayjs();
  return (
    dayjs(ENABLE_NEW_AUTHEN_DATE).isBefore(creationDay) &&
    user.hasJoinedOrg !== true &&
    user.payment?.type === PLAN_TYPE.FREE
  );
}
