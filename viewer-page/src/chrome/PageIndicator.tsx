/*
 * Shows the current page, counted from 1, and the page count, and renders nothing while the
 * document has no pages.
 */
import type { Viewport } from '../view/Viewport';
import { useSignal } from './useSignal';

export function PageIndicator({ viewport, pageCount }: { viewport: Viewport; pageCount: number }) {
  const current = useSignal(viewport.currentPage);
  if (pageCount === 0) return null;
  return (
    <div class="page-indicator" role="status" aria-label={`Page ${current + 1} of ${pageCount}`}>
      {current + 1} / {pageCount}
    </div>
  );
}
