import { createRef } from 'react';
import type { Notice } from './notice';

export const ModalInternalErrorServiceRef = createRef<Notice>();

export const ModalInternalErrorService = {
  show: () => ModalInternalErrorServiceRef.current?.show(),
  hide: () => ModalInternalErrorServiceRef.current?.hide(),
};
