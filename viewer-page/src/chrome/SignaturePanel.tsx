/*
 * Shows one of four states that the shared `Signatures` object holds in its `view` signal:
 * nothing, a spinner, a list of saved signatures, or a pad for drawing a new one. On the pad,
 * pressing starts a stroke and keeps a copy of the canvas, moving adds curves, and releasing keeps
 * the ink, while a cancelled pointer brings the copy back. Saving crops the canvas to its ink,
 * encodes it as PNG and hands it to `signatures.add`. All drawing uses canvas pixels, which are
 * CSS pixels times `density`.
 */
import type { JSX } from 'preact';
import { useEffect, useRef, useState } from 'preact/hooks';
import { encodeCanvas } from '../images';
import type { Signatures } from '../stamps/Signatures';
import type { ScreenPoint } from '../view/Viewport';
import { Icon } from './Icon';
import { IconButton } from './IconButton';
import { Panel } from './Panel';
import { useSignal } from './useSignal';

export function SignaturePanel({ signatures, onCancel }: { signatures: Signatures; onCancel(): void }) {
  // Both signals are read before the early returns, because hooks must run in the same order on
  // every render.
  const view = useSignal(signatures.view);
  const list = useSignal(signatures.list);
  if (view === 'closed') return null;
  if (view === 'loading') {
    return (
      <Panel label="Signatures" onClose={onCancel}>
        <div class="panel-waiting" role="status" aria-label="Loading signatures">
          <span class="spinner" />
        </div>
      </Panel>
    );
  }
  // The pad is a component of its own, so its drawing and state last only as long as this view is
  // shown.
  if (view === 'pad') return <SignaturePad signatures={signatures} onCancel={onCancel} />;
  return (
    <Panel label="Signatures" onClose={onCancel}>
      <div class="panel-body signature-list">
        {list.map((signature, index) => (
          <div key={signature.url} class="signature-row">
            <button type="button" aria-label={`Signature ${index + 1}`} onClick={() => signatures.choose(signature)}>
              <img src={signature.url} alt="" />
            </button>
            <IconButton
              icon="trash"
              label={`Delete signature ${index + 1}`}
              onPress={() => signatures.remove(signature)}
            />
          </div>
        ))}
        <button type="button" class="signature-new" onClick={() => (signatures.view.value = 'pad')}>
          <Icon name="plus" size={20} /> New signature
        </button>
      </div>
    </Panel>
  );
}

const ink = '#102D42';
/**
 * In CSS pixels. With a density of 2, a line is 6 canvas pixels wide.
 */
const lineWidth = 3;

interface Stroke {
  pointerId: number;
  /**
   * In canvas pixels, oldest first. `draw` needs the last two to continue the curve.
   */
  points: ScreenPoint[];
  /** The signature without this stroke. */
  before: HTMLCanvasElement;
  /**
   * Lets a cancelled first stroke bring back the hint and disable the buttons again.
   */
  wasEmpty: boolean;
}

