import type { InvitablePerson } from '@/state/organization/organizationSlice';

/** Whom the new Zurava invites. Somebody who was unticked may have left the list since. */
export const selectedInvitees = (people: InvitablePerson[], uncheckedIds: string[]) =>
  people.filter(({ _id }) => !uncheckedIds.includes(_id));
