import { fittingStep, type PageStep, pagePlacesAfter, readPageSteps } from '@/xfdf/pageSteps';
import { PDFCore } from '@/xfdf/pdfCore';
import type { Parts } from '../server/parts';
import { countPages } from '../storage/samples';
import type { ManipulationStep, StoredDocument } from '../world/records';
import { refuse } from '../world/refusal';

function countAfter(count: number, step: PageStep | undefined): number {
  const fitting = step && fittingStep(step, count);
  if (fitting?.kind === 'insertBlank') return count + fitting.indexes.length;
  return fitting?.kind === 'delete' ? count - fitting.indexes.length : count;
}

/** As everybody sees the document: the stored file's pages, changed by the steps that it lacks. */
async function pageCountOf({ storage }: Parts<'storage'>, document: StoredDocument): Promise<number> {
  const file = await storage.get(document.remoteId);
  // Where the pages can't be counted, any may exist.
  document.filePageCount ??= file ? await countPages(file).catch(() => Number.POSITIVE_INFINITY) : 1;
  return document.steps.reduce(
    (count, step) => countAfter(count, readPageSteps(JSON.stringify(step))[0]),
    document.filePageCount,
  );
}

/** Of several pages those that are missing are passed over, as the viewers do it. */
async function checkStep(service: Parts<'storage'>, document: StoredDocument, step: ManipulationStep) {
  if (step.type === 'MERGE_PAGE') return;
  const [read] = readPageSteps(JSON.stringify(step));
  if (!read || !fittingStep(read, await pageCountOf(service, document))) {
    refuse('invalid_input', 'There are no such pages.');
  }
}

/** Marks and bookmarks follow their pages, as in the open viewers; those on removed pages go with them. */
export async function applyPageStep(service: Parts<'storage'>, document: StoredDocument, step: ManipulationStep) {
  await checkStep(service, document, step);
  const placeOf = pagePlacesAfter(step);
  for (const [id, mark] of [...document.annotations]) {
    const page = Number.parseInt(PDFCore.getAttributeFromXfdf(mark.xfdf, 'page'), 10);
    if (Number.isNaN(page) || PDFCore.isDeleteXfdfCommand(mark.xfdf)) continue;
    const place = placeOf(page);
    if (place === undefined) document.annotations.delete(id);
    else if (place !== page) {
      const xfdf = PDFCore.setAttributeForCommentNode(mark.xfdf, 'page', String(place));
      document.annotations.set(id, { ...mark, xfdf });
    }
  }
  document.bookmarks = new Map(
    [...document.bookmarks].flatMap(([page, items]) => {
      const place = placeOf(page - 1);
      return place === undefined ? [] : [[place + 1, items] as const];
    }),
  );
  // A merge is announced after its file was stored, so the file has those pages already.
  if (step.type !== 'MERGE_PAGE') document.steps.push(step);
}
