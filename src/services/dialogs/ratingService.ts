import { createRef } from 'react';

export const ModalRatingPromptType = {
  GENERAL: 'GENERAL',
  LIKE: 'LIKE',
  DISLIKE: 'DISLIKE',
  THANK_LIKE: 'THANK_LIKE',
  THANK_DISLIKE: 'THANK_DISLIKE',
} as const;
export type ModalRatingPromptType = (typeof ModalRatingPromptType)[keyof typeof ModalRatingPromptType];

export const ModalRatingPromptRef = createRef<{ show(mode: ModalRatingPromptType): void; hide(): void }>();

const openIn = (mode: ModalRatingPromptType) => () => ModalRatingPromptRef.current?.show(mode);

export const RatingService = {
  /** Asks whether the user likes the app. */
  openRatingPrompt: openIn(ModalRatingPromptType.GENERAL),
  openModalLike: openIn(ModalRatingPromptType.LIKE),
  openModalDislike: openIn(ModalRatingPromptType.DISLIKE),
  openModalThankLike: openIn(ModalRatingPromptType.THANK_LIKE),
  openModalThankDisLike: openIn(ModalRatingPromptType.THANK_DISLIKE),
};
