/*
 * Opens one mounted dialog in one of five modes. Each method of the service has its mode fixed in
 * advance and passes it to the same `show`, so callers never handle the dialog itself. Without a
 * mounted dialog the calls do nothing.
 */
import { createDialogService } from './createDialogService';

export const ModalRatingPromptType = {
  GENERAL: 'GENERAL',
  LIKE: 'LIKE',
  DISLIKE: 'DISLIKE',
  THANK_LIKE: 'THANK_LIKE',
  THANK_DISLIKE: 'THANK_DISLIKE',
} as const;
/**
 * Shares its name with the constant, so one import serves as both the values and their union type.
 */
export type ModalRatingPromptType = (typeof ModalRatingPromptType)[keyof typeof ModalRatingPromptType];

const [ref, dialog] = createDialogService<{ show(mode: ModalRatingPromptType): void }>('show');
export const ModalRatingPromptRef = ref;

const openIn = (mode: ModalRatingPromptType) => () => dialog.show(mode);

export const RatingService = {
  /** Asks whether the user likes the app. */
  openRatingPrompt: openIn(ModalRatingPromptType.GENERAL),
  openModalLike: openIn(ModalRatingPromptType.LIKE),
  openModalDislike: openIn(ModalRatingPromptType.DISLIKE),
  openModalThankLike: openIn(ModalRatingPromptType.THANK_LIKE),
  openModalThankDisLike: openIn(ModalRatingPromptType.THANK_DISLIKE),
};
