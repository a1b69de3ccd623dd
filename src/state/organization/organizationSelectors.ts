/*
 * Gives named reads of single fields of the organization state, so that callers don't depend on
 * where the fields are stored. Each selector covers one field.
 */
import { createFieldSelector } from '../createDeepEqualSelector';

export const getOrganizations = createFieldSelector((state) => state.organization.organizations);
export const getLoadingOrg = createFieldSelector((state) => state.organization.loading);
export const getSuggestedOrgListOfUserState = createFieldSelector((state) => state.organization.suggestedOrgListOfUser);
export const getUsersSameDomainState = createFieldSelector((state) => state.organization.usersSameDomain);
export const getIsChangingOrgState = createFieldSelector((state) => state.organization.isChangingOrg);
