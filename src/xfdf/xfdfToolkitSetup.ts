import { v4 } from 'uuid';

/** What the toolkit needs from above; it imports neither store nor services. */
interface XfdfToolkitSurroundings {
  /** Empty when nobody is signed in. */
  getCurrentEmail(): string | undefined;
  reportError(error: unknown): void;
  randomId(): string;
}

const surroundings: XfdfToolkitSurroundings = {
  getCurrentEmail: () => undefined,
  reportError: () => {},
  randomId: () => v4(),
};

/** Called once at start. */
export function setUpXfdfToolkit(given: Partial<XfdfToolkitSurroundings>) {
  Object.assign(surroundings, given);
}

export const getCurrentEmail = () => surroundings.getCurrentEmail();
export const reportToolkitError = (error: unknown) => surroundings.reportError(error);
export const newAnnotationId = () => surroundings.randomId();
