/*
 * Shows thumbnails of the pages, for jumping to a page, dragging it elsewhere or selecting several
 * for an action. PagesPanel holds the selection as page keys and passes it to PageActions, which
 * hands the work to pageTools and bookmarks. The grid follows the document's pages signal, so
 * results appear through that signal and not through return values. Each Thumbnail asks the engine
 * for a picture only while it is in view and gives it up when it leaves.
 */
import { useEffect, useRef, useState } from 'preact/hooks';
import type { AnnotationStore } from '../annotations/AnnotationStore';
import type { Bookmarks } from '../bookmarks/Bookmarks';
import type { OpenDocument } from '../document/OpenDocument';
import type { EngineClient } from '../engine/EngineClient';
import type { PageInfo } from '../engine/protocol';
import { canvasOf } from '../images';
import type { PageTools } from '../pages/PageTools';
import { AnnotationLayer, type StampSource } from '../view/AnnotationLayer';
import { rotatedSize } from '../view/layout';
import { screenDensity } from '../view/PageView';
import type { Viewport } from '../view/Viewport';
import { Icon } from './Icon';
import { IconButton } from './IconButton';
import { imageSources } from './ImageSourceChooser';
import { Panel } from './Panel';
import { usePageDragging } from './usePageDragging';
import { useSignal } from './useSignal';

export interface PagesPanelProps {
  engine: EngineClient;
  document: OpenDocument;
  store: AnnotationStore;
  stampImages: StampSource;
  viewport: Viewport;
  bookmarks: Bookmarks;
  pageTools: PageTools;
  onClose(): void;
}

export function PagesPanel(props: PagesPanelProps) {
  const { document, viewport, bookmarks, pageTools, onClose } = props;
  const pages = useSignal(document.pages);
  const current = useSignal(viewport.currentPage);
  const bookmarked = useSignal(bookmarks.pages);
  const isBusy = useSignal(pageTools.isBusy);
  // Holds page keys and not indexes, so the selection stays with its pages when their order
  // changes.
  const [selected, setSelected] = useState<ReadonlySet<number>>(new Set());
  const grid = useRef<HTMLDivElement>(null);
  const { dragged, target, dragHandlers } = usePageDragging(grid, (page, to) => pageTools.move(page, to));
  // This is -1 while nothing is dragged. The mark for the drop position depends on the direction:
  // dragging index 2 over index 5 marks the far side of the target, and dragging it over index 0
  // marks the near side.
  const draggedIndex = pages.findIndex(({ key }) => key === dragged);
  // The check marks are useful if at least one action exists, so bookmarks alone are enough even
  // when pages cannot be edited.
  const canChoose = pageTools.isAvailable || bookmarks.isAvailable;

  // Brings the current page into view when the panel opens. The grid's children are in page order,
  // so the page index finds the element. The signal is read directly and is no dependency, because
  // otherwise the grid would jump whenever the current page changes.
  useEffect(() => {
    grid.current?.children[viewport.currentPage.value]?.scrollIntoView({ block: 'center' });
  }, [viewport]);

  const toggle = (key: number) => {
    // The set is copied because a changed set with the same identity would not cause a render.
    // delete returns false for a missing key, which is then added.
    const next = new Set(selected);
    if (!next.delete(key)) next.add(key);
    setSelected(next);
  };
  // Filtering the pages gives the keys in document order, not in the order of selection, and drops
  // the keys of pages that are gone.
  const chosen = pages.filter(({ key }) => selected.has(key)).map(({ key }) => key);
  return (
    <Panel label="Pages" onClose={onClose} isTall>
      <div class="panel-body">
        <div ref={grid} class="thumbnails" {...(pageTools.isAvailable ? dragHandlers : {})}>
          {pages.map((page, index) => (
            <div
              key={page.key}
              data-key={page.key}
              class={[
                'thumbnail',
                index === current && 'is-current',
                dragged === page.key && 'is-dragged',
                target === page.key && dragged !== target && (index > draggedIndex ? 'is-after' : 'is-before'),
              ]
                .filter(Boolean)
                .join(' ')}
            >
              <button
                type="button"
                class="thumbnail-page"
                aria-label={`Page ${index + 1}`}
                onClick={() => {
                  // This takes an index, unlike the page tools, which take keys.
                  viewport.scrollToPage(index);
                  if (window.innerWidth < 600) onClose();
                }}
              >
                <Thumbnail {...props} page={page} />
              </button>
              {canChoose && (
                <button
                  type="button"
                  class="thumbnail-check"
                  aria-pressed={selected.has(page.key)}
                  aria-label={`Select page ${index + 1}`}
                  onClick={() => toggle(page.key)}
                >
                  {selected.has(page.key) && <Icon name="check" size={14} />}
                </button>
              )}
              {bookmarked.has(index) && (
                <span class="thumbnail-bookmark">
                  <Icon name="bookmarked" size={20} />
                </span>
              )}
              <small>{index + 1}</small>
            </div>
          ))}
        </div>
      </div>
      {chosen.length > 0 && <PageActions {...props} chosen={chosen} isBusy={isBusy} />}
    </Panel>
  );
}

