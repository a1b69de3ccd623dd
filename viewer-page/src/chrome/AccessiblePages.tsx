import { render } from 'preact';
import type { OpenDocument } from '../document/OpenDocument';
import type { PageInfo } from '../engine/protocol';
import type { FormFields } from '../forms/FormFields';
import type { PageTexts } from '../text/PageTexts';
import { textBetween } from '../text/textRuns';
import type { PageLayers } from '../view/PageLayers';
import type { PageView } from '../view/PageView';
import { AccessiblePage } from './AccessiblePage';

/** Delay before a page's text is read, so that fast scrolling doesn't keep PDFium busy. */
const idleMilliseconds = 600;

/** Adds the invisible text and form fields to each page that stays in view. */
export class AccessiblePages {
  private readonly mounted = new Map<number, { holder: HTMLElement; page: PageInfo }>();

  constructor(
    private readonly texts: PageTexts,
    private readonly forms: FormFields,
    private readonly document: OpenDocument,
    layers: PageLayers,
  ) {
    layers.onMount((view) => this.add(view));
  }

  private add(view: PageView) {
    const { page } = view;
    const holder = document.createElement('div');
    const entry = { holder, page };
    view.element.append(holder);
    this.mounted.set(page.key, entry);
    const timer = setTimeout(() => this.fill(entry), idleMilliseconds);
    view.onUnmount(() => {
      clearTimeout(timer);
      render(null, holder);
      if (this.mounted.get(page.key) === entry) this.mounted.delete(page.key);
    });
  }

  /** Reloads the text after a change. Redacted text must not stay available here. */
  refresh() {
    for (const entry of this.mounted.values()) {
      render(null, entry.holder);
      this.fill(entry);
    }
  }

  private async fill({ holder, page }: { holder: HTMLElement; page: PageInfo }) {
    const index = this.document.indexOfPage(page.key);
    if (index < 0) return;
    this.forms.prepare(page.key);
    const text = await this.texts.read(page.key, index).catch(() => undefined);
    if (this.mounted.get(page.key)?.holder !== holder) return;
    const words = text ? textBetween(text, 0, text.characters.length - 1) : '';
    render(<AccessiblePage page={page} words={words} forms={this.forms} />, holder);
  }
}
