import * as Application from 'expo-application';
import { version } from '../../../package.json';
import { isProduction } from './configuration';

export const getPackageVersion = () => version;

/** The installed app's version; outside production also the end of its build number. */
export function getAppVersion() {
  const installed = Application.nativeApplicationVersion ?? version;
  const build = Application.nativeBuildVersion;
  return isProduction || !build ? installed : `${installed} - ${build.slice(-6)}`;
}