interface PageActionsProps extends PagesPanelProps {
  /** Keys of the selected pages. */
  chosen: number[];
  /**
   * Disables Insert, Rotate and Delete. Bookmark stays usable.
   */
  isBusy: boolean;
}

function PageActions({ document, pageTools, bookmarks, chosen, isBusy }: PageActionsProps) {
  const [isInserting, setInserting] = useState(false);
  // The selected page that comes last in the document, whichever was selected last. It exists
  // because PagesPanel renders these actions only for a selection that is not empty.
  const last = chosen[chosen.length - 1];
  // Wraps an action as a press handler that first closes the insert menu. The action may return a
  // promise, which is not awaited. Bookmarks need page indexes, so their action translates the
  // keys when it is pressed.
  const run = (act: () => unknown) => () => {
    setInserting(false);
    void act();
  };
  return (
    <footer class="page-actions">
      {isInserting && (
        <div class="menu" role="menu">
          <button type="button" role="menuitem" class="menu-entry" onClick={run(() => pageTools.insertBlank(last))}>
            <Icon name="plus" size={22} /> <span>Blank page</span>
          </button>
          {imageSources.map(({ source, label, icon }) => (
            <button
              key={source}
              type="button"
              role="menuitem"
              class="menu-entry"
              onClick={run(() => pageTools.insertFile(last, source))}
            >
              <Icon name={icon} size={22} /> <span>{label}</span>
            </button>
          ))}
        </div>
      )}
      <span class="page-actions-count">{chosen.length} selected</span>
      {pageTools.isAvailable && (
        <>
          <IconButton
            icon="plus"
            label="Insert"
            isDisabled={isBusy}
            isSelected={isInserting}
            onPress={() => setInserting(!isInserting)}
          />
          <IconButton icon="rotate" label="Rotate" isDisabled={isBusy} onPress={run(() => pageTools.rotate(chosen))} />
        </>
      )}
      {bookmarks.isAvailable && (
        <IconButton
          icon="bookmark"
          label="Bookmark"
          onPress={run(() => bookmarks.toggle(chosen.map((key) => document.indexOfPage(key))))}
        />
      )}
      {pageTools.isAvailable && (
        <IconButton icon="trash" label="Delete" isDisabled={isBusy} onPress={run(() => pageTools.delete(chosen))} />
      )}
    </footer>
  );
}

const maxThumbnailWidth = 150;

function Thumbnail({ engine, store, stampImages, page }: PagesPanelProps & { page: PageInfo }) {
  const holder = useRef<HTMLSpanElement>(null);
  const { width, height } = rotatedSize(page);
  // Any change to these dependencies stops the old drawing and starts a new observer. Width and
  // height are included because draw computes the scale from them.
  useEffect(() => {
    const element = holder.current;
    if (!element) return undefined;
    // Set exactly while a drawing is running or shown, and undefined otherwise.
    let stop: (() => void) | undefined;
    const draw = () => {
      // Fits the page into the width, or into about 1.43 times that height if the page is tall. At
      // density 2, a page of 600 by 800 gets 300 / 600 = 0.5 and a bitmap of 300 by 400. One of
      // 200 by 1000 gets 300 / 700 and a bitmap of 86 by 429. Density counts up to 2, which limits
      // the memory for many thumbnails.
      const scale = (maxThumbnailWidth * Math.min(2, screenDensity())) / Math.max(width, height * 0.7);
      const request = {
        pageKey: page.key,
        scale,
        x: 0,
        y: 0,
        width: Math.ceil(width * scale),
        height: Math.ceil(height * scale),
      };
      const { drawing, cancel } = engine.render(request, 20);
      const annotations = new AnnotationLayer(element, page, store, stampImages);
      // The canvas goes in front of whatever the element already holds, because the annotations
      // are set up before the bitmap arrives. A drawing that fails or is cancelled leaves the
      // thumbnail without a page picture.
      drawing.then(
        ({ bitmap }) => element.prepend(canvasOf(bitmap)),
        () => undefined,
      );
      return () => {
        cancel();
        annotations.remove();
        element.replaceChildren();
      };
    };
    // Slow devices may report several changes at once. Only the last one counts.
    const observer = new IntersectionObserver((entries) => {
      // A repeated report that the thumbnail is in view must not draw it twice, so draw runs only
      // if stop is unset.
      if (entries.at(-1)?.isIntersecting) stop ??= draw();
      else {
        stop?.();
        // Without this, the thumbnail would stay empty when it is scrolled back into view.
        stop = undefined;
      }
    });
    observer.observe(element);
    return () => {
      // A disconnected observer reports nothing more, so a remaining drawing has to be stopped
      // here.
      observer.disconnect();
      stop?.();
    };
  }, [engine, store, stampImages, page, width, height]);
  return <span ref={holder} class="thumbnail-picture" style={{ aspectRatio: `${width} / ${height}` }} />;
}
