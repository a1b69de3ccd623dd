/*
 * Keeps what led to the rating prompt and whether to show it, and declares the triggers that carry
 * the user's answer. The two setters are independent: setting a source doesn't show the prompt,
 * and hiding the prompt doesn't clear the source.
 */
import { createAction, type PayloadAction } from '@reduxjs/toolkit';
import type { RatingModalStatus } from '../authentication/authenticationEnums';
import { createAppSlice } from '../createAppSlice';

/** The action that first triggered the rating prompt. */
export const SourceRatingPrompt = {
  VIEWER: 'viewer',
  SHARE: 'share',
  DOWNLOAD: 'download',
} as const;
/**
 * The union of the values above, 'viewer' | 'share' | 'download', so a new entry in the object
 * extends the type too.
 */
export type SourceRatingPrompt = (typeof SourceRatingPrompt)[keyof typeof SourceRatingPrompt];

export interface RatingState {
  /**
   * Persisted and kept on sign-out, unlike the flag below.
   */
  source?: SourceRatingPrompt;
  /**
   * Excluded from persistence in the root reducer and cleared on sign-out, so a pending prompt
   * survives neither a restart nor a change of user.
   */
  shouldShowRatingPrompt: boolean;
}

export const initialState: RatingState = { source: undefined, shouldShowRatingPrompt: false };

const ratingSlice = createAppSlice({
  name: 'rating',
  initialState,
  reducers: {
    setSource(state, { payload }: PayloadAction<SourceRatingPrompt>) {
      state.source = payload;
    },
    setShouldShowRatingPrompt(state, { payload }: PayloadAction<boolean>) {
      state.shouldShowRatingPrompt = payload;
    },
  },
});

export const { setSource, setShouldShowRatingPrompt } = ratingSlice.actions;

export const ratingReducer = ratingSlice.reducer;

// Triggers, handled by the rating sagas.

export interface MobileFeedback {
  status: RatingModalStatus;
  isRateLater: boolean;
}

export const updateMobileFeedback = createAction<MobileFeedback>('ratingSlice/updateMobileFeedback');

/** Refetches the rating status, since the user may have rated on another device. */
export const renewRatingStatus = createAction('ratingSlice/renewRatingStatus');

export const feedback = createAction<MobileFeedback & { key?: string; value?: string }>('ratingSlice/feedback');
