import type { ViewState } from '@/viewer-bridge/document-view/messages';
import type { AnnotationStyle } from '../annotations/annotationStyle';
import type { AppBridge } from '../bridge/AppBridge';
import type { Permissions } from '../Permissions';
import { Signal } from '../Signal';
import { createDrawingContext, type DrawingParts } from './DrawingContext';
import { type Gesture, pixelsBetween, type Tool } from './Tool';
import {
  initialStyles,
  isToolName,
  styleControlsOfTool,
  type ToolName,
  type ToolParts,
  toolDefinitions,
} from './toolDefinitions';

const noTool = 'unknown tool';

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
  readonly current = new Signal<ToolName | undefined>(undefined);
  readonly styles = new Signal(initialStyles);
  /** True while the user can add corners to a polygon or polyline. */
  readonly isDrawing = new Signal(false);
  readonly isStyleOpen = new Signal(false);
  private readonly parts: ToolParts;
  /** Each tool is created on first use. */
  private readonly created = new Map<ToolName, Tool>();

  constructor(
    private readonly bridge: AppBridge,
    private readonly permissions: Permissions,
    parts: DrawingParts & Omit<ToolParts, 'context'>,
  ) {
    this.parts = { ...parts, context: createDrawingContext(this, parts) };
  }

  get style(): AnnotationStyle {
    return this.styles.value[this.current.value ?? 'AnnotationCreateFreeHand'];
  }

  setStyle(tool: ToolName, style: AnnotationStyle) {
    this.styles.value = { ...this.styles.value, [tool]: style };
  }

  /** Handles a tap on a tool's button. A second tap opens the tool's style, a third one deactivates the tool. */
  press(name: ToolName) {
    if (this.current.value === name) {
      if (styleControlsOfTool(name).length > 0 && !this.isStyleOpen.value) this.isStyleOpen.value = true;
      else this.choose(undefined);
      return;
    }
    const isAllowed = toolDefinitions[name].isRedaction
      ? this.permissions.ensureCanRedact()
      : this.permissions.ensureCanAnnotate();
    if (isAllowed) this.choose(name);
  }

  choose(name: ToolName | undefined) {
    const previous = this.current.value;
    if (previous === name) return;
    if (previous) this.toolNamed(previous).leave?.();
    this.isStyleOpen.value = false;
    this.bridge.emit('onToolChanged', { previousTool: previous ?? noTool, tool: name ?? noTool });
    this.current.value = name;
  }

  /**
   * Restores the styles after the viewer has reloaded, and the active tool, unless it starts with a dialog or the user
   * can no longer annotate.
   */
  restore({ tool: name, styles }: Pick<ViewState, 'tool' | 'styles'>) {
    this.styles.value = { ...this.styles.value, ...styles };
    if (!name || !isToolName(name) || !this.permissions.canAnnotate) return;
    const { startsWithDialog, isRedaction } = toolDefinitions[name];
    if (!startsWithDialog && !isRedaction) this.choose(name);
  }

  /** Finishes an incomplete drawing. The tool stays active. */
  finish() {
    if (this.current.value) this.toolNamed(this.current.value).leave?.();
  }

  private toolNamed(name: ToolName): Tool {
    const tool = this.created.get(name) ?? toolDefinitions[name].create(this.parts);
    this.created.set(name, tool);
    return tool;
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
    return canDrawWithPen ? this.toolNamed('AnnotationCreateFreeHand') : undefined;
  }
}
