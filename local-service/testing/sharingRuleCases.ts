import type { DocumentRuleCase } from '@/documents/testing/documentRuleCases';
import type { ShareOrgFilterTypes } from '@/sharing/sharingVocabulary';

interface Offered {
  tabs: ShareOrgFilterTypes[];
  canInvite: boolean;
  canUpdateAll: boolean;
  canChangeLink: boolean;
}

export interface SharingRuleCase extends Omit<DocumentRuleCase, 'may'> {
  /** Whether the service lets this person share. It doesn't care which workspace is selected. */
  mayShare: boolean;
  /** With the document's own Zurava and team selected. */
  offered: Offered;
  /** With another workspace selected, if that makes a difference. */
  elsewhere?: Offered;
}

const offer = (tabs: string, what: string): Offered => ({
  tabs: tabs.split(' ').filter(Boolean) as ShareOrgFilterTypes[],
  canInvite: what.includes('invite'),
  canUpdateAll: what.includes('bulk'),
  canChangeLink: what.includes('link'),
});

const everything = offer('member invited request', 'invite bulk link');
const asOutsider = offer('invited request', 'invite');
const nothing = offer('', '');

/** What the share screens offer, by who opens them. The service must do whatever is offered. */
export const sharingRuleCases: SharingRuleCase[] = [
  { ownerType: 'PERSONAL', role: 'OWNER', mayShare: true, offered: offer('invited request', 'invite bulk link') },
  { ownerType: 'PERSONAL', isShared: true, role: 'SHARER', mayShare: true, offered: asOutsider },
  { ownerType: 'PERSONAL', isShared: true, role: 'EDITOR', mayShare: false, offered: nothing },

  {
    ownerType: 'ORGANIZATION',
    zuravaRole: 'organization_admin',
    mayShare: true,
    offered: everything,
    elsewhere: asOutsider,
  },
  {
    ownerType: 'ORGANIZATION',
    zuravaRole: 'billing_moderator',
    mayShare: true,
    offered: everything,
    elsewhere: asOutsider,
  },
  { ownerType: 'ORGANIZATION', zuravaRole: 'team_admin', mayShare: true, offered: everything, elsewhere: asOutsider },
  {
    ownerType: 'ORGANIZATION',
    zuravaRole: 'member',
    mayShare: false,
    offered: offer('member invited', ''),
    elsewhere: nothing,
  },
  {
    ownerType: 'ORGANIZATION',
    zuravaRole: 'member',
    role: 'OWNER',
    mayShare: true,
    offered: offer('member invited', 'bulk'),
    elsewhere: offer('', 'bulk'),
  },
  { ownerType: 'ORGANIZATION', isShared: true, role: 'SHARER', mayShare: true, offered: asOutsider },

  {
    ownerType: 'ORGANIZATION_TEAM',
    zuravaRole: 'member',
    teamRole: 'admin',
    mayShare: true,
    offered: everything,
    elsewhere: asOutsider,
  },
  {
    ownerType: 'ORGANIZATION_TEAM',
    zuravaRole: 'organization_admin',
    teamRole: 'member',
    mayShare: false,
    offered: offer('member invited', ''),
    elsewhere: nothing,
  },
];
