/*
 * Shows color buttons and sliders for an annotation style. It keeps no state: values come in
 * through `style`, and each change goes out through `onChange`, so the sliders only follow if the
 * owner passes the new style back. Sliders report every movement as not final and the release as
 * final, while a color is final at once.
 */
import type { AnnotationStyle, StyleControl } from '../annotations/annotationStyle';
import { palette } from '../annotations/palette';

interface StylePanelProps {
  style: AnnotationStyle;
  /**
   * Decides which sliders appear. The colors are shown regardless.
   */
  controls: readonly StyleControl[];
  /**
   * `change` contains only what the user changed, because other properties may have changed meanwhile. `isFinal` is
   * true when the user releases the control.
   */
  onChange(change: Partial<AnnotationStyle>, isFinal: boolean): void;
}

export function StylePanel({ style, controls, onChange }: StylePanelProps) {
  const slider = (
    name: string,
    value: number,
    range: [number, number, number],
    shown: string,
    key: 'width' | 'opacity',
  ) => (
    <label class="style-slider">
      <span>{name}</span>
      <input
        type="range"
        min={range[0]}
        max={range[1]}
        step={range[2]}
        value={value}
        onInput={({ currentTarget }) => onChange({ [key]: Number(currentTarget.value) }, false)}
        onChange={({ currentTarget }) => onChange({ [key]: Number(currentTarget.value) }, true)}
      />
      <output>{shown}</output>
    </label>
  );
  // Font size and line width are both stored in `style.width`, with different ranges. Opacity is a
  // fraction, so 0.35 is shown as "35 %".
  return (
    <div class="style-panel" role="dialog" aria-label="Style">
      <div class="style-colors">
        {Object.entries(palette).map(([name, color]) => (
          <button
            key={color}
            type="button"
            class={`style-color${color === style.color ? ' is-selected' : ''}`}
            style={{ background: color }}
            aria-label={name}
            aria-pressed={color === style.color}
            onClick={() => onChange({ color }, true)}
          />
        ))}
      </div>
      {controls.includes('fontSize') && slider('Size', style.width, [8, 48, 1], `${style.width}`, 'width')}
      {controls.includes('width') && slider('Width', style.width, [0.5, 20, 0.5], `${style.width}`, 'width')}
      {controls.includes('opacity') &&
        slider('Opacity', style.opacity, [0.1, 1, 0.05], `${Math.round(style.opacity * 100)} %`, 'opacity')}
    </div>
  );
}
