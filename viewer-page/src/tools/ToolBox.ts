import type { AnnotationStyle } from '../annotations/annotationStyle';
import type { AppBridge } from '../bridge/AppBridge';
import type { Permissions } from '../Permissions';
import { Signal } from '../Signal';
import { makeTools, type ToolParts } from './makeTools';
import { type Gesture, pixelsBetween, type Tool } from './Tool';

const noTool = 'unknown tool';
const freeHandTool = 'AnnotationCreateFreeHand';
export const signatureTool = 'AnnotationCreateSignature';
const redactionTools = ['AnnotationCreateRedactionText', 'AnnotationCreateRedaction'];

const red = '#F2385A';
const ink = '#102D42';

/** Initial style of each tool. For text, `width` is the font size. */
const defaultStyles: Record<string, AnnotationStyle> = {
  AnnotationCreateTextHighlight: { color: '#FFD84D', width: 0, opacity: 1 },
  AnnotationCreateTextUnderline: { color: '#1DA38E', width: 1, opacity: 1 },
  AnnotationCreateTextSquiggly: { color: '#D18F0B', width: 1, opacity: 1 },
  AnnotationCreateTextStrikeout: { color: red, width: 1, opacity: 1 },
  AnnotationCreateFreeHand: { color: red, width: 2, opacity: 1 },
  AnnotationCreateFreeText: { color: ink, width: 14, opacity: 1 },
  AnnotationCreateFreeTextDate: { color: ink, width: 14, opacity: 1 },
  AnnotationCreateSticky: { color: '#F2BE38', width: 0, opacity: 1 },
  AnnotationCreateCheckMark: { color: '#1DA38E', width: 2, opacity: 1 },
  AnnotationCreateCross: { color: red, width: 2, opacity: 1 },
};
const fallbackStyle: AnnotationStyle = { color: red, width: 2, opacity: 1 };

/** Returns the style properties that the tool supports, or undefined if it has no style. */
export function styleParts(tool: string): { hasWidth: boolean; hasOpacity: boolean; isText: boolean } | undefined {
  if (['AnnotationEraserTool', 'AnnotationCreateStamp', signatureTool, ...redactionTools].includes(tool)) {
    return undefined;
  }
  const isText = tool.startsWith('AnnotationCreateFreeText');
  const isMarkup = tool.startsWith('AnnotationCreateText');
  const isSign = ['AnnotationCreateSticky', 'AnnotationCreateCheckMark', 'AnnotationCreateCross'].includes(tool);
  return { hasWidth: !isMarkup && !isSign, hasOpacity: tool !== 'AnnotationCreateSticky', isText };
}

const tapPixels = 10;

/** Ignores taps, because they only close the style panel. Dragging still draws. */
function ignoringTaps(tool: Tool): Tool {
  return {
    begin(start) {
      let gesture: Gesture | undefined;
      return {
        move(pointers) {
          if (pixelsBetween(start, pointers[pointers.length - 1]) >= tapPixels) gesture ??= tool.begin(start);
          gesture?.move(pointers);
        },
        end: (pointer) => gesture?.end(pointer),
        cancel: () => gesture?.cancel(),
      };
    },
  };
}

/** The active tool, and the style of each tool. */
export class ToolBox {
  readonly current = new Signal<string | undefined>(undefined);
  readonly styles = new Signal(defaultStyles);
  /** True while the user can add corners to a polygon or polyline. */
  readonly isDrawing = new Signal(false);
  readonly isStyleOpen = new Signal(false);
  private readonly makers: Record<string, () => Tool>;
  private readonly tools = new Map<string, Tool>();

  constructor(
    private readonly bridge: AppBridge,
    private readonly permissions: Permissions,
    parts: ToolParts,
  ) {
    this.makers = makeTools(this, parts);
  }

  styleOf(tool: string): AnnotationStyle {
    return this.styles.value[tool] ?? fallbackStyle;
  }

  get style(): AnnotationStyle {
    return this.styleOf(this.current.value ?? freeHandTool);
  }

  setStyle(tool: string, style: AnnotationStyle) {
    this.styles.value = { ...this.styles.value, [tool]: style };
  }

  /** Handles a tap on a tool's button. A second tap opens the tool's style, a third one deactivates the tool. */
  press(name: string) {
    if (this.current.value === name) {
      if (styleParts(name) && !this.isStyleOpen.value) this.isStyleOpen.value = true;
      else this.choose(undefined);
      return;
    }
    const isAllowed = redactionTools.includes(name)
      ? this.permissions.ensureCanRedact()
      : this.permissions.ensureCanAnnotate();
    if (isAllowed) this.choose(name);
  }

  choose(name: string | undefined) {
    const previous = this.current.value;
    if (previous === name || (name && !this.makers[name])) return;
    if (previous) this.toolNamed(previous).leave?.();
    this.isStyleOpen.value = false;
    this.bridge.emit('onToolChanged', { previousTool: previous ?? noTool, tool: name ?? noTool });
    this.current.value = name;
  }

  /**
   * Activates the tool again after the viewer has reloaded, unless the tool starts with a dialog or the user can no
   * longer annotate.
   */
  restoreTool(name: string | undefined) {
    if (this.permissions.canAnnotate && name !== signatureTool && !redactionTools.includes(name ?? ''))
      this.choose(name);
  }

  /** Finishes an incomplete drawing. The tool stays active. */
  finish() {
    if (this.current.value) this.toolNamed(this.current.value).leave?.();
  }

  private toolNamed(name: string): Tool {
    const known = this.tools.get(name) ?? this.makers[name]();
    this.tools.set(name, known);
    return known;
  }

  /** Returns the tool for this type of pointer. Users can scroll with a finger and draw with a pen. */
  forPointer(pointerType: string): Tool | undefined {
    const { current } = this;
    const isPen = pointerType === 'pen';
    const wasStyleOpen = this.isStyleOpen.value;
    this.isStyleOpen.value = false;
    if (pointerType === 'touch' && !this.bridge.drawsWithFinger.value) return undefined;
    if (current.value) {
      // The session may have ended since the tool was selected. The drawing couldn't be saved.
      if (!this.permissions.ensureCanAnnotate()) return undefined;
      const tool = this.toolNamed(current.value);
      return wasStyleOpen ? ignoringTaps(tool) : tool;
    }
    const canDrawWithPen = isPen && this.bridge.properties.value.useStylusAsPen && this.permissions.canAnnotate;
    return canDrawWithPen ? this.toolNamed(freeHandTool) : undefined;
  }
}
