/*
 * Tests CloudPicker together with the real listings, replacing only the calls to the drive
 * services. The first test holds back Google's responses to control their order, and covers late
 * answers, paging and retries. The second gives Dropbox fixed answers and checks how entries are
 * divided between the tabs. Both read the result from the picker's view, as the sheet does.
 */
import type { AxiosResponse } from 'axios';
import { flushPromises } from '../../jest/waiting';
import { CloudPicker } from './cloudPicker';
import { DropboxService } from './dropboxService';
import { type GooglePage, GoogleService } from './googleService';
import { ModalMode, TabModalPickerType } from './modalPickerService';

const folderType = 'application/vnd.google-apps.folder';
const file = (name: string, mimeType = 'application/pdf') => ({ id: name, name, mimeType });

/** Delays each response until the test sends it. */
function controlledDrive() {
  const answers = new Map<string, (page?: GooglePage) => void>();
  jest.spyOn(GoogleService, 'listDrive').mockImplementation(
    ((question: string, _onlyFolder: boolean, token?: string) =>
      new Promise((resolve, reject) => {
        // The first page is stored under its question and later pages under their token, so each
        // can be answered separately. An answer without a page rejects the request.
        answers.set(token ?? question, (data) =>
          data ? resolve({ data } as AxiosResponse<GooglePage>) : reject(new Error('refused')),
        );
      })) as typeof GoogleService.listDrive,
  );
  return async (question: string, page?: GooglePage) => {
    // A part of the question is enough: 'root' finds the query for the user's own files.
    const key = [...answers.keys()].find((each) => each.includes(question)) ?? '';
    answers.get(key)?.(page);
    answers.delete(key);
    // Lets the picker's promise chain run to its end before the test looks at the view.
    await flushPromises();
  };
}

const shown = ({ levels, chosen }: ReturnType<CloudPicker['view']['get']>) => ({
  title: levels.at(-1)?.title,
  entries: levels.at(-1)?.entries.map(({ name }) => name),
  chosen: chosen.map(({ name }) => name),
});

it('shows the title, files and selection of the open folder if responses arrive late', async () => {
  const answer = controlledDrive();
  const picker = new CloudPicker();
  picker.open(ModalMode.Google);
  await answer('root', { files: [file('Slow', folderType), file('a.pdf')], nextPageToken: '20' });
  const [slow, a] = picker.view.get().levels[0].entries;

  // Opening the folder must clear this choice, so the next check expects nothing chosen.
  picker.press(a);
  picker.press(slow);
  expect(shown(picker.view.get())).toEqual({ title: 'Slow', entries: [], chosen: [] });
  // Leaves the folder while its request is still open. The late answer must then change neither
  // the title nor the entries.
  picker.back();
  await answer('Slow', { files: [file('late.pdf')] });
  expect(shown(picker.view.get())).toEqual({ title: 'From Drive', entries: ['Slow', 'a.pdf'], chosen: [] });

  picker.loadMore();
  // The second call finds no more, because the first one removed it, so token 20 is requested once
  // and b.pdf is added once.
  picker.loadMore();
  await answer('20', { files: [file('b.pdf')] });
  expect(shown(picker.view.get()).entries).toEqual(['Slow', 'a.pdf', 'b.pdf']);

  picker.chooseTab(TabModalPickerType.SHARED_TAB);
  // Sent without a page, so the request fails and the level offers a retry.
  await answer('sharedWithMe');
  expect(picker.view.get().levels).toMatchObject([{ title: 'Shared', state: 'failed' }]);
  // Asks the same question again, so the next answer goes to this second request.
  picker.view.get().levels[0].retry?.();
  await answer('sharedWithMe', { files: [file('c.pdf')] });
  expect(shown(picker.view.get()).entries).toEqual(['c.pdf']);
});

it('lists shared Dropbox folders only in the Shared tab, and fades unsupported files', async () => {
  // Only Team has a shared_folder_id, so it alone moves to the Shared tab. The text file is tagged
  // as a file of an unsupported type and must be faded.
  const entries = [
    { '.tag': 'folder' as const, id: '1', name: 'Team', shared_folder_id: '1' },
    { '.tag': 'folder' as const, id: '2', name: 'Notes' },
    { '.tag': 'file' as const, id: '3', name: 'notes.txt' },
  ];
  const page = (data: object) => ({ data }) as never;
  jest.spyOn(DropboxService, 'getListData').mockResolvedValue(page({ entries }));
  // This received file has no '.tag', so it isn't marked as unavailable, although it is a text
  // file too.
  jest.spyOn(DropboxService, 'getListDataShared').mockResolvedValue(page({ entries: [{ id: '4', name: 'got.txt' }] }));
  const picker = new CloudPicker();
  picker.open(ModalMode.Dropbox);
  await flushPromises();
  expect(shown(picker.view.get()).entries).toEqual(['Notes', 'notes.txt']);
  expect(picker.view.get().levels[0].entries[1].isUnavailable).toBe(true);
  picker.chooseTab(TabModalPickerType.SHARED_TAB);
  await flushPromises();
  expect(shown(picker.view.get()).entries).toEqual(['Team', 'got.txt']);
  expect(picker.view.get().levels[0].entries[1].isUnavailable).toBe(false);
});
