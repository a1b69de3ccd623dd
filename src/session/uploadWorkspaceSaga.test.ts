import type { OrganizationData, UserData } from '@/state/records';
import { chooseUploadWorkspace } from './uploadWorkspaceSaga';

const organizations: OrganizationData[] = [
  { _id: '1', name: 'First', url: 'first', domain: '' },
  { _id: '2', name: 'Domain', url: 'domain', domain: 'mail.fernhill.example' },
  { _id: '3', name: 'Premium', url: 'premium' },
];
const popular: Partial<UserData> = { email: 'maya@mailbox.example', isPopularDomain: true };

it.each<[string, Partial<UserData>, string, boolean?]>([
  [
    'the default before everything else',
    { setting: { defaultWorkspace: '3' }, payment: { type: 'PROFESSIONAL' } },
    '3',
  ],
  ['where the person is, when the default is gone', { setting: { defaultWorkspace: '9' } }, 'current'],
  ['personal on the professional plan', { payment: { type: 'PROFESSIONAL' } }, 'personal'],
  ["the Zurava of the person's mail domain", { email: 'maya@fernhill.example', lastAccessedOrgUrl: 'first' }, '2'],
  ['the one used last', { ...popular, lastAccessedOrgUrl: 'first' }, '1', true],
  ['the premium one', popular, '3', true],
])('sends a file from outside to %s', (_name, user, expected, becomesDefault = false) => {
  const choice = chooseUploadWorkspace(organizations, ['3'], user);
  expect(choice.kind === 'zurava' ? choice.organization._id : choice.kind).toBe(expected);
  expect(choice.kind === 'zurava' && choice.becomesDefault).toBe(becomesDefault);
});

it('keeps a person without a Zurava where they are', () => {
  expect(chooseUploadWorkspace([], [], popular).kind).toBe('current');
});
