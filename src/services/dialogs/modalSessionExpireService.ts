import { createRef } from 'react';
import { type Notice, tellNotice } from './notice';

export const ModalSessionExpiredRef = createRef<Notice>();

export const ModalSessionExpireService = {
  show: () => tellNotice(ModalSessionExpiredRef, 'show'),
  hide: () => tellNotice(ModalSessionExpiredRef, 'hide'),
};
