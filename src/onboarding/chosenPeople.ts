import type { InvitablePerson } from '@/state/organization/organizationSlice';

/** Whom the new Zurava invites. Somebody who was unticked may have left the list since. */
export const chosenPeople = (people: InvitablePerson[], unticked: string[]) =>
  people.filter(({ _id }) => !unticked.includes(_id));
