/*
 * Selects the Zurava, team and tab that a link names, then tells the dispatcher that it has
 * succeeded. An `openListOfLink` action starts the saga, which settles the workspace first,
 * because the team is looked up in the selection that this step returns. The tab comes last. An
 * error in these steps skips the rest and may lead to an error screen, and the finished flag is
 * set however the saga ends.
 */
import { createAction } from '@reduxjs/toolkit';
import { call, put } from 'redux-saga/effects';
import { findErrorScreen } from '@/organizations/findErrorScreen';
import { getOrganizationByIdApi, getOrganizationByUrlApi, getTeamByIdApi } from '@/organizations/organizationApi';
import { refreshSelectedOrganization, toOrgSelect } from '@/organizations/workspaceChoiceSaga';
import { ERROR_CODE } from '@/services/errors/errorTables';
import { handleError } from '@/services/errors/handleError';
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
import type { OrgSelect } from '@/state/records';
import { type SagaGenerator, typedCall, typedSelect } from '@/state/typedEffects';
import { UnauthorizedFromFlow } from './UnauthorizedZuravaScreen';

interface ListLink {
  /** The Zurava's URL name or ID. */
  url: string;
  teamId?: string;
  tab?: DocumentFilterTypes;
  callbackSuccess: () => void;
}

export const openListOfLink = createAction<ListLink>('links/openListOfLink');

async function findOrganization(key: string) {
  // An ID takes two requests: one to learn the URL name, then one by that name. If the first finds
  // no organization or no name, the second is skipped and the result is undefined.
  const url = isValidObjectId(key) ? (await getOrganizationByIdApi(key)).data?.getOrganizationById?.orgData?.url : key;
  // Fetch by URL even if the ID is known, because this request tells the server which Zurava was used last.
  return url ? (await getOrganizationByUrlApi(url)).data?.getOrganizationByUrl?.orgData : undefined;
}

/**
 * Gives undefined if the selection doesn't list the team, even when the server has just granted
 * access to it.
 */
const findTeam = (selection: OrgSelect, teamId?: string) =>
  selection.organization?.teams?.find(({ _id }) => _id === teamId);

function* selectZurava(key: string): SagaGenerator<OrgSelect> {
  // Without a selected Zurava both values are undefined, so the key matches neither and the Zurava
  // is fetched.
  const { url, _id } = (yield* typedSelect(getOrgSelect))?.organization ?? {};
  if (key === url || key === _id) {
    // Refresh it, in case a team is new or the user was removed. Selecting it again would clear its lists.
    yield call(refreshSelectedOrganization);
    const renewed = yield* typedSelect(getOrgSelect);
    // The refresh may have left another Zurava selected, or none. Then the old selection can't be
    // used, and the key is fetched like that of a new Zurava.
    if (renewed && renewed.organization?._id === _id) return renewed;
  }
  const organization = yield* retryBriefly(() => typedCall(findOrganization, key));
  // Ends in the catch block of `openListOfLinkSaga`, which looks up a screen for the error.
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
      // Throws if the user has no access to the team.
      yield* retryBriefly(() => typedCall(getTeamByIdApi, teamId));
      yield put(setTeamSelected(findTeam(selection, teamId)));
    }
    // The team mode is switched on for the Team tab and off for the other tabs. A link without a
    // tab leaves both settings as they are.
    if (tab) {
      yield put(setModeSelectTeam(tab === DocumentFilterTypes.Team));
      yield put(setTab(tab));
    }
    // Reached only if no step has thrown, so the payload of a failed link isn't removed here.
    callbackSuccess();
  } catch (error) {
    const screen = findErrorScreen(error);
    // Another link may have opened a document meanwhile.
    if (screen && !NavigationService.isDocumentOpen())
      NavigationService.navigate(screen, { fromFlow: UnauthorizedFromFlow.DEEP_LINK });
    else if (isResponseLost(error)) handleError({ error });
  } finally {
    // Runs after success, failure and cancellation alike. `useHomeLinks` holds links back until
    // the workspace selection counts as finished, so a failed link must not leave it waiting.
    yield put(setFinishedSetZurava(true));
  }
}

export function* linkSagas() {
  yield takeLatestInSession(openListOfLink, withAppLoading(openListOfLinkSaga));
}
