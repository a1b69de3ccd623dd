/*
 * Changes the signed-in user's data inside the authentication state, along with the signature URLs
 * and the progress of the signature sync, which are kept beside the user. Each reducer assigns to
 * the state it is given. Those that write into nested data such as metadata, settings or counters
 * first check that it exists and otherwise do nothing, so they never create a partial record. The
 * arithmetic of the notification counters is left to `changeCounters`.
 */
import type { PayloadAction } from '@reduxjs/toolkit';
import dayjs from 'dayjs';
import type { IStateNotificationStatus } from '../notification/notificationEnums';
import type { MobileFeedbackModalStatus, NotificationStatus, SignatureSignedUrl } from '../records';
import type { AuthenticationState } from './authenticationState';
import { changeCounters } from './notificationCounters';

export const userChanges = {
  updateUserStart(state: AuthenticationState, { payload }: PayloadAction<string>) {
    state.currentUser.name = payload;
  },
  updateUserHasJoinedOrg(state: AuthenticationState, { payload }: PayloadAction<boolean>) {
    state.currentUser.hasJoinedOrg = payload;
  },
  setIsNotify(state: AuthenticationState, { payload }: PayloadAction<boolean>) {
    state.currentUser.isNotify = payload;
  },
  /** If the server rejects the session after this, the account has been deleted. */
  setAccountDeactivated(state: AuthenticationState) {
    state.currentUser.deletedAt = dayjs().format();
  },
  updateAvatar(state: AuthenticationState, { payload }: PayloadAction<string>) {
    state.currentUser.avatarRemoteId = payload;
  },
  updateMobileFeedbackMetaData(state: AuthenticationState, { payload }: PayloadAction<MobileFeedbackModalStatus>) {
    const rating = state.currentUser.metadata?.rating;
    // A user without a rating record stays without one, and the new status is dropped.
    if (rating) rating.mobileFeedbackModalStatus = payload;
  },
  updateMetaDataUser(state: AuthenticationState, { payload }: PayloadAction<boolean>) {
    if (state.currentUser.metadata) state.currentUser.metadata.hasShownMobileFreeToolsBanner = payload;
  },
  setUserSignatures(state: AuthenticationState, { payload }: PayloadAction<string[]>) {
    state.currentUser.signatures = payload;
  },
  updateNotificationStatus(state: AuthenticationState, { payload }: PayloadAction<NotificationStatus>) {
    // Replaces the counters of all tabs at once, whereas `updateNotificationStatusByTab` works
    // from the existing ones.
    state.currentUser.notificationStatus = payload;
  },
  updateNotificationStatusByTab(
    state: AuthenticationState,
    { payload }: PayloadAction<{ tab?: string; notificationState: IStateNotificationStatus; count?: number }>,
  ) {
    const { notificationStatus } = state.currentUser;
    // There is nothing to count from until the counters have been set.
    if (!notificationStatus) return;
    const { tab, notificationState, count } = payload;
    // An omitted count reaches `changeCounters` as undefined and becomes 1 there. An omitted tab
    // changes all three counters.
    state.currentUser.notificationStatus = changeCounters(notificationStatus, tab, notificationState, count);
  },
  updateMigratedOrgUrlCurrentUser(state: AuthenticationState, { payload }: PayloadAction<{ migratedOrgUrl?: string }>) {
    // Taken over as it is, so a payload without a URL removes the old one.
    state.currentUser.migratedOrgUrl = payload.migratedOrgUrl;
  },
  updateHasInformedMyDocumentUploadUser(state: AuthenticationState, { payload }: PayloadAction<boolean>) {
    if (state.currentUser.metadata) state.currentUser.metadata.hasInformedMyDocumentUpload = payload;
  },
  setUserSignatureSignedUrls(state: AuthenticationState, { payload }: PayloadAction<SignatureSignedUrl[]>) {
    state.userSignatureSignedUrls = payload;
  },
  setLoadingSyncSignature(
    state: AuthenticationState,
    { payload }: PayloadAction<{ isVisible?: boolean; percent?: number }>,
  ) {
    // Merges the fields, so `{ percent: 40 }` moves the progress without touching the visibility.
    Object.assign(state.loadingSyncSignature, payload);
  },
  resetLoadingSyncSignature(state: AuthenticationState) {
    state.loadingSyncSignature = { isVisible: false, percent: 0 };
  },
  updateDefaultWorkspace(state: AuthenticationState, { payload }: PayloadAction<{ orgId?: string }>) {
    // An empty or missing id keeps the previous default workspace.
    if (payload.orgId && state.currentUser.setting) state.currentUser.setting.defaultWorkspace = payload.orgId;
  },
};
