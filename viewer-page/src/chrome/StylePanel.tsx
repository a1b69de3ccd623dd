import type { AnnotationStyle } from '../annotations/annotationStyle';

const palette: Record<string, string> = {
  '#F2385A': 'Crimson',
  '#F94857': 'Red',
  '#FF8A3D': 'Orange',
  '#FFD84D': 'Yellow',
  '#8ACC49': 'Green',
  '#1DA38E': 'Teal',
  '#4692FC': 'Blue',
  '#6D6DFF': 'Violet',
  '#F178B6': 'Pink',
  '#8B5E3C': 'Brown',
  '#618198': 'Grey',
  '#102D42': 'Dark blue',
  '#000000': 'Black',
  '#FFFFFF': 'White',
};

interface StylePanelProps {
  style: AnnotationStyle;
  hasWidth: boolean;
  hasOpacity: boolean;
  isText: boolean;
  /**
   * `change` contains only what the user changed, because other properties may have changed meanwhile. `isFinal` is
   * true when the user releases the control.
   */
  onChange(change: Partial<AnnotationStyle>, isFinal: boolean): void;
}

export function StylePanel({ style, hasWidth, hasOpacity, isText, onChange }: StylePanelProps) {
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
  return (
    <div class="style-panel" role="dialog" aria-label="Style">
      <div class="style-colors">
        {Object.entries(palette).map(([color, name]) => (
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
      {hasWidth &&
        slider(isText ? 'Size' : 'Width', style.width, isText ? [8, 48, 1] : [0.5, 20, 0.5], `${style.width}`, 'width')}
      {hasOpacity &&
        slider('Opacity', style.opacity, [0.1, 1, 0.05], `${Math.round(style.opacity * 100)} %`, 'opacity')}
    </div>
  );
}
