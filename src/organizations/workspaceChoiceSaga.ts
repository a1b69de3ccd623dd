import { put } from 'redux-saga/effects';
import { ERROR_CODE } from '@/services/errors/errorTables';
import { extractError } from '@/services/errors/extractError';
import { getAccessToken, getOrgSelect } from '@/state/authentication/authenticationSelectors';
import { setFinishedSetZurava, setNewOrgSelect, setOrgSelect } from '@/state/authentication/authenticationSlice';
import { PLAN_TYPE } from '@/state/organization/organizationEnums';
import type { setSelectedOrganizationByUrl } from '@/state/organization/organizationSlice';
import type { OrganizationData, OrgSelect } from '@/state/records';
import type { RootState } from '@/state/rootReducer';
import { typedCall, typedSelect } from '@/state/typedEffects';
import { getOrganizationApi, getOrganizationByUrlApi } from './organizationApi';

type Choice = ReturnType<typeof setSelectedOrganizationByUrl>['payload'];

export const toOrgSelect = (organization: OrganizationData): OrgSelect => ({
  organization,
  role: organization.userRole,
});

/** Returns the stored object itself, which is a new one if the user selects the same Zurava again. */
const getSelection = ({ authentication }: RootState) => authentication.organizationSelect;

const isPaid = (paymentType?: string) => Boolean(paymentType) && paymentType?.toUpperCase() !== PLAN_TYPE.FREE;

/** Callers with a callback continue on their own. After sign-in, Home waits for the flag. */
function* finish(selection: OrgSelect | undefined, { callbackSuccess }: Choice) {
  if (callbackSuccess) callbackSuccess(selection);
  else yield put(setFinishedSetZurava(true));
}

function* fail(errorCode: string, { callbackFailure }: Choice) {
  yield put(setFinishedSetZurava(true));
  callbackFailure?.(errorCode);
}

function* findSelection(url: string) {
  if (url) {
    const { data } = yield* typedCall(getOrganizationByUrlApi, url);
    const organization = data?.getOrganizationByUrl?.orgData;
    return organization ? toOrgSelect(organization) : 'missing';
  }
  const { data } = yield* typedCall(getOrganizationApi);
  return data?.orgsOfUser[0];
}

/**
 * Selects the workspace after sign-in, or for a file or template from outside the app. Free accounts switch to the
 * given Zurava, paid ones keep the current selection.
 */
export function* setSelectedOrganizationByUrlSaga({ payload }: ReturnType<typeof setSelectedOrganizationByUrl>) {
  const url = payload.lastAccessedOrgUrl ?? '';
  const selected = yield* typedSelect(getSelection);
  const selectedUrl = selected?.organization?.url;
  try {
    if (url !== selectedUrl && !isPaid(payload.paymentType)) {
      if (!(yield* typedSelect(getAccessToken))) {
        payload.callbackFailure?.(ERROR_CODE.UNAUTHORIZED);
        return;
      }
      const selection = yield* findSelection(url);
      if (selection === 'missing') {
        yield* fail(ERROR_CODE.NOT_FOUND, payload);
        return;
      }
      const now = yield* typedSelect(getSelection);
      // Don't override a workspace that the user has selected in the meantime, for example by accepting an invitation.
      const isOutdated = !payload.callbackSuccess && now !== selected;
      if (!isOutdated) yield put(setOrgSelect({ org: selection }));
      yield* finish(isOutdated ? now : selection, payload);
      return;
    }
    // Store the personal workspace even if it is already selected, because that resets its lists.
    if (!selectedUrl) yield put(setOrgSelect({ org: undefined }));
    yield* finish(selected, payload);
  } catch (error) {
    yield* fail(extractError(error).code, payload);
  }
}

const UNAVAILABLE_CODES: string[] = [ERROR_CODE.NOT_FOUND, ERROR_CODE.INVALID_INPUT, ERROR_CODE.NO_PERMISSION];

/**
 * Refetches the selected Zurava after the session check. If it no longer exists or the user has lost access, the
 * personal workspace is selected.
 */
export function* refreshSelectedOrganization() {
  const url = (yield* typedSelect(getOrgSelect))?.organization?.url;
  if (!url) return;
  let selection: OrgSelect | undefined;
  try {
    const { data } = yield* typedCall(getOrganizationByUrlApi, url);
    const organization = data?.getOrganizationByUrl?.orgData;
    selection = organization ? toOrgSelect(organization) : undefined;
  } catch (error) {
    if (!UNAVAILABLE_CODES.includes(extractError(error).code)) return;
  }
  const selected = yield* typedSelect(getOrgSelect);
  if (selected?.organization?.url !== url) return;
  if (selection) {
    yield put(setNewOrgSelect({ org: selection }));
    return;
  }
  yield put(setOrgSelect({ org: undefined }));
}
