/*
 * Keeps the draft of an invitation, meaning the chosen people, their role and a message, and sends
 * it. Saving either sends at once or first asks for confirmation, and sending stores the file
 * where others can open it before the people are added. The outcome is left as a promise in
 * `isSent`, which a caller can await after `save`.
 */
import { useRef, useState } from 'react';
import { Keyboard } from 'react-native';
import { storeForSharing } from '@/cloud/storeCloudDocument';
import { getOrgOfDoc } from '@/documents/documentRoles';
import { ConfirmModalService } from '@/services/dialogs/confirmModalService';
import { dispatchAndWait } from '@/services/storeAccess';
import { DocumentLinkPermission, DocumentTypes } from '@/state/document/documentEnums';
import type { DocumentDetail } from '@/state/document/documentState';
import { addUserToDocument } from '@/state/documentPermission/documentPermissionSlice';
import { getOrganizations } from '@/state/organization/organizationSelectors';
import type { FoundUser } from '@/state/records';
import { useAppSelector } from '@/state/storeHooks';
import { ImageAssets } from '@/ui/images/imageAssets';
import { outsidersTitle } from './invitees';

export function useInvitation(documentId: string, document: DocumentDetail) {
  const organizations = useAppSelector(getOrganizations);
  const [users, setUsers] = useState<FoundUser[]>([]);
  const [role, setRole] = useState<DocumentLinkPermission>(DocumentLinkPermission.Spectator);
  const [message, setMessage] = useState('');

  /** Resolves to true if the last attempt to send the invitation succeeds. */
  const isSent = useRef(Promise.resolve(false));

  const invite = async () => {
    // Other users can't open files in the user's cloud drive, so upload the file first.
    if (!(await storeForSharing(document))) return false;
    // These are the people of the render in which `save` was called, so choices made during the
    // upload aren't included.
    const emails = users.map(({ email }) => email);
    return dispatchAndWait<boolean>((onFinished) =>
      addUserToDocument({ documentId, emails, message, role, users, onFinished }),
    );
  };
  const send = () => {
    // Set without waiting, so the promise is in place before the upload ends. If the user cancels
    // the confirmation, the previous promise stays.
    isSent.current = invite();
  };

  const save = () => {
    Keyboard.dismiss();
    // Documents of any other type need a confirmation first.
    if (document.isPersonal || document.belongsTo?.type === DocumentTypes.OrganizationTeam) {
      send();
      return;
    }
    void ConfirmModalService.show({
      image: ImageAssets.TOAST_WARNING,
      title: outsidersTitle(users, getOrgOfDoc({ organizations, currentDocument: document })?.name),
      content: 'Be careful when sharing Zurava documents outside of your Zurava',
      labelButtonYes: 'Share',
      labelButtonNo: 'Cancel',
      onPressYes: send,
    });
  };

  return {
    users,
    // Builds on the latest list, so two additions before the next render are both kept.
    add: (user: FoundUser) => setUsers((chosen) => [...chosen, user]),
    // Compares objects, not ids: pass the very object from `users`, as a copy removes nobody.
    remove: (user: FoundUser) => setUsers((chosen) => chosen.filter((other) => other !== user)),
    role,
    setRole,
    message,
    setMessage,
    save,
    isSent,
  };
}
