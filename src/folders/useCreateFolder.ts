/*
 * Holds the state of the dialog that creates or edits a folder. Other code opens it through
 * `ModalCreateFolderRef`, either with a folder to edit or without options, in which case the owner
 * of the new folder is read from the store at that moment. Input changes a single form object, and
 * saving validates the name, dispatches the matching action and closes the dialog. The dialog
 * doesn't wait for the server; the sagas report the outcome.
 */
import { useImperativeHandle, useState } from 'react';
import { useStore } from 'react-redux';
import { notifyLabel } from '@/documents/menu/removalMessages';
import { validateName } from '@/documents/validateName';
import { type CreateFolderOptions, ModalCreateFolderRef } from '@/services/dialogs/createFolderService';
import { getOrgSelect, getTeamSelected } from '@/state/authentication/authenticationSelectors';
import { DocumentFilterTypes } from '@/state/document/documentEnums';
import { createFolder, editFolderInfo } from '@/state/folder/folderSlice';
import { getTab } from '@/state/home/homeSelectors';
import type { FolderData } from '@/state/records';
import type { RootState } from '@/state/rootReducer';
import { tapGuard } from '@/ui/dialogs/tapGuard';
import { Colors } from '@/ui/theme/colors';

interface FolderForm {
  isVisible: boolean;
  /** The folder to edit. If undefined, a new one is created. */
  folder?: FolderData;
  name: string;
  color: string;
  isNotify: boolean;
  /**
   * Result of the name check; undefined if there is nothing to object to.
   */
  fault?: string;
  /** Where the form was opened. The user may have switched to another workspace before saving. */
  owner: { orgId?: string; teamId?: string };
  /** Label of the checkbox that notifies the Zurava. Undefined for personal and team folders. */
  question?: string;
}

const emptyForm: FolderForm = { isVisible: false, name: '', color: Colors.PRIMARY, isNotify: false, owner: {} };

/**
 * An empty colour is replaced as well as a missing one, while an empty name is kept.
 */
const fill = ({ selectFolder: folder }: CreateFolderOptions): Partial<FolderForm> => ({
  folder,
  name: folder?.name ?? '',
  color: folder?.color || Colors.PRIMARY,
});

/** Returns what the user has changed since the form was opened. */
function changesOf({ folder, name, color }: FolderForm) {
  // Compares with the values the form was filled with and not with the raw folder. A folder
  // without a colour opens in the primary one, so renaming it yields `{ name }` and no colour.
  const before = fill({ selectFolder: folder });
  return { ...(name !== before.name && { name }), ...(color !== before.color && { color }) };
}

/** Derived from the selected workspace and tab. `owner` is empty in the personal workspace. */
function readOwner(state: RootState): Pick<FolderForm, 'owner' | 'question'> {
  const tab = getTab(state);
  const organization = getOrgSelect(state)?.organization;
  if (!organization) return { owner: {} };
  // No `orgId` is given here, because the saga would otherwise put the folder into an organization
  // list.
  if (tab === DocumentFilterTypes.Team) return { owner: { teamId: getTeamSelected(state)?._id } };
  const owner = { orgId: organization._id };
  if (tab === DocumentFilterTypes.MyDocument) return { owner };
  return { owner: tab === DocumentFilterTypes.Zurava ? owner : {}, question: notifyLabel(organization) };
}

export function useCreateFolder() {
  const { dispatch, getState } = useStore<RootState>();
  const [form, setForm] = useState(emptyForm);
  const { folder, name, color, fault, owner, question, isNotify } = form;

  // Builds on the latest form, so several changes before the next render don't overwrite each
  // other.
  const change = (changes: Partial<FolderForm>) => setForm((earlier) => ({ ...earlier, ...changes }));
  const close = () => {
    tapGuard.block();
    setForm(emptyForm);
  };

  useImperativeHandle(
    ModalCreateFolderRef,
    () => ({
      // Starting from `emptyForm` removes what an earlier opening left behind, such as a fault or
      // a ticked box.
      open: (options) =>
        setForm({ ...emptyForm, ...(options ? fill(options) : readOwner(getState())), isVisible: true }),
      close: () => setForm(emptyForm),
    }),
    [getState],
  );

  const save = () => {
    // Checked again because opening the form doesn't validate the name and `forgetFault` clears
    // the result.
    const found = validateName(name);
    change({ fault: found });
    if (found) return;
    // Editing sends just the differences. A new folder carries `isNotify` only if the checkbox was
    // offered, since the saga takes even false as a sign of an organization folder.
    if (folder) dispatch(editFolderInfo({ folderId: folder._id, updateProperties: changesOf(form) }));
    else dispatch(createFolder({ name, color, ...owner, ...(question && owner.orgId && { isNotify }) }));
    close();
  };

  return {
    ...form,
    isEditing: !!folder,
    canSave: !!name.trim() && !fault,
    changeName: (text: string) => change({ name: text, fault: validateName(text) }),
    forgetFault: () => change({ fault: undefined }),
    chooseColor: (chosen: string) => change({ color: chosen }),
    setIsNotify: (isTicked: boolean) => change({ isNotify: isTicked }),
    save,
    close,
  };
}
