import { fileStore } from '@/platform/files/fileStore';

interface PickedFile {
  name?: string;
  path: string;
  type: string;
}

/** Returns form data with one file, in the format of the account API. */
export async function createFileFormData({ name, path, type }: PickedFile) {
  const uri = path.includes('file://') ? path : `file://${path}`;
  const fileName = name || path.slice(path.lastIndexOf('/') + 1);
  const form = new FormData();
  form.append('files', await fileStore.toFormPart({ uri, name: fileName, type }), fileName);
  return form;
}
