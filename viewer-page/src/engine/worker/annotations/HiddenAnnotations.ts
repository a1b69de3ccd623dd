/*
 * Swaps the flags of chosen annotations in the open document for the hidden flag and keeps the
 * previous ones in `flags`. `hide` adds entries and `show` takes them out again, while
 * `whileSaving` goes through whatever is recorded at that moment. Annotations are found by name,
 * so a name has to stay the same for as long as it is recorded.
 */
import type { Pdfium } from '../pdfium';
import type { AnnotationNames } from './AnnotationNames';
import type { ReversibleStep } from './withSteps';

const hiddenFlag = 2;

/** Annotations that PDFium doesn't render because the viewer draws them. */
export class HiddenAnnotations {
  constructor(
    private readonly pdfium: Pdfium,
    private readonly names: AnnotationNames,
    /** The flags that they have in the file, by page key and name. */
    readonly flags = new Map<number, Map<string, number>>(),
  ) {}

  hide(pageKey: number, names: string[]) {
    const { raw } = this.pdfium;
    const flagsOfPage = this.flags.get(pageKey) ?? new Map<string, number>();
    this.flags.set(pageKey, flagsOfPage);
    // Skips names that are already recorded. Reading their flags again would store 2 as the
    // original value.
    const shown = new Set(names.filter((name) => !flagsOfPage.has(name)));
    this.names.forEachNamed(pageKey, shown, (annotation, name) => {
      flagsOfPage.set(name, raw.FPDFAnnot_GetFlags(annotation));
      // Replaces the whole value instead of adding a bit: flags of 4 are recorded as 4, and the
      // annotation gets 2, not 6.
      raw.FPDFAnnot_SetFlags(annotation, hiddenFlag);
    });
  }

  show(pageKey: number, names: string[]) {
    const flagsOfPage = this.flags.get(pageKey);
    if (!flagsOfPage) return;
    const hidden = new Set(names.filter((name) => flagsOfPage.has(name)));
    this.names.forEachNamed(pageKey, hidden, (annotation, name) => {
      this.pdfium.raw.FPDFAnnot_SetFlags(annotation, flagsOfPage.get(name) ?? 0);
      // Without an entry, saving leaves the annotation alone and a later `hide` reads its flags
      // afresh.
      flagsOfPage.delete(name);
    });
  }

  /** The saved file gets the flags that the annotations really have. */
  whileSaving(): ReversibleStep {
    return {
      apply: () => this.setFlags((flags) => flags),
      undo: () => this.setFlags(() => hiddenFlag),
    };
  }

  /**
   * Leaves the recorded flags untouched, so `undo` finds the same annotations as `apply`.
   */
  private setFlags(choose: (flags: number) => number) {
    for (const [pageKey, flagsOfPage] of this.flags) {
      this.names.forEachNamed(pageKey, new Set(flagsOfPage.keys()), (annotation, name) => {
        this.pdfium.raw.FPDFAnnot_SetFlags(annotation, choose(flagsOfPage.get(name) ?? 0));
      });
    }
  }
}
