import { ObservableValue } from '@/platform/observableValue';

type PenMode = boolean | 'fingerAndPencil' | 'pencilOnly' | 'systemDefault';

// The app tells it once, also for viewers that are opened later.
const penMode = new ObservableValue<PenMode>(true);

export const onPenModeChange = penMode.watch;

/** "Stylus only" counts while the stylus acts as a pen: else someone without one couldn't draw at all. */
export const drawsWithFinger = (useStylusAsPen = false) =>
  penMode.get() !== 'pencilOnly' && (penMode.get() !== false || !useStylusAsPen);

/** How pens and fingers draw, in open viewers and in later ones. */
export const RNPdfcore = {
  setDrawWithFinger: async (isFingerDrawing: boolean) => penMode.set(isFingerDrawing),
  setApplePencilMode: async (mode: Exclude<PenMode, boolean>) => penMode.set(mode),
  /** The viewer is a web page, and those aren't told the device's own setting. */
  getApplePencilSystem: async (): Promise<boolean | undefined> => undefined,
};