function SignaturePad({ signatures, onCancel }: { signatures: Signatures; onCancel(): void }) {
  const canvas = useRef<HTMLCanvasElement>(null);
  const [isEmpty, setEmpty] = useState(true);
  // At least 2, so that lines stay smooth on screens with a ratio of 1: a pad 300 CSS pixels wide
  // gets 600 canvas pixels.
  const density = Math.max(2, window.devicePixelRatio);
  useEffect(() => {
    const element = canvas.current;
    if (!element) return undefined;
    // The observer also reports the size when it starts observing, which gives the canvas its
    // first resolution.
    const observer = new ResizeObserver(() =>
      resizeDrawing(element, element.clientWidth * density, element.clientHeight * density),
    );
    observer.observe(element);
    return () => observer.disconnect();
  }, [density]);

  const stroke = useRef<Stroke>();
  const begin = (event: JSX.TargetedPointerEvent<HTMLCanvasElement>) => {
    // Ignores further fingers, which would otherwise replace the stroke in progress.
    if (!event.isPrimary) return;
    const { currentTarget: element, pointerId } = event;
    // Keeps the events coming to the canvas when the finger slides off it.
    element.setPointerCapture(pointerId);
    const point = { x: event.offsetX * density, y: event.offsetY * density };
    // The copy must be taken before `drawDot`, or cancelling would leave the dot behind.
    stroke.current = { pointerId, points: [point], before: copyOf(element), wasEmpty: isEmpty };
    setEmpty(false);
    drawDot(element, point);
  };
  const draw = (event: PointerEvent) => {
    const context = canvas.current?.getContext('2d');
    // Also ignores a mouse that moves without a pressed button, because there is no stroke then.
    if (!context || stroke.current?.pointerId !== event.pointerId) return;
    const { points } = stroke.current;
    // Browsers may merge several moves into one event. Drawing the merged ones keeps fast curves
    // round. The event itself is used where the list is missing or empty.
    const events = event.getCoalescedEvents?.() ?? [];
    for (const { offsetX, offsetY } of events.length > 0 ? events : [event]) {
      const point = { x: offsetX * density, y: offsetY * density };
      // Each curve runs between the midpoints of neighbouring points, with the shared point as its
      // control point, so that the pieces join without corners. For x = 0, 10, 20, the first piece
      // goes from 0 to 5 and the second from 5 to 15, bending at 10. After the first point alone,
      // `previous` equals `before`, so the line starts exactly there.
      const [before, previous = before] = points.slice(-2);
      const middle = (a: ScreenPoint, b: ScreenPoint) => ({ x: (a.x + b.x) / 2, y: (a.y + b.y) / 2 });
      const [from, to] = [middle(before, previous), middle(previous, point)];
      context.beginPath();
      context.moveTo(from.x, from.y);
      context.quadraticCurveTo(previous.x, previous.y, to.x, to.y);
      // Set for each piece, because resizing a canvas resets its context.
      Object.assign(context, { lineWidth: lineWidth * density, lineCap: 'round', lineJoin: 'round', strokeStyle: ink });
      context.stroke();
      points.push(point);
    }
  };
  const end = ({ type, pointerId, currentTarget }: JSX.TargetedPointerEvent<HTMLCanvasElement>) => {
    if (stroke.current?.pointerId !== pointerId) return;
    const { before, wasEmpty } = stroke.current;
    stroke.current = undefined;
    // A normal release keeps the ink. The browser cancels a pointer when it takes over the
    // gesture, and then the stroke is undone.
    if (type !== 'pointercancel') return;
    showDrawing(currentTarget, before);
    setEmpty(wasEmpty);
  };

  /** Draws a dot when the user taps, as on an "i". Canvases don't draw lines of zero length. */
  const drawDot = (element: HTMLCanvasElement, { x, y }: { x: number; y: number }) => {
    const context = element.getContext('2d');
    if (!context) return;
    context.fillStyle = ink;
    context.beginPath();
    // The radius is half the line width, so the dot is as thick as a line.
    context.arc(x, y, (lineWidth * density) / 2, 0, Math.PI * 2);
    context.fill();
  };

  const save = async () => {
    // Without any ink, `cutOut` returns undefined and nothing is saved.
    const cut = canvas.current && cutOut(canvas.current);
    if (!cut) return;
    const picture = await encodeCanvas(cut, 'image/png');
    await signatures.add({
      bytes: await picture.arrayBuffer(),
      type: 'image/png',
      width: cut.width,
      height: cut.height,
    });
  };

  return (
    <Panel label="New signature" onClose={onCancel} isLow isWide>
      <div class="signature-pad">
        <canvas
          ref={canvas}
          aria-label="Sign here"
          onPointerDown={begin}
          onPointerMove={draw}
          onPointerUp={end}
          onPointerCancel={end}
        />
        {isEmpty && <span class="signature-hint">Sign here</span>}
      </div>
      <footer class="panel-foot">
        <button
          type="button"
          class="plain-button"
          disabled={isEmpty}
          onClick={() => {
            // The pixels aren't part of the component's state, so the canvas and `isEmpty` have to
            // be reset together.
            const element = canvas.current;
            element?.getContext('2d')?.clearRect(0, 0, element.width, element.height);
            setEmpty(true);
          }}
        >
          Clear
        </button>
        <button type="button" class="apply-button" disabled={isEmpty} onClick={() => void save()}>
          Save
        </button>
      </footer>
    </Panel>
  );
}

function copyOf(canvas: HTMLCanvasElement) {
  const copy = document.createElement('canvas');
  // The size comes first, because setting it clears a canvas.
  [copy.width, copy.height] = [canvas.width, canvas.height];
  copy.getContext('2d')?.drawImage(canvas, 0, 0);
  return copy;
}

/** Replaces the content of the canvas. The drawing is scaled if the size has changed. */
function showDrawing(canvas: HTMLCanvasElement, drawing: HTMLCanvasElement) {
  // The smaller ratio keeps the proportions and fits everything in. A drawing of 600 × 300 on a
  // canvas of 400 × 400 becomes 400 × 200, at the top left.
  const scale = Math.min(canvas.width / drawing.width, canvas.height / drawing.height);
  const context = canvas.getContext('2d');
  context?.clearRect(0, 0, canvas.width, canvas.height);
  context?.drawImage(drawing, 0, 0, drawing.width * scale, drawing.height * scale);
}

/** Scales what is already drawn, so that rotating the device keeps the signature whole. */
function resizeDrawing(canvas: HTMLCanvasElement, width: number, height: number) {
  if (canvas.width === width && canvas.height === height) return;
  // Copy before changing the size, which erases the canvas.
  const drawn = copyOf(canvas);
  [canvas.width, canvas.height] = [width, height];
  showDrawing(canvas, drawn);
}

/** Crops the canvas to the signature. Returns undefined if it is empty. */
function cutOut(canvas: HTMLCanvasElement): HTMLCanvasElement | undefined {
  const { width, height } = canvas;
  const pixels = canvas.getContext('2d')?.getImageData(0, 0, width, height).data;
  if (!pixels) return undefined;
  // The bounds start inside out, so the first inked pixel sets all four. If there is none, `right`
  // stays less than `left`.
  let [left, top, right, bottom] = [width, height, -1, -1];
  for (let y = 0; y < height; y++) {
    for (let x = 0; x < width; x++) {
      // Each pixel has four bytes, and the last is its opacity. At a width of 600, the pixel at x
      // = 2, y = 1 has its opacity at (600 + 2) * 4 + 3 = 2411.
      if (pixels[(y * width + x) * 4 + 3] === 0) continue;
      left = Math.min(left, x);
      right = Math.max(right, x);
      top = Math.min(top, y);
      bottom = Math.max(bottom, y);
    }
  }
  if (right < left) return undefined;
  const cut = document.createElement('canvas');
  // Both bounds are inside the signature, hence the 1: columns 10 to 14 are 5 wide.
  cut.width = right - left + 1;
  cut.height = bottom - top + 1;
  cut.getContext('2d')?.drawImage(canvas, -left, -top);
  return cut;
}
