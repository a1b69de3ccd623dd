import type { MarkStyle } from '../annotations/markStyle';

const palette = [
  '#F2385A',
  '#F94857',
  '#FF8A3D',
  '#FFD84D',
  '#8ACC49',
  '#1DA38E',
  '#4692FC',
  '#6D6DFF',
  '#F178B6',
  '#8B5E3C',
  '#618198',
  '#102D42',
  '#000000',
  '#FFFFFF',
];

interface StylePanelProps {
  style: MarkStyle;
  hasWidth: boolean;
  hasOpacity: boolean;
  isText: boolean;
  /** `isFinal`: the finger left the control. */
  onChange(style: MarkStyle, isFinal: boolean): void;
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
        onInput={({ currentTarget }) => onChange({ ...style, [key]: Number(currentTarget.value) }, false)}
        onChange={({ currentTarget }) => onChange({ ...style, [key]: Number(currentTarget.value) }, true)}
      />
      <output>{shown}</output>
    </label>
  );
  return (
    <div class="style-panel" role="dialog" aria-label="Style">
      <div class="style-colors">
        {palette.map((color) => (
          <button
            key={color}
            type="button"
            class={`style-color${color === style.color ? ' is-selected' : ''}`}
            style={{ background: color }}
            aria-label={`Colour ${color}`}
            aria-pressed={color === style.color}
            onClick={() => onChange({ ...style, color }, true)}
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
