import { AccessRestrictionService } from '@/services/dialogs/accessRestrictionService';
import { DOMAIN_BLOCKED } from './signInConstants';

/** Shows the access-restriction notice if the email domain is blocked. */
export const checkDomainBlocked = (email = '') => {
  const domain = email.split('@')[1]?.toLowerCase() ?? '';
  const isBlocked = DOMAIN_BLOCKED.includes(domain);
  if (isBlocked) AccessRestrictionService.show();
  return isBlocked;
};
