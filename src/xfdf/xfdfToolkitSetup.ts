import { v4 } from 'uuid';

/** What the toolkit needs from above; it imports neither store nor services. */
interface XfdfToolkitDependencies {
  /** Empty when nobody is signed in. */
  getCurrentEmail(): string | undefined;
  reportError(error: unknown): void;
  randomId(): string;
}

const dependencies: XfdfToolkitDependencies = {
  getCurrentEmail: () => undefined,
  reportError: () => {},
  randomId: () => v4(),
};

/** Called once at start. */
export function setUpXfdfToolkit(given: Partial<XfdfToolkitDependencies>) {
  Object.assign(dependencies, given);
}

export const getCurrentEmail = () => dependencies.getCurrentEmail();
export const reportToolkitError = (error: unknown) => dependencies.reportError(error);
export const newAnnotationId = () => dependencies.randomId();
