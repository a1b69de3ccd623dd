import { createAction } from '@reduxjs/toolkit';
import { call, put } from 'redux-saga/effects';
import { findErrorScreen } from '@/organizations/findErrorScreen';
import { getOrganizationByIdApi, getOrganizationByUrlApi, getTeamByIdApi } from '@/organizations/organizationApi';
import { refreshSelectedOrganization, toOrgSelect } from '@/organizations/workspaceChoiceSaga';
import { ERROR_CODE } from '@/services/errorTables';
import { handleError } from '@/services/handleError';
import { isValidObjectId } from '@/services/requestHelpers';
import { isResponseLost, retryBriefly } from '@/services/requests/runMutation';
import { withAppLoading } from '@/services/requests/sagaDecorators';
import { getOrgSelect } from '@/state/authentication/authenticationSelectors';
import {
  setFinishedSetZurava,
  setModeSelectTeam,
  setOrgSelect,
  setTeamSelected,
} from '@/state/authentication/authenticationSlice';
import { takeLatestInSession } from '@/state/authentication/sessionEffects';
import { DocumentFilterTypes } from '@/state/document/documentEnums';
import { setTab } from '@/state/home/homeSlice';
import { NavigationService } from '@/state/navigation/navigationService';
import { RouteName } from '@/state/navigation/routeName';
import type { OrgSelect } from '@/state/records';
import { type SagaGenerator, typedCall, typedSelect } from '@/state/typedEffects';
import { UnauthorizedFromFlow } from './UnauthorizedZuravaScreen';

interface ListLink {
  /** The Zurava's URL name or id. */
  url: string;
  teamId?: string;
  tab?: DocumentFilterTypes;
  callbackSuccess: () => void;
}

/** Shows the list that a link names. */
export const openListOfLink = createAction<ListLink>('links/openListOfLink');

async function findOrganization(key: string) {
  const url = isValidObjectId(key) ? (await getOrganizationByIdApi(key)).data?.getOrganizationById?.orgData?.url : key;
  // Also by a link with its id: from this question the service learns which one the person used last.
  return url ? (await getOrganizationByUrlApi(url)).data?.getOrganizationByUrl?.orgData : undefined;
}

const findTeam = (selection: OrgSelect, teamId?: string) =>
  selection.organization?.teams?.find(({ _id }) => _id === teamId);

function* selectZurava(key: string): SagaGenerator<OrgSelect> {
  const { url, _id } = (yield* typedSelect(getOrgSelect))?.organization ?? {};
  if (key === url || key === _id) {
    // The record at hand may be older than a team, or than the person's removal. Chosen anew, its lists would be emptied.
    yield call(refreshSelectedOrganization);
    const renewed = yield* typedSelect(getOrgSelect);
    if (renewed && renewed.organization?._id === _id) return renewed;
  }
  const organization = yield* retryBriefly(() => typedCall(findOrganization, key));
  if (!organization) throw { code: ERROR_CODE.NOT_FOUND };
  const selection = toOrgSelect(organization);
  yield put(setOrgSelect({ org: selection }));
  return selection;
}

function* openListOfLinkSaga({ payload }: ReturnType<typeof openListOfLink>) {
  const { url, teamId, tab, callbackSuccess } = payload;
  try {
    const selection = yield* selectZurava(url);
    if (teamId) {
      // Only asks whether the person may see it.
      yield* retryBriefly(() => typedCall(getTeamByIdApi, teamId));
      yield put(setTeamSelected(findTeam(selection, teamId)));
    }
    if (tab) {
      yield put(setModeSelectTeam(tab === DocumentFilterTypes.Team));
      yield put(setTab(tab));
    }
    callbackSuccess();
  } catch (error) {
    const screen = findErrorScreen(error);
    // Another link may have opened a document meanwhile.
    if (screen && NavigationService.checkMatchScreen(RouteName.DOCUMENT))
      NavigationService.navigate(screen, { fromFlow: UnauthorizedFromFlow.DEEP_LINK });
    else if (isResponseLost(error)) handleError({ error });
  } finally {
    yield put(setFinishedSetZurava(true));
  }
}

export function* linkSagas() {
  yield takeLatestInSession(openListOfLink, withAppLoading(openListOfLinkSaga));
}
