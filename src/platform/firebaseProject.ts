import { getApps } from '@react-native-firebase/app';

/** A build without the deployment's project files has no Firebase app, and whatever asks for one throws. */
export const hasFirebaseProject = getApps().length > 0;
