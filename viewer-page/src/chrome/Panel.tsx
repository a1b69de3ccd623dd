/*
 * Frames the content of other components with a title, a close button and a backdrop. It can be
 * closed with the button, the backdrop, Escape or, on narrow windows, by pulling the head down.
 * The pull runs through the pointer handlers of the head, which share the starting height and the
 * distance.
 */
import type { ComponentChildren } from 'preact';
import { useEffect, useRef, useState } from 'preact/hooks';
import { IconButton } from './IconButton';
import { useFocusInside } from './useFocusInside';

interface PanelProps {
  label: string;
  onClose(): void;
  children: ComponentChildren;
  /** Makes the bottom sheet nearly as high as the screen. */
  isTall?: boolean;
  /** Makes the bottom sheet only as high as its content. */
  isLow?: boolean;
  /** Leaves more room for drawing a signature. */
  isWide?: boolean;
}

/** A bottom sheet on phones and a side panel on wide screens, depending on the CSS. */
export function Panel({ label, onClose, children, isTall, isLow, isWide }: PanelProps) {
  // Distance of the pull in pixels. Only a positive one moves the sheet, so pulling up has no
  // visible effect.
  const [pulled, setPulled] = useState(0);
  // Undefined while no pull is under way, so that a mouse merely passing over the head moves
  // nothing.
  const start = useRef<number>();
  const section = useFocusInside<HTMLElement>();
  useEffect(() => {
    const closeOnEscape = ({ key }: KeyboardEvent) => key === 'Escape' && onClose();
    window.addEventListener('keydown', closeOnEscape);
    return () => window.removeEventListener('keydown', closeOnEscape);
  }, [onClose]);
  return (
    <>
      <button type="button" class="panel-backdrop" aria-hidden="true" tabIndex={-1} onClick={onClose} />
      <section
        ref={section}
        tabIndex={-1}
        class={`panel${isTall ? ' is-tall' : ''}${isLow ? ' is-low' : ''}${isWide ? ' is-wide' : ''}`}
        aria-label={label}
        style={pulled > 0 ? { transform: `translateY(${pulled}px)`, transition: 'none' } : undefined}
      >
        <header
          class="panel-head"
          onPointerDown={(event) => {
            // A press on the close button must not begin a pull, whose capture would take the
            // pointer events away from the button.
            if ((event.target as Element).closest('button')) return;
            start.current = event.clientY;
            // Keeps the moves coming when the finger leaves the head.
            event.currentTarget.setPointerCapture(event.pointerId);
          }}
          onPointerMove={(event) => {
            if (start.current !== undefined && window.innerWidth < 600) setPulled(event.clientY - start.current);
          }}
          onPointerUp={() => {
            start.current = undefined;
            // A pull of 91 pixels closes the panel, and one of 90 lets it return. On windows of
            // 600 pixels or more the distance stays 0.
            if (pulled > 90) onClose();
            else setPulled(0);
          }}
          onPointerCancel={() => {
            // A cancelled gesture returns the sheet, however far it was pulled.
            start.current = undefined;
            setPulled(0);
          }}
        >
          <span class="panel-grip" />
          <h2>{label}</h2>
          <IconButton icon="close" label="Close" onPress={onClose} />
        </header>
        {children}
      </section>
    </>
  );
}
