import { getState } from '@/services/storeAccess';

/** Whether a document or folder lies in the workspace on screen; one without a Zurava's id lies in the personal one. */
export const isInSelectedWorkspace = (belongsTo?: { workspaceId?: string | null } | null) =>
  (belongsTo?.workspaceId || undefined) === getState().authentication.organizationSelect?.organization?._id;
