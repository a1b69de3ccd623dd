/*
 * Renders the row of buttons for the current toolbar, either the view tools or the annotation
 * tools that its items name. It only reads signals and passes presses on to the tool box, the
 * editor, the redaction or the app, whose changes then render the row again. The end of the row
 * holds undo and redo, the button that applies redactions, or an info button if neither of these
 * is shown and form filling is disabled.
 */
import type { AnnotationEditor } from '../annotations/AnnotationEditor';
import type { History } from '../annotations/History';
import type { Redaction } from '../redaction/Redaction';
import type { ToolBox } from '../tools/ToolBox';
import { isToolName, styleControlsOfTool, toolDefinitions } from '../tools/toolDefinitions';
import { IconButton } from './IconButton';
import { redactToolbarId, type Toolbars, viewToolbarId } from './Toolbars';
import { useSignal } from './useSignal';
import { ViewTools, type ViewToolsProps } from './ViewTools';

export interface ToolRowProps extends ViewToolsProps {
  toolbars: Toolbars;
  tools: ToolBox;
  history: History;
  editor: AnnotationEditor;
  redaction: Redaction;
}

/** The tools scroll horizontally. The buttons at the end are always visible. */
export function ToolRow(props: ToolRowProps) {
  const { bridge, toolbars, tools, history } = props;
  const toolbar = useSignal(toolbars.current);
  // May be a tool that has no button in this toolbar. Then no button looks selected.
  const selected = useSignal(tools.current);
  const { disabledTools = [] } = useSignal(bridge.properties);
  const styles = useSignal(tools.styles);
  const [canUndo, canRedo] = [useSignal(history.canUndo), useSignal(history.canRedo)];
  const toRedact = useSignal(props.redaction.areas);
  // Items that aren't tools, such as `editMenuButton`, are dropped here, and the order of the
  // toolbar is kept. `isToolName` also narrows the type for the lookups in `toolDefinitions`.
  const names = toolbar.items.filter(isToolName).filter((name) => !disabledTools.includes(name));
  const hasEditMenu = toolbar.items.includes('editMenuButton');
  const isRedacting = toolbar.id === redactToolbarId;
  // Must stay below the hooks. The view toolbar is exempt, because its list of items is empty
  // although it has buttons.
  if (toolbar.id !== viewToolbarId && toolbar.items.length === 0) return null;
  return (
    <div class="tool-row">
      <div class="tool-row-scroll" role="toolbar" aria-label={toolbar.name}>
        {toolbar.id === viewToolbarId ? (
          <ViewTools {...props} />
        ) : (
          names.map((name) => (
            <IconButton
              key={name}
              icon={toolDefinitions[name].icon}
              label={toolDefinitions[name].label}
              isSelected={selected === name}
              lineColor={styleControlsOfTool(name).includes('color') ? styles[name].color : undefined}
              onPress={() => tools.press(name)}
            />
          ))
        )}
      </div>
      {hasEditMenu && (
        <div class="tool-row-end">
          <IconButton icon="undo" label="Undo" isDisabled={!canUndo} onPress={() => props.editor.undo()} />
          <IconButton icon="redo" label="Redo" isDisabled={!canRedo} onPress={() => props.editor.redo()} />
        </div>
      )}
      {isRedacting && (
        <div class="tool-row-end">
          <button
            type="button"
            class="apply-button"
            disabled={toRedact.length === 0}
            onClick={() => props.redaction.confirmApply()}
          >
            Apply
          </button>
        </div>
      )}
      {!hasEditMenu && !isRedacting && disabledTools.includes('FormFill') && (
        <div class="tool-row-end">
          <IconButton
            icon="info"
            label="What you can do here"
            onPress={() => bridge.emit('onAnnotationToolbarItemPress', { id: 'info' })}
          />
        </div>
      )}
    </div>
  );
}
