import { randomId } from '../basics/randomId';
import type { PickFiles } from './documentPicker.types';
import { fileStore } from './fileStore';
import { temporaryFolder } from './temporaryFolder';

function chooseFiles(accept: string, isMultiple: boolean): Promise<File[]> {
  return new Promise((resolve) => {
    const input = document.createElement('input');
    input.type = 'file';
    input.multiple = isMultiple;
    input.accept = accept;
    input.style.display = 'none';
    const finish = (files: File[]) => {
      input.remove();
      resolve(files);
    };
    input.addEventListener('change', () => finish([...(input.files ?? [])]));
    input.addEventListener('cancel', () => finish([]));
    // Some browsers only open the picker for an input that is in the document.
    document.body.append(input);
    input.click();
  });
}

/** Copies the chosen files at once, because they can't be read any more after a page reload. */
export const pickFiles: PickFiles = async (mimeTypes, { isMultiple } = { isMultiple: true }) => {
  const files = await chooseFiles(mimeTypes.join(','), isMultiple);
  return Promise.all(
    files.map(async (file) => {
      const uri = `${temporaryFolder}${randomId()}`;
      await fileStore.write(uri, file);
      return { uri, fileCopyUri: uri, name: file.name, type: file.type, size: file.size };
    }),
  );
};
