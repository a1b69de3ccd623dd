import { ObservableValue } from '@/platform/basics/observableValue';

type PenMode = boolean | 'fingerAndPencil' | 'pencilOnly' | 'systemDefault';

// Global, because the app sets it once for all viewers.
const penMode = new ObservableValue<PenMode>(true);

export const onPenModeChange = penMode.watch;

/**
 * On Android, "Stylus only" (`false`) applies only while "Stylus as Pen" is on. Otherwise, users without a stylus
 * couldn't draw at all.
 */
export const drawsWithFinger = (useStylusAsPen = false) =>
  penMode.get() !== 'pencilOnly' && (penMode.get() !== false || !useStylusAsPen);

/** Sets how pens and fingers draw, for all viewers. */
export const RNPdfcore = {
  setDrawWithFinger: async (isFingerDrawing: boolean) => penMode.set(isFingerDrawing),
  setApplePencilMode: async (mode: Exclude<PenMode, boolean>) => penMode.set(mode),
  /** Web pages can't read this system setting. */
  getApplePencilSystem: async (): Promise<boolean | undefined> => undefined,
};
