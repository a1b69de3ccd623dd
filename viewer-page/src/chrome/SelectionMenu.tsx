/*
 * Places a small menu next to whatever is selected: a redaction area, an annotation or a range of
 * text, in this order of precedence. SelectionMenu picks the case from the signals. AnnotationMenu
 * builds the entries for an annotation and can add a style panel. FloatingMenu turns a box on the
 * page into a position in the viewer, and is computed again whenever the viewport moves.
 */
import { useLayoutEffect, useState } from 'preact/hooks';
import type { AnnotationEditor } from '../annotations/AnnotationEditor';
import type { Annotation, AnnotationStore } from '../annotations/AnnotationStore';
import { isImageOnly, styleControlsOf } from '../annotations/annotationKinds';
import { type AnnotationStyle, styleOf, withStyle } from '../annotations/annotationStyle';
import { boxOf } from '../annotations/geometry';
import { positionOf, withTextBox } from '../annotations/textBox';
import type { AppBridge } from '../bridge/AppBridge';
import type { OpenDocument } from '../document/OpenDocument';
import type { PageInfo } from '../engine/protocol';
import type { Redaction } from '../redaction/Redaction';
import type { AnnotationSelection } from '../selection/AnnotationSelection';
import type { TextSelection } from '../selection/TextSelection';
import type { Toasts } from '../Toasts';
import { linesBetween } from '../text/textRuns';
import type { TextEditing } from '../tools/TextEditing';
import { rotatedSize } from '../view/layout';
import { applyToBox, type Box, boxAroundAll, pageToView } from '../view/pageSpace';
import type { Viewport } from '../view/Viewport';
import { Icon } from './Icon';
import type { IconName } from './icons';
import { StylePanel } from './StylePanel';
import { useSignal } from './useSignal';

export interface SelectionMenuProps {
  document: OpenDocument;
  bridge: AppBridge;
  viewport: Viewport;
  store: AnnotationStore;
  editor: AnnotationEditor;
  annotationSelection: AnnotationSelection;
  textSelection: TextSelection;
  textEditing: TextEditing;
  redaction: Redaction;
  toasts: Toasts;
  openNote(name: string): void;
}

interface Entry {
  label: string;
  icon: IconName;
  onPress(): void;
}

/** Menu above the selection, or below it if there is no room. */
export function SelectionMenu(props: SelectionMenuProps) {
  const { viewport, annotationSelection, textSelection, redaction } = props;
  // The value is not needed. The subscription renders the menu again when the viewport moves,
  // because its position is computed during rendering.
  useSignal(viewport.moves);
  const name = useSignal(annotationSelection.name);
  const isDragging = useSignal(annotationSelection.isDragging);
  const range = useSignal(textSelection.range);
  const redacted = useSignal(redaction.selected);
  // The default applies only if the app sets no list. An empty list turns the copy menu off.
  const { longPressMenuItems = ['copy'] } = useSignal(props.bridge.properties);
  // An id without a matching area gives undefined, and the other selections get their turn.
  const toRedact = redaction.areas.value.find(({ id }) => id === redacted);
  if (toRedact) {
    const { page, boxes, id } = toRedact;
    const entries: Entry[] = [
      { label: 'Apply', icon: 'redact', onPress: () => redaction.confirmApply() },
      { label: 'Delete', icon: 'trash', onPress: () => redaction.remove(id) },
    ];
    // The index is looked up by key for each render because pages may move. If the page is gone,
    // it is -1 and FloatingMenu renders nothing.
    const index = props.document.pages.value.findIndex(({ key }) => key === page.key);
    return <FloatingMenu viewport={viewport} page={page} index={index} box={boxes[0]} entries={entries} />;
  }
  // The key gives each annotation a fresh AnnotationMenu. Without it, the state in useAnnotation
  // would still hold the previous annotation, and an open style panel would carry over.
  if (name && !isDragging) return <AnnotationMenu key={name} {...props} name={name} />;
  if (!range || !longPressMenuItems.includes('copy')) return null;
  // The selection is cleared only after success, so that the user can try again after a failure.
  const copy = () =>
    void props.bridge.request('copyText', textSelection.words).then(
      () => textSelection.clear(),
      () => props.toasts.show('The text could not be copied'),
    );
  return (
    <FloatingMenu
      viewport={viewport}
      page={range.page}
      index={range.pageIndex}
      box={boxAroundAll(linesBetween(range.text, range.first, range.last))}
      entries={[{ label: 'Copy', icon: 'copy', onPress: copy }]}
    />
  );
}

/** Returns the current annotation, and re-renders when it changes. */
function useAnnotation(store: AnnotationStore, name: string): Annotation | undefined {
  const [annotation, setAnnotation] = useState(() => store.get(name));
  // Keeps the state in step with the store and ignores changes to other annotations. If there is
  // no annotation after a change, the menu disappears.
  useLayoutEffect(
    () =>
      store.watch((change) => {
        if (change.name === name) setAnnotation(change.after);
      }),
    [store, name],
  );
  return annotation;
}

