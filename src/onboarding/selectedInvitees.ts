import type { InvitablePerson } from '@/state/organization/organizationSlice';

/** `uncheckedIds` can include people who are no longer on the list. */
export const selectedInvitees = (people: InvitablePerson[], uncheckedIds: string[]) =>
  people.filter(({ _id }) => !uncheckedIds.includes(_id));
