import { render } from 'preact';
import type { SyncStatus } from '@/viewer-bridge/document-view/messages';
import type { History } from '../annotations/History';
import type { MarkEditor } from '../annotations/MarkEditor';
import type { MarkStore } from '../annotations/MarkStore';
import type { Bookmarks } from '../bookmarks/Bookmarks';
import type { AppBridge } from '../bridge/AppBridge';
import type { OpenDocument } from '../document/OpenDocument';
import type { EngineClient } from '../engine/EngineClient';
import type { Notices } from '../Notices';
import type { PageTools } from '../pages/PageTools';
import type { PictureRequest } from '../pickFile';
import type { Rights } from '../Rights';
import type { Redaction } from '../redaction/Redaction';
import type { Signal } from '../Signal';
import type { MarkSelection } from '../selection/MarkSelection';
import type { TextSelection } from '../selection/TextSelection';
import type { Signatures } from '../stamps/Signatures';
import type { TextSearch } from '../text/TextSearch';
import type { TextEditing } from '../tools/TextEditing';
import { styleParts, type ToolBox } from '../tools/ToolBox';
import type { StampSource } from '../view/MarkLayer';
import type { Viewport } from '../view/Viewport';
import { ListsPanel } from './ListsPanel';
import { PageIndicator } from './PageIndicator';
import { PagesPanel } from './PagesPanel';
import type { Panels } from './Panels';
import { PictureChooser } from './PictureChooser';
import { SearchBar } from './SearchBar';
import { SelectionMenu } from './SelectionMenu';
import { SignaturePanel } from './SignaturePanel';
import { StylePanel } from './StylePanel';
import type { Toolbars } from './Toolbars';
import { ToolRow } from './ToolRow';
import { TopBar } from './TopBar';
import { useSignal } from './useSignal';
import { ListButtons } from './ViewTools';

interface ChromeProps {
  bridge: AppBridge;
  engine: EngineClient;
  document: OpenDocument;
  rights: Rights;
  toolbars: Toolbars;
  tools: ToolBox;
  history: History;
  viewport: Viewport;
  store: MarkStore;
  editor: MarkEditor;
  markSelection: MarkSelection;
  textSelection: TextSelection;
  textEditing: TextEditing;
  search: TextSearch;
  bookmarks: Bookmarks;
  panels: Panels;
  syncStatus: Signal<SyncStatus>;
  signatures: Signatures;
  pictureRequest: PictureRequest;
  notices: Notices;
  pageTools: PageTools;
  pictures: StampSource;
  endOpenEdits(): void;
  onBack(): void;
  redaction: Redaction;
  openNote(name: string): void;
}

/** Puts the bars around the pages and the menus above them. */
export function mountChrome(root: HTMLElement, props: ChromeProps) {
  const place = (className: string) => {
    const element = window.document.createElement('div');
    element.className = className;
    return element;
  };
  const [top, stage, overlay, bottom] = ['bars-top', 'stage', 'stage-overlay', 'bars-bottom'].map(place);
  stage.append(props.viewport.element, overlay);
  root.append(top, stage, bottom);
  render(<TopBars {...props} />, top);
  render(<Overlay {...props} />, overlay);
  render(<BottomBars {...props} />, bottom);
}

function TopBars(props: ChromeProps) {
  const { bridge, rights, panels, search, editor } = props;
  useSignal(bridge.properties);
  const isSearching = useSignal(panels.current) === 'search';
  return (
    <>
      {isSearching ? <SearchBar search={search} onClose={() => panels.close()} /> : <TopBar {...props} />}
      {rights.isGuest && rights.isDeviceFile && (
        <button type="button" class="sign-in-banner" onClick={() => bridge.emit('onHandleDocumentOnMyDevice', {})}>
          <span>Sign in to keep this document and share it</span>
          <strong>Sign in</strong>
        </button>
      )}
      <ToolRow {...props} onUndo={() => editor.undo()} onRedo={() => editor.redo()} />
    </>
  );
}

function Overlay(props: ChromeProps) {
  const { viewport, document, engine, panels, bookmarks, signatures, tools, pictureRequest, notices } = props;
  const notice = useSignal(notices.text);
  const isDrawing = useSignal(tools.isDrawing);
  const hasSignature = useSignal(signatures.chosen) !== undefined;
  const pages = useSignal(document.pages);
  const panel = useSignal(panels.current);
  const isLoading = useSignal(document.state) === 'loading';
  return (
    <>
      {isLoading && (
        <div class="opening" role="status">
          <span class="spinner" />
          Opening the document
        </div>
      )}
      <PageIndicator viewport={viewport} pageCount={pages.length} />
      <SelectionMenu {...props} />
      <ToolStyle {...props} />
      {(notice || hasSignature) && (
        <div class="notice" role="status">
          {notice || 'Tap where you want to sign'}
        </div>
      )}
      {isDrawing && (
        <button type="button" class="apply-button done-button" onClick={() => tools.finish()}>
          Done
        </button>
      )}
      <SignaturePanel signatures={signatures} onCancel={() => tools.choose(undefined)} />
      <PictureChooser request={pictureRequest} />
      {panel === 'pages' && <PagesPanel {...props} onClose={() => panels.close()} />}
      {panel === 'lists' && (
        <ListsPanel engine={engine} viewport={viewport} bookmarks={bookmarks} onClose={() => panels.close()} />
      )}
    </>
  );
}

function ToolStyle({ tools, textEditing }: ChromeProps) {
  const tool = useSignal(tools.current);
  const isOpen = useSignal(tools.isStyleOpen);
  useSignal(tools.styles);
  const parts = tool && styleParts(tool);
  if (!parts || !isOpen) return null;
  return (
    <div class="tool-style">
      <StylePanel
        {...parts}
        style={tools.styleOf(tool)}
        onChange={(change) => {
          const style = { ...tools.styleOf(tool), ...change };
          tools.setStyle(tool, style);
          textEditing.restyle(style);
        }}
      />
    </div>
  );
}

function BottomBars({ bridge, panels }: ChromeProps) {
  const { bottomToolbar = [] } = useSignal(bridge.properties);
  if (bridge.road === 'ios' || bottomToolbar.length === 0) return null;
  return (
    <nav class="bottom-bar">
      <ListButtons panels={panels} />
    </nav>
  );
}
