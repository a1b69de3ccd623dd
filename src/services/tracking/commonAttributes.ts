import { Dimensions } from 'react-native';
import { deviceInfo } from '@/platform/deviceInfo';
import { isIOS } from '@/platform/platformInfo';
import { getAppVersion } from '@/platform/settings/appVersion';
import type { OrganizationData, UserData } from '@/state/records';
import { getState } from '../storeAccess';
import { convertSize } from '../texts/fileNames';
import { LogRocketService } from './sessionReplay';

/** The user during sign-in. `lastAccessedOrg` is the Zurava used last, since none is selected yet. */
export type TrackedUser = Partial<UserData> & {
  userId?: string;
  lastAccessedOrg?: Pick<OrganizationData, '_id' | 'payment'>;
};

const MISSING = 'null';

const SIGN_IN_METHODS: Partial<Record<string, string>> = {
  EMAIL_PASSWORD: 'password',
  GOOGLE: 'google',
  DROPBOX: 'dropbox',
  APPLE: 'apple',
};

const { width, height } = Dimensions.get('window');

function readOperatingSystem(userAgent: string) {
  const start = userAgent.indexOf('(');
  return start < 0 ? '' : userAgent.slice(start + 1).split(')')[0];
}

export async function describeDevice() {
  const [userAgent, id, memory] = await Promise.all([
    deviceInfo.getUserAgent(),
    deviceInfo.getUniqueId(),
    deviceInfo.getTotalMemory(),
  ]);
  return {
    userOS: readOperatingSystem(userAgent),
    DeviceId: id,
    clientType: isIOS ? 'iOS app' : 'Android app',
    screenHeightPx: String(Math.max(width, height)),
    screenWidthPx: String(Math.min(width, height)),
    appVersion: getAppVersion(),
    osVersion: deviceInfo.systemVersion,
    deviceMemory: memory ? convertSize(memory) : '',
    isTablet: String(deviceInfo.isTabletDevice()),
    sessionURL: LogRocketService.getSessionURL() ?? '',
  };
}

export function describeUser(given?: TrackedUser) {
  const { currentUser, organizationSelect } = getState().authentication;
  const user: TrackedUser = given ?? currentUser;
  const organization = organizationSelect?.organization ?? user.lastAccessedOrg;
  const payer = organization?._id ? organization : user;
  return {
    organizationId: organization?._id || MISSING,
    StripeCustomerId: payer.payment?.customerRemoteId || MISSING,
    TavixUserId: user.userId || user._id || MISSING,
    isPopularDomain: user._id ? String(Boolean(user.isPopularDomain)) : MISSING,
    signInMethod: SIGN_IN_METHODS[user.loginService ?? ''] ?? MISSING,
  };
}
