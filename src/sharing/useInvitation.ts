import { useState } from 'react';
import { Keyboard } from 'react-native';
import { storeForSharing } from '@/cloud/storeCloudDocument';
import { ConfirmModalService } from '@/services/dialogs/confirmModalService';
import { getCurrentUserEmail, getOrgSelect, getTeamSelected } from '@/state/authentication/authenticationSelectors';
import { DocumentLinkPermission } from '@/state/document/documentEnums';
import { getShareesDocumentState } from '@/state/document/documentSelectors';
import type { DocumentDetail } from '@/state/document/documentState';
import { addUserToDocument } from '@/state/documentPermission/documentPermissionSlice';
import type { FoundUser } from '@/state/records';
import { useAppDispatch, useAppSelector } from '@/state/storeHooks';
import { ImageAssets } from '@/ui/images/imageAssets';
import { outsidersTitle } from './invitees';

export function useInvitation(documentId: string, document: DocumentDetail) {
  const dispatch = useAppDispatch();
  const { isPersonal } = document;
  const organization = useAppSelector(getOrgSelect)?.organization;
  const hasTeam = !!useAppSelector(getTeamSelected);
  const userEmail = useAppSelector(getCurrentUserEmail);
  const isMember = useAppSelector(getShareesDocumentState).some(({ email }) => email === userEmail);
  const [users, setUsers] = useState<FoundUser[]>([]);
  const [role, setRole] = useState<DocumentLinkPermission>(DocumentLinkPermission.Spectator);
  const [message, setMessage] = useState('');

  const send = async () => {
    // Other users can't open files in the user's cloud drive, so upload the file first.
    if (!(await storeForSharing(document))) return;
    dispatch(addUserToDocument({ documentId, emails: users.map(({ email }) => email), message, role, users }));
  };

  const save = () => {
    Keyboard.dismiss();
    if (isPersonal || hasTeam) {
      void send();
      return;
    }
    void ConfirmModalService.show({
      image: ImageAssets.TOAST_WARNING,
      title: outsidersTitle(users, isMember ? organization?.name : undefined),
      content: 'Be careful when sharing Zurava documents outside of your Zurava',
      labelButtonYes: 'Share',
      labelButtonNo: 'Cancel',
      onPressYes: send,
    });
  };

  return {
    users,
    add: (user: FoundUser) => setUsers((chosen) => [...chosen, user]),
    remove: (user: FoundUser) => setUsers((chosen) => chosen.filter((other) => other !== user)),
    role,
    setRole,
    message,
    setMessage,
    save,
  };
}
