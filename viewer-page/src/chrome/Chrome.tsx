import { render } from 'preact';
import type { SyncStatus } from '@/viewer-bridge/document-view/messages';
import type { AppBridge } from '../bridge/AppBridge';
import type { OpenDocument } from '../document/OpenDocument';
import type { Rights } from '../Rights';
import type { Signal } from '../Signal';
import type { Viewport } from '../view/Viewport';
import { PageIndicator } from './PageIndicator';
import type { Toolbars } from './Toolbars';
import { TopBar } from './TopBar';
import { useSignal } from './useSignal';

export interface ChromeProps {
  bridge: AppBridge;
  document: OpenDocument;
  rights: Rights;
  toolbars: Toolbars;
  viewport: Viewport;
  syncStatus: Signal<SyncStatus>;
}

export function mountChrome(root: HTMLElement, props: ChromeProps) {
  const top = window.document.createElement('div');
  const bottom = window.document.createElement('div');
  top.className = 'bars-top';
  bottom.className = 'bars-bottom';
  root.prepend(top);
  root.append(bottom);
  render(<TopBars {...props} />, top);
  render(<BottomBars {...props} />, bottom);
}

function TopBars({ bridge, rights, toolbars, syncStatus }: ChromeProps) {
  useSignal(bridge.properties);
  return (
    <>
      <TopBar
        bridge={bridge}
        toolbars={toolbars}
        syncStatus={syncStatus}
        onBack={() => bridge.emit('onLeadingNavButtonPressed', {})}
      />
      {rights.isGuest && rights.isDeviceFile && (
        <button type="button" class="sign-in-banner" onClick={() => bridge.emit('onHandleDocumentOnMyDevice', {})}>
          <span>Sign in to keep this document and share it</span>
          <strong>Sign in</strong>
        </button>
      )}
    </>
  );
}

function BottomBars({ document, viewport }: ChromeProps) {
  const pages = useSignal(document.pages);
  return <PageIndicator viewport={viewport} pageCount={pages.length} />;
}
