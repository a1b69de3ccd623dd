/*
 * Builds the frame around the pages and renders three separate Preact trees into it: bars above,
 * an overlay on the stage and bars below. All three get the same props, and since they share no
 * parent component, they work together only through signals such as `panels.current` and
 * `tools.current`. A handler changes a signal's owner, and the components that use the signal
 * render again.
 */
import { render } from 'preact';
import type { Permissions } from '../Permissions';
import type { ImageRequest } from '../pickFile';
import type { Signatures } from '../stamps/Signatures';
import type { TextSearch } from '../text/TextSearch';
import { styleControlsOfTool } from '../tools/toolDefinitions';
import { ImageSourceChooser } from './ImageSourceChooser';
import { ListsPanel } from './ListsPanel';
import { PageIndicator } from './PageIndicator';
import { PagesPanel, type PagesPanelProps } from './PagesPanel';
import { SearchBar } from './SearchBar';
import { SelectionMenu, type SelectionMenuProps } from './SelectionMenu';
import { SignaturePanel } from './SignaturePanel';
import { StylePanel } from './StylePanel';
import { ToolRow, type ToolRowProps } from './ToolRow';
import { TopBar, type TopBarProps } from './TopBar';
import { useSignal } from './useSignal';
import { ListButtons } from './ViewTools';

/**
 * `onClose` is left out because `Overlay` supplies it for the pages panel.
 */
interface ChromeProps extends TopBarProps, ToolRowProps, SelectionMenuProps, Omit<PagesPanelProps, 'onClose'> {
  permissions: Permissions;
  search: TextSearch;
  signatures: Signatures;
  imageRequest: ImageRequest;
}

/** Renders the toolbars, panels and menus around the pages. */
export function mountChrome(root: HTMLElement, props: ChromeProps) {
  const createContainer = (className: string) => {
    const element = window.document.createElement('div');
    element.className = className;
    return element;
  };
  // The names are matched to the variables by position, so both lists must keep the same order.
  // The toolbar measurements for the app find the top container by its class `bars-top`.
  const [top, stage, overlay, bottom] = ['bars-top', 'stage', 'stage-overlay', 'bars-bottom'].map(createContainer);
  // The overlay follows the page view inside the stage, so its content comes later in document
  // order.
  stage.append(props.viewport.element, overlay);
  root.append(top, stage, bottom);
  render(<TopBars {...props} />, top);
  render(<Overlay {...props} />, overlay);
  render(<BottomBars {...props} />, bottom);
}

function TopBars(props: ChromeProps) {
  const { bridge, permissions, panels, search } = props;
  // The result isn't used. The call makes the bars render again when the properties change.
  useSignal(bridge.properties);
  // The search bar takes the place of the top bar while the current panel is `search`, and closing
  // it closes that panel.
  const isSearching = useSignal(panels.current) === 'search';
  return (
    <>
      {isSearching ? <SearchBar search={search} onClose={() => panels.close()} /> : <TopBar {...props} />}
      {permissions.isGuest && permissions.isDeviceFile && (
        <button type="button" class="sign-in-banner" onClick={() => bridge.emit('onHandleDocumentOnMyDevice', {})}>
          <span>Sign in to keep this document and share it</span>
          <strong>Sign in</strong>
        </button>
      )}
      <ToolRow {...props} />
    </>
  );
}

function Overlay(props: ChromeProps) {
  const { viewport, document, engine, panels, bookmarks, signatures, tools, imageRequest, toasts } = props;
  const notice = useSignal(toasts.text);
  const isDrawing = useSignal(tools.isDrawing);
  // A chosen signature shows the hint to tap, but a toast text takes precedence over it.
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
      <ImageSourceChooser request={imageRequest} />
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
  const styles = useSignal(tools.styles);
  // The hooks above must run before this return, as Preact needs the same hooks in the same order
  // on every render.
  if (!tool || !isOpen) return null;
  return (
    <div class="tool-style">
      <StylePanel
        controls={styleControlsOfTool(tool)}
        style={styles[tool]}
        onChange={(change) => {
          // Reads the latest styles instead of those of the last render, so quick changes add up.
          // A style `{a: 1, b: 2}` with the change `{b: 3}` becomes `{a: 1, b: 3}`. The full style
          // then goes to both the tool and the text being edited.
          const style = { ...tools.styles.value[tool], ...change };
          tools.setStyle(tool, style);
          textEditing.restyle(style);
        }}
      />
    </div>
  );
}

function BottomBars({ bridge, panels }: ChromeProps) {
  const { bottomToolbar = [] } = useSignal(bridge.properties);
  // Only the length of the list matters here. A missing or empty list shows no bar, and neither
  // does iOS with any list.
  if (bridge.platform === 'ios' || bottomToolbar.length === 0) return null;
  return (
    <nav class="bottom-bar">
      <ListButtons panels={panels} />
    </nav>
  );
}
