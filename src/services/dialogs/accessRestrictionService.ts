import { createRef } from 'react';
import type { Notice } from './notice';

export const AccessRestrictionServiceRef = createRef<Notice>();

export const AccessRestrictionService = {
  show: () => AccessRestrictionServiceRef.current?.show(),
  hide: () => AccessRestrictionServiceRef.current?.hide(),
};
