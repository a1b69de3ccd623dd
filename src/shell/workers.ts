import { documentsSagas } from '@/documents/documentsSaga';
import { folderSagas } from '@/folders/folderSaga';
import { organizationSagas } from '@/organizations/organizationSaga';
import { authenticationSagas } from '@/session/authenticationSaga';
import { documentPermissionSagas } from '@/sharing/documentPermissionSaga';

/** The watchers that the root worker starts; one that fails is started again. */
export const workers: (() => Generator)[] = [
  authenticationSagas,
  documentsSagas,
  documentPermissionSagas,
  organizationSagas,
  folderSagas,
];
