/*
 * Renders the bar at the top with the back button, the toolbar menu, the sync sign and buttons for
 * screens that the app opens. Those buttons first end open edits and then send an event over the
 * bridge, so the app does the rest. The app can hide some of them through `disabledElements`.
 * Whether the menu is open is the only state kept here, while the toolbars and the sync status
 * come from signals.
 */
import { useState } from 'preact/hooks';
import type { SyncStatus } from '@/viewer-bridge/document-view/messages';
import type { AppBridge } from '../bridge/AppBridge';
import type { Signal } from '../Signal';
import { Icon } from './Icon';
import { IconButton } from './IconButton';
import type { IconName } from './icons';
import { Menu } from './Menu';
import type { Toolbars } from './Toolbars';
import { useSignal } from './useSignal';

/**
 * Looked up by a toolbar's `icon`, not its `id`. A name that isn't listed gives undefined, so that
 * entry has no icon.
 */
const toolbarIcons: Record<string, IconName> = {
  PDFCore_View: 'view',
  PDFCore_Annotate: 'annotate',
  PDFCore_Draw: 'draw',
  PDFCore_Fill_and_Sign: 'sign',
  PDFCore_Redact: 'redact',
  PDFCore_EditPDF: 'edit',
};

export interface TopBarProps {
  bridge: AppBridge;
  toolbars: Toolbars;
  syncStatus: Signal<SyncStatus>;
  /** Saves text and form fields that are still being edited, before the app opens another screen. */
  endOpenEdits(): void;
  onBack(): void;
}

export function TopBar({ bridge, toolbars, syncStatus, endOpenEdits, onBack }: TopBarProps) {
  const { leadingNavButtonIcon, disabledElements = [] } = useSignal(bridge.properties);
  const list = useSignal(toolbars.list);
  const current = useSignal(toolbars.current);
  const [isOpen, setOpen] = useState(false);
  // Returns a handler for the given event. The edits end before the event is sent, because the app
  // may react by opening another screen.
  const tell =
    (event: 'onCommentHistoryPressed' | 'onNotesHistoryPressed' | 'onSharePressed' | 'onMoreButtonPressed') => () => {
      endOpenEdits();
      bridge.emit(event, {});
    };
  return (
    <header class="top-bar">
      <IconButton
        icon={leadingNavButtonIcon === 'basic-chevron-left' ? 'caret-left' : 'arrow-left'}
        label="Back"
        onPress={onBack}
      />
      <button
        type="button"
        class="toolbar-switcher"
        aria-haspopup="menu"
        aria-expanded={isOpen}
        onClick={() => setOpen(!isOpen)}
      >
        <span>{current.name}</span>
        <Icon name="caret-down" size={14} />
      </button>
      <SyncIndicator status={useSignal(syncStatus)} />
      {!disabledElements.includes('listsButton') && (
        <>
          <IconButton icon="comment" label="Comments" onPress={tell('onCommentHistoryPressed')} />
          <IconButton icon="notes" label="Notes" onPress={tell('onNotesHistoryPressed')} />
        </>
      )}
      {!disabledElements.includes('shareButton') && (
        <IconButton icon="share" label="Share" onPress={tell('onSharePressed')} />
      )}
      {!disabledElements.includes('moreItemsButton') && (
        <span id="more-button">
          <IconButton icon="more" label="More" onPress={tell('onMoreButtonPressed')} />
        </span>
      )}
      {isOpen && (
        <Menu
          onClose={() => setOpen(false)}
          entries={list.map(({ id, name, icon }) => ({
            label: name,
            icon: toolbarIcons[icon],
            isSelected: id === current.id,
            // The current toolbar may not change at once, since `choose` can wait for a
            // confirmation. The name in the bar follows the signal, not the press.
            onPress: () => toolbars.choose(id),
          }))}
        />
      )}
    </header>
  );
}

/**
 * Shows nothing for `none` and a turning icon for `progressing`. Any other status counts as
 * synced.
 */
function SyncIndicator({ status }: { status: SyncStatus }) {
  if (status === 'none') return null;
  const isRunning = status === 'progressing';
  return (
    <span
      class={`sync-sign${isRunning ? ' is-turning' : ''}`}
      role="status"
      aria-label={isRunning ? 'Syncing' : 'Synced'}
    >
      <Icon name={isRunning ? 'sync' : 'check'} size={18} />
    </span>
  );
}
