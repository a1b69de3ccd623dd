import type { DocumentRuleCase } from '@/documents/testing/documentRuleCases';
import type { ShareOrgFilterTypes } from '@/sharing/sharingVocabulary';

interface SharingOptions {
  tabs: ShareOrgFilterTypes[];
  canInvite: boolean;
  canUpdateAll: boolean;
  canChangeLink: boolean;
}

export interface SharingRuleCase extends Omit<DocumentRuleCase, 'may'> {
  /** Whether the service lets the user share the document. Doesn't depend on the selected workspace. */
  canShare: boolean;
  /** What the app offers while the document's Zurava and team are selected. */
  offered: SharingOptions;
  /** What the app offers in other workspaces, if different. */
  elsewhere?: SharingOptions;
}

const offer = (tabs: string, what: string): SharingOptions => ({
  tabs: tabs.split(' ').filter(Boolean) as ShareOrgFilterTypes[],
  canInvite: what.includes('invite'),
  canUpdateAll: what.includes('bulk'),
  canChangeLink: what.includes('link'),
});

const everything = offer('member invited request', 'invite bulk link');
const asOutsider = offer('invited request', 'invite');
const nothing = offer('', '');

/** What the share screens offer to each role. The service must allow all of it. */
export const sharingRuleCases: SharingRuleCase[] = [
  { ownerType: 'PERSONAL', role: 'OWNER', canShare: true, offered: offer('invited request', 'invite bulk link') },
  { ownerType: 'PERSONAL', isShared: true, role: 'SHARER', canShare: true, offered: asOutsider },
  { ownerType: 'PERSONAL', isShared: true, role: 'EDITOR', canShare: false, offered: nothing },

  {
    ownerType: 'ORGANIZATION',
    zuravaRole: 'organization_admin',
    canShare: true,
    offered: everything,
    elsewhere: asOutsider,
  },
  {
    ownerType: 'ORGANIZATION',
    zuravaRole: 'billing_moderator',
    canShare: true,
    offered: everything,
    elsewhere: asOutsider,
  },
  { ownerType: 'ORGANIZATION', zuravaRole: 'team_admin', canShare: true, offered: everything, elsewhere: asOutsider },
  {
    ownerType: 'ORGANIZATION',
    zuravaRole: 'member',
    canShare: false,
    offered: offer('member invited', ''),
    elsewhere: nothing,
  },
  {
    ownerType: 'ORGANIZATION',
    zuravaRole: 'member',
    role: 'OWNER',
    canShare: true,
    offered: offer('member invited', 'bulk'),
    elsewhere: offer('', 'bulk'),
  },
  { ownerType: 'ORGANIZATION', isShared: true, role: 'SHARER', canShare: true, offered: asOutsider },

  {
    ownerType: 'ORGANIZATION_TEAM',
    zuravaRole: 'member',
    teamRole: 'admin',
    canShare: true,
    offered: everything,
    elsewhere: asOutsider,
  },
  {
    ownerType: 'ORGANIZATION_TEAM',
    zuravaRole: 'organization_admin',
    teamRole: 'member',
    canShare: false,
    offered: offer('member invited', ''),
    elsewhere: nothing,
  },
];
