import { createRef } from 'react';
import type { Notice } from './notice';

export const ModalFeedbackRef = createRef<Notice>();

export const ModalFeedbackService = {
  show: () => ModalFeedbackRef.current?.show(),
  hide: () => ModalFeedbackRef.current?.hide(),
};
