import { createRef } from 'react';
import type { Notice } from './notice';

export const ModalFeedbackRef = createRef<Notice>();

/** Feedback form, shown as a sheet over the open document. */
export const ModalFeedbackService = {
  show: () => ModalFeedbackRef.current?.show(),
  hide: () => ModalFeedbackRef.current?.hide(),
};
