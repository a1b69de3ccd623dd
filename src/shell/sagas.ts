import { documentsSagas } from '@/documents/documentsSaga';
import { uploadEditedFileSagas } from '@/documents/uploadEditedFileSaga';
import { folderSagas } from '@/folders/folderSaga';
import { linkSagas } from '@/links/listLinkSaga';
import { notificationSagas } from '@/notifications/notificationsSaga';
import { onboardingSagas } from '@/onboarding/onboardingSaga';
import { organizationSagas } from '@/organizations/organizationSaga';
import { feedbackSagas, hubspotSagas } from '@/profile/feedbackSaga';
import { profileSagas } from '@/profile/profileSaga';
import { ratingSagas } from '@/profile/ratingSaga';
import { authenticationSagas } from '@/session/authenticationSaga';
import { documentPermissionSagas } from '@/sharing/documentPermissionSaga';
import { documentSharingSagas } from '@/sharing/documentSharingSaga';
import { transferSagas } from '@/transfer/transferSaga';
import { annotationsSagas } from '@/viewer/annotations/annotationsSaga';
import { bookmarksSagas } from '@/viewer/bookmarks/bookmarksSaga';

/** Started by the root saga, which restarts them if they fail. */
export const sagas: (() => Generator)[] = [
  authenticationSagas,
  documentsSagas,
  documentPermissionSagas,
  documentSharingSagas,
  annotationsSagas,
  bookmarksSagas,
  uploadEditedFileSagas,
  organizationSagas,
  folderSagas,
  linkSagas,
  transferSagas,
  notificationSagas,
  profileSagas,
  hubspotSagas,
  feedbackSagas,
  ratingSagas,
  onboardingSagas,
];
