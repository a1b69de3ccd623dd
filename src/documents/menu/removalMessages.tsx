/*
 * Supplies the wording around a removal: the checkbox label in the confirmation and the toast that
 * reports success.
 */
import { ToastService } from '@/services/dialogs/toastService';
import { DeleteDocsType } from '@/state/document/documentEnums';
import type { OrganizationData } from '@/state/records';
import { Text } from '@/ui/components/Text';

/**
 * The limit is inclusive: 20 members give the first label, 21 the second. A missing organization
 * or member count is taken as 0.
 */
const MAX_NOTIFIED_MEMBERS = 20;

/** Small Zuravas notify all members, large ones only their administrators. */
export const notifyLabel = (organization: OrganizationData | undefined) =>
  (organization?.totalMember ?? 0) <= MAX_NOTIFIED_MEMBERS
    ? 'Notify Zurava members about this action'
    : 'Notify administrators about this action';

/**
 * Organization documents need renderContent because the name is set in bold. Other kinds get a
 * plain message and ignore organizationName.
 */
export function showRemoved(kind: DeleteDocsType, organizationName: string, areSeveral: boolean) {
  const subject = areSeveral ? 'Documents have' : 'Document has';
  if (kind !== DeleteDocsType.OrgDoc) {
    ToastService.success({ msg: `${subject} been removed` });
    return;
  }
  ToastService.success({
    renderContent: () => (
      <Text>
        {`${subject} been removed from `}
        <Text bold>{`${organizationName} `}</Text>
        zurava
      </Text>
    ),
  });
}
