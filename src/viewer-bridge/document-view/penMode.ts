type PenMode = boolean | 'fingerAndPencil' | 'pencilOnly' | 'systemDefault';

// The app tells it once, also for viewers that are opened later.
let penMode: PenMode = true;
const listeners = new Set<() => void>();

async function setPenMode(mode: PenMode) {
  penMode = mode;
  for (const listener of listeners) listener();
}

export function onPenModeChange(listener: () => void) {
  listeners.add(listener);
  return () => {
    listeners.delete(listener);
  };
}

/** "Stylus only" counts while the stylus acts as a pen: else someone without one couldn't draw at all. */
export const drawsWithFinger = (useStylusAsPen = false) =>
  penMode !== 'pencilOnly' && (penMode !== false || !useStylusAsPen);

/** How pens and fingers draw, in open viewers and in later ones. */
export const RNPdfcore = {
  setDrawWithFinger: (isFingerDrawing: boolean) => setPenMode(isFingerDrawing),
  setApplePencilMode: (mode: Exclude<PenMode, boolean>) => setPenMode(mode),
  /** The viewer is a web page, and those aren't told the device's own setting. */
  getApplePencilSystem: async (): Promise<boolean | undefined> => undefined,
};
