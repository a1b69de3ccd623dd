import { createRef } from 'react';

export const ModalRatingPromptRef = createRef<{ show(): void }>();

/** Asks whether the person enjoys the app. */
export const RatingService = { openRatingPrompt: () => ModalRatingPromptRef.current?.show() };
