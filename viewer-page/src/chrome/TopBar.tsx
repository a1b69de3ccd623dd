import { useState } from 'preact/hooks';
import type { SyncStatus } from '@/viewer-bridge/document-view/messages';
import type { AppBridge } from '../bridge/AppBridge';
import type { Signal } from '../Signal';
import { Icon } from './Icon';
import { IconButton } from './IconButton';
import { Menu } from './Menu';
import type { Toolbars } from './Toolbars';
import { toolbarIcons } from './toolItems';
import { useSignal } from './useSignal';

interface TopBarProps {
  bridge: AppBridge;
  toolbars: Toolbars;
  syncStatus: Signal<SyncStatus>;
  onBack(): void;
}

export function TopBar({ bridge, toolbars, syncStatus, onBack }: TopBarProps) {
  const { leadingNavButtonIcon, disabledElements = [] } = useSignal(bridge.properties);
  const list = useSignal(toolbars.list);
  const current = useSignal(toolbars.current);
  const [isOpen, setOpen] = useState(false);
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
      <SyncSign status={useSignal(syncStatus)} />
      <IconButton icon="comment" label="Comments" onPress={() => bridge.emit('onCommentHistoryPressed', {})} />
      <IconButton icon="notes" label="Notes" onPress={() => bridge.emit('onNotesHistoryPressed', {})} />
      {!disabledElements.includes('shareButton') && (
        <IconButton icon="share" label="Share" onPress={() => bridge.emit('onSharePressed', {})} />
      )}
      {!disabledElements.includes('moreItemsButton') && (
        <span id="more-button">
          <IconButton icon="more" label="More" onPress={() => bridge.emit('onMoreButtonPressed', {})} />
        </span>
      )}
      {isOpen && (
        <Menu
          onClose={() => setOpen(false)}
          entries={list.map(({ id, name, icon }) => ({
            label: name,
            icon: toolbarIcons[icon],
            isSelected: id === current.id,
            onPress: () => toolbars.choose(id),
          }))}
        />
      )}
    </header>
  );
}

function SyncSign({ status }: { status: SyncStatus }) {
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