function AnnotationMenu({
  bridge,
  viewport,
  store,
  editor,
  annotationSelection,
  textEditing,
  openNote,
  name,
}: SelectionMenuProps & { name: string }) {
  const [isStyling, setStyling] = useState(false);
  const { annotationMenuItems = [] } = useSignal(bridge.properties);
  const annotation = useAnnotation(store, name);
  const page = annotation && store.pageOf(annotation);
  if (!annotation || !page) return null;
  const { element } = annotation;
  const canChange = editor.canChange(annotation);
  const styleControls = styleControlsOf(element);
  // Keyed by the names that the app may list in annotationMenuItems. Entries that are not possible
  // for this annotation are undefined.
  const entries: Record<string, Entry | undefined> = {
    style:
      canChange && styleControls.length > 0
        ? { label: 'Style', icon: 'palette', onPress: () => setStyling(!isStyling) }
        : undefined,
    note: { label: 'Note', icon: 'note', onPress: () => openNote(name) },
    delete: canChange ? { label: 'Delete', icon: 'trash', onPress: () => editor.remove([name]) } : undefined,
  };
  // The app's list decides which entries appear and in which order. Unknown and undefined ones
  // drop out: style, note and delete on an annotation that cannot be changed leave only Note.
  const chosen = annotationMenuItems.flatMap((item) => entries[item] ?? []);
  // Edit does not depend on the app's list and comes first.
  if (canChange && element.name === 'freetext' && !isImageOnly(element)) {
    chosen.unshift({
      label: 'Edit',
      icon: 'edit',
      onPress: () => {
        // Deselecting takes this menu away before the text is edited.
        annotationSelection.select(undefined);
        textEditing.beginChange(name);
      },
    });
  }
  const restyle = (change: Partial<AnnotationStyle>, isFinal: boolean) => {
    // Starts from the element in the store, because the one from this render may be outdated.
    const current = store.get(name)?.element ?? element;
    // The change holds only some of the style's fields, so the others are filled in from the
    // current style.
    const styled = withStyle(current, { ...styleOf(current), ...change });
    // A new width for a text also needs a new text box, which is built at the position the text
    // had before.
    const isResizedText = current.name === 'freetext' && change.width !== undefined;
    const changed = isResizedText ? withTextBox(styled, positionOf(current), page) : styled;
    // Intermediate values are only previewed, and the final one goes through the editor.
    if (isFinal) editor.change([changed]);
    else annotationSelection.preview(changed);
  };
  return (
    <FloatingMenu
      viewport={viewport}
      page={page}
      index={store.pageIndexOf(annotation)}
      box={boxOf(element)}
      entries={chosen}
    >
      {isStyling && <StylePanel style={styleOf(element)} controls={styleControls} onChange={restyle} />}
    </FloatingMenu>
  );
}

interface FloatingMenuProps {
  viewport: Viewport;
  page: PageInfo;
  index: number;
  box: Box;
  entries: Entry[];
  children?: preact.ComponentChildren;
}

/**
 * These are pixels. The heights are fixed estimates, used to choose a side before the menu is laid
 * out.
 */
const menuHeight = 56;
const gap = 26;
const panelHeight = 190;

function FloatingMenu({ viewport, page, index, box, entries, children }: FloatingMenuProps) {
  // A negative index means that the page is not in the document.
  if (index < 0 || entries.length === 0) return null;
  const frame = viewport.frameOf(index);
  const size = rotatedSize(page);
  const [left, top, right, bottom] = applyToBox(pageToView(page), box);
  // Converts a share of the page into a viewer position, so the zoom is already included. On a
  // page 800 high whose frame starts at -100 and is 480 high, a top of 400 gives -100 + 0.5 * 480
  // = 140.
  const at = (share: number, start: number, length: number) => start + share * length;
  const middle = at((left + right) / 2 / size.width, frame.x, frame.width);
  const above = at(top / size.height, frame.y, frame.height);
  const below = at(bottom / size.height, frame.y, frame.height);
  const { clientWidth, clientHeight } = viewport.element;
  // The box lies completely above or below the visible part.
  if (below < 0 || above > clientHeight) return null;
  const room = menuHeight + (children ? panelHeight : 0);
  // With above at 140, the plain menu needs 56 and goes above, at 140 - 26 = 114. With the style
  // panel it needs 246 and goes below, but no lower than the viewer's height allows.
  const isAbove = above > room;
  // Keep clear of the handles, which extend beyond small annotations.
  const y = isAbove ? above - gap : Math.max(4, Math.min(below + gap, clientHeight - room));
  // Keeps the anchor 12 pixels away from the sides. The shift grows with it from left to right: in
  // a viewer 400 wide, an anchor at 12 gives 3% and one at 388 gives 97%.
  const side = Math.min(clientWidth - 12, Math.max(12, middle));
  const shift = Math.round((side / clientWidth) * 100);
  return (
    <div class={`floating-menu${isAbove ? ' is-above' : ''}`} style={{ left: side, top: y, '--shift': `-${shift}%` }}>
      {children}
      <div class="floating-menu-row" role="menu">
        {entries.map(({ label, icon, onPress }) => (
          <button key={label} type="button" role="menuitem" onClick={onPress}>
            <Icon name={icon} size={20} />
            {label}
          </button>
        ))}
      </div>
    </div>
  );
}
