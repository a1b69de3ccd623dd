import { useImperativeHandle, useState } from 'react';
import { notifyLabel } from '@/documents/menu/removalWords';
import { findNameFault } from '@/documents/nameFault';
import { type CreateFolderOptions, ModalCreateFolderRef } from '@/services/dialogs/createFolderService';
import { getOrgSelect, getTeamSelected } from '@/state/authentication/authenticationSelectors';
import { DocumentFilterTypes } from '@/state/document/documentEnums';
import { createFolder, editFolderInfo } from '@/state/folder/folderSlice';
import { getTab } from '@/state/home/homeSelectors';
import type { FolderData } from '@/state/records';
import { useAppDispatch, useAppSelector } from '@/state/storeHooks';
import { heldTaps } from '@/ui/dialogs/heldTaps';
import { Colors } from '@/ui/theme/colors';

interface FolderForm {
  isVisible: boolean;
  /** The folder that is being changed; without one a new folder is made. */
  folder?: FolderData;
  name: string;
  color: string;
  isNotify: boolean;
  fault?: string;
}

const emptyForm: FolderForm = { isVisible: false, name: '', color: Colors.PRIMARY, isNotify: false };

const fill = ({ selectFolder: folder }: CreateFolderOptions): Partial<FolderForm> => ({
  folder,
  name: folder?.name ?? '',
  color: folder?.color || Colors.PRIMARY,
});

/** Where a new folder goes, by the workspace and its tab; without anything it is the user's own. */
function usePlace(isNotify: boolean) {
  const tab = useAppSelector(getTab);
  const organization = useAppSelector(getOrgSelect)?.organization;
  const teamId = useAppSelector(getTeamSelected)?._id;
  if (!organization) return { place: {} };
  const orgId = organization._id;
  if (tab === DocumentFilterTypes.Team) return { place: { teamId } };
  if (tab === DocumentFilterTypes.MyDocument) return { place: { orgId } };
  const place = tab === DocumentFilterTypes.Zurava ? { orgId, isNotify } : {};
  return { place, question: notifyLabel(organization) };
}

export function useCreateFolder() {
  const dispatch = useAppDispatch();
  const [form, setForm] = useState(emptyForm);
  const { place, question } = usePlace(form.isNotify);
  const { folder, name, color, fault } = form;

  const change = (changes: Partial<FolderForm>) => setForm((earlier) => ({ ...earlier, ...changes }));
  const close = () => {
    heldTaps.hold();
    setForm(emptyForm);
  };

  useImperativeHandle(
    ModalCreateFolderRef,
    () => ({
      open: (options) => setForm({ ...emptyForm, ...(options && fill(options)), isVisible: true }),
      close: () => setForm(emptyForm),
    }),
    [],
  );

  const save = () => {
    const found = findNameFault(name);
    change({ fault: found });
    if (found) return;
    if (folder) dispatch(editFolderInfo({ folderId: folder._id, updateProperties: { name, color } }));
    else dispatch(createFolder({ name, color, ...place }));
    close();
  };

  return {
    ...form,
    isEditing: !!folder,
    /** Asked only where others see the folder appear. */
    question: folder ? undefined : question,
    canSave: !!name.trim() && !fault,
    changeName: (text: string) => change({ name: text, fault: findNameFault(text) }),
    forgetFault: () => change({ fault: undefined }),
    chooseColor: (chosen: string) => change({ color: chosen }),
    setIsNotify: (isNotify: boolean) => change({ isNotify }),
    save,
    close,
  };
}
