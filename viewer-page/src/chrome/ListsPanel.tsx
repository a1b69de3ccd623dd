/*
 * Shows the document's outline and the user's bookmarks in a panel and moves the viewport to the
 * entry that is pressed. ListsPanel reads the outline from the engine, while BookmarkList follows
 * the bookmarks signal itself. OutlineLevel and OutlineEntry render each other, one level deeper
 * each time. They and BookmarkList receive the same go function, so jumping and closing the panel
 * are decided in one place.
 */
import { useEffect, useState } from 'preact/hooks';
import type { Bookmarks } from '../bookmarks/Bookmarks';
import type { EngineClient } from '../engine/EngineClient';
import type { Destination, OutlineItem } from '../engine/protocol';
import type { Viewport } from '../view/Viewport';
import { Icon } from './Icon';
import { Panel } from './Panel';
import { useSignal } from './useSignal';

interface ListsPanelProps {
  engine: EngineClient;
  viewport: Viewport;
  bookmarks: Bookmarks;
  onClose(): void;
}

export function ListsPanel({ engine, viewport, bookmarks, onClose }: ListsPanelProps) {
  const [tab, setTab] = useState<'outline' | 'bookmarks'>('outline');
  // Undefined until the engine answers. Until then an empty list is shown, because the text about
  // a missing outline needs an answer with no items.
  const [outline, setOutline] = useState<OutlineItem[]>();
  const [hasFailed, setHasFailed] = useState(false);
  // Reads the outline when the panel is mounted, and again only for another engine. A rejection is
  // kept as state, so that the panel can tell a failure from an empty outline.
  useEffect(() => {
    engine.readOutline().then(setOutline, () => setHasFailed(true));
  }, [engine]);
  const go = (destination: Destination) => {
    viewport.showDestination(destination);
    // On phones, the panel would cover the page that the user has just chosen.
    if (window.innerWidth < 600) onClose();
  };
  return (
    <Panel label="Contents" onClose={onClose}>
      {bookmarks.isAvailable && (
        <div class="panel-tabs" role="tablist">
          {(['outline', 'bookmarks'] as const).map((name) => (
            <button key={name} type="button" role="tab" aria-selected={tab === name} onClick={() => setTab(name)}>
              {name === 'outline' ? 'Outline' : 'Bookmarks'}
            </button>
          ))}
        </div>
      )}
      <div class="panel-body">
        {tab === 'bookmarks' ? (
          <BookmarkList bookmarks={bookmarks} go={go} />
        ) : hasFailed || outline?.length === 0 ? (
          <p class="panel-empty">{hasFailed ? 'The outline could not be read' : 'This document has no outline'}</p>
        ) : (
          <OutlineLevel items={outline ?? []} level={0} go={go} />
        )}
      </div>
    </Panel>
  );
}

type Go = (destination: Destination) => void;

function OutlineLevel({ items, level, go }: { items: OutlineItem[]; level: number; go: Go }) {
  return (
    <ul class="outline">
      {items.map((item, index) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: titles may repeat, and the list never changes.
        <OutlineEntry key={index} item={item} level={level} go={go} />
      ))}
    </ul>
  );
}

function OutlineEntry({ item, level, go }: { item: OutlineItem; level: number; go: Go }) {
  // This is only the starting state. A top-level entry with 11 children starts open, one with 12
  // starts folded, and deeper entries start folded. Folding an entry unmounts its children, so
  // they return to their own starting state when it is unfolded.
  const [isOpen, setOpen] = useState(level === 0 && item.children.length < 12);
  // Without a destination the title is disabled, though the entry can still be unfolded. pageIndex
  // counts from 0, so index 4 is shown as 5.
  const { title, destination, children } = item;
  return (
    <li>
      <div class="outline-row" style={{ paddingLeft: 8 + level * 16 }}>
        {children.length > 0 ? (
          <button
            type="button"
            class={`outline-fold${isOpen ? ' is-open' : ''}`}
            aria-label={isOpen ? 'Fold' : 'Unfold'}
            aria-expanded={isOpen}
            onClick={() => setOpen(!isOpen)}
          >
            <Icon name="caret-right" size={16} />
          </button>
        ) : (
          <span class="outline-fold" />
        )}
        <button
          type="button"
          class="outline-title"
          disabled={!destination}
          onClick={() => destination && go(destination)}
        >
          <span>{title || 'Untitled'}</span>
          {destination && <small>{destination.pageIndex + 1}</small>}
        </button>
      </div>
      {isOpen && children.length > 0 && <OutlineLevel items={children} level={level + 1} go={go} />}
    </li>
  );
}

function BookmarkList({ bookmarks, go }: { bookmarks: Bookmarks; go: Go }) {
  // The spread makes a new array, so sorting does not touch the collection in the signal. Entries
  // are pairs of page index and message, and an empty message is replaced by the page number.
  const pages = [...useSignal(bookmarks.pages)].sort(([a], [b]) => a - b);
  if (pages.length === 0) return <p class="panel-empty">Pages that you bookmark appear here</p>;
  return (
    <ul class="outline">
      {pages.map(([page, message]) => (
        <li key={page} class="outline-row">
          <button type="button" class="outline-title" onClick={() => go({ pageIndex: page })}>
            <Icon name="bookmarked" size={18} />
            <span>{message || `Page ${page + 1}`}</span>
            <small>{page + 1}</small>
          </button>
        </li>
      ))}
    </ul>
  );
}
