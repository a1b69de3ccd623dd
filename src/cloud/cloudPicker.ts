/*
 * Keeps the picker's state in one observable view and changes it by replacing objects, never by
 * editing them. Opening a drive picks its listing and enters the first tab; each folder then adds
 * a level, which fill() completes when the response arrives. A level's object identity links a
 * request to its place in the view, so later steps must use the object that change() returned
 * last.
 */
import { ObservableValue } from '@/platform/basics/observableValue';
import { type CloudListing, dropboxListing, googleListing, type PickerEntry, type PickerPage } from './cloudListing';
import { ModalMode, type ModalPickerLocation, type ModalPickerOption, TabModalPickerType } from './modalPickerService';

/** An open folder, or the top level of a tab. */
export interface PickerLevel {
  title: string;
  folderId?: string;
  state: 'loading' | 'ready' | 'failed';
  entries: PickerEntry[];
  /**
   * Missing at the end of the list, and also while the next page is loading.
   */
  more?: PickerPage['more'];
  /** Repeats a failed request. */
  retry?: () => void;
}

interface PickerView {
  mode: ModalMode;
  tab: TabModalPickerType;
  levels: PickerLevel[];
  chosen: PickerEntry[];
  option: ModalPickerOption;
}

/**
 * Has one untitled loading level, so the sheet can draw its header and spinner before a drive is
 * opened.
 */
const closed: PickerView = {
  mode: ModalMode.Google,
  tab: TabModalPickerType.MY_DRIVE,
  levels: [{ title: '', state: 'loading', entries: [] }],
  chosen: [],
  option: {},
};

export const firstTab = (mode: ModalMode) =>
  mode === ModalMode.Dropbox ? TabModalPickerType.MY_DROPBOX : TabModalPickerType.MY_DRIVE;

function titleOf(mode: ModalMode, tab: TabModalPickerType) {
  if (tab === TabModalPickerType.SHARED_TAB) return 'Shared';
  return mode === ModalMode.Dropbox ? 'From Dropbox' : 'From Drive';
}

/**
 * State of the picker: the open folders and the chosen files. A response for a folder that the user has already left is
 * discarded.
 */
export class CloudPicker {
  readonly view = new ObservableValue(closed);
  private listing: CloudListing = googleListing(false);

  open(mode: ModalMode, option: ModalPickerOption = {}) {
    this.listing = mode === ModalMode.Dropbox ? dropboxListing() : googleListing(Boolean(option.onlyFolder));
    // The mode must be in the view before chooseTab, which reads it there for the title.
    this.show({ mode, option });
    this.chooseTab(firstTab(mode));
  }

  readonly close = () => this.show(closed);

  readonly chooseTab = (tab: TabModalPickerType) => {
    this.show({ tab, levels: [], chosen: [] });
    // Both are called later without their object, so the methods of a listing must not use "this".
    const { own, shared } = this.listing;
    this.enter({ title: titleOf(this.view.get().mode, tab) }, tab === TabModalPickerType.SHARED_TAB ? shared : own);
  };

  readonly press = (entry: PickerEntry) => {
    const { chosen } = this.view.get();
    if (entry.isFolder) {
      return this.enter({ title: entry.name, folderId: entry.idItem }, () => this.listing.folder(entry));
    }
    // Filtering does both jobs: if the list got shorter, the file was chosen and is now removed,
    // otherwise it is added. With a and b chosen, pressing a leaves b, and pressing c gives a, b,
    // c.
    const others = chosen.filter(({ idItem }) => idItem !== entry.idItem);
    this.show({ chosen: others.length < chosen.length ? others : [...chosen, entry] });
  };

  /**
   * The choice is cleared here and on entering, so it holds files of the open folder only.
   */
  readonly back = () => this.show({ levels: this.view.get().levels.slice(0, -1), chosen: [] });

  readonly loadMore = async () => {
    const level = this.view.get().levels.at(-1);
    const more = level?.more;
    if (!more) return;
    // Removed while the page is loading, because a list may report its end twice.
    const asked = this.change(level, { more: undefined });
    try {
      const page = await more();
      this.change(asked, { entries: [...asked.entries, ...page.entries], more: page.more });
    } catch {
      // Puts the function back, so that reaching the end of the list again repeats the request.
      this.change(asked, { more });
    }
  };

  /** The open folder, as the destination of a copy. */
  get location(): ModalPickerLocation {
    // At the top level of a tab, parentId is undefined and only the name and the shared flag
    // describe the place.
    const { levels, tab } = this.view.get();
    const { folderId, title = '' } = levels.at(-1) ?? {};
    return { parentId: folderId, name: title, shared: tab === TabModalPickerType.SHARED_TAB };
  }

  private async enter(folder: Pick<PickerLevel, 'title' | 'folderId'>, ask: () => Promise<PickerPage>) {
    const level: PickerLevel = { ...folder, state: 'loading', entries: [] };
    // Runs before the first await, so the new level is visible at once, even though callers don't
    // wait for enter().
    this.show({ levels: [...this.view.get().levels, level], chosen: [] });
    await this.fill(level, ask);
  }

  private async fill(level: PickerLevel, ask: () => Promise<PickerPage>) {
    try {
      this.change(level, { ...(await ask()), state: 'ready' });
    } catch {
      const failed = this.change(level, {
        state: 'failed',
        // Runs after failed has been assigned, so it can refer to it. The loading level that
        // change() returns is the one the new request must fill, because failed is no longer in
        // the view.
        retry: () => this.fill(this.change(failed, { state: 'loading', retry: undefined }), ask),
      });
    }
  }

  /** Updates a level. Does nothing if the user has left it. */
  private change(level: PickerLevel, news: Partial<PickerLevel>) {
    const changed = { ...level, ...news };
    // Compares by identity, not by folder id. If a folder is left and opened again, it has a new
    // object, so the answer to the first request matches nothing.
    this.show({ levels: this.view.get().levels.map((each) => (each === level ? changed : each)) });
    return changed;
  }

  private show(news: Partial<PickerView>) {
    this.view.set({ ...this.view.get(), ...news });
  }
}
