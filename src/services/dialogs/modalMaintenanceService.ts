import { createRef } from 'react';
import { type Notice, tellNotice } from './notice';

export const ModalMaintenanceRef = createRef<Notice>();

export const ModalMaintenanceService = {
  show: () => tellNotice(ModalMaintenanceRef, 'show'),
  hide: () => tellNotice(ModalMaintenanceRef, 'hide'),
};
