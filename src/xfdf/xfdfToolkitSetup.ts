import { v4 } from 'uuid';

/** Provided by the app, because this folder must not import the store or services. */
interface XfdfToolkitDependencies {
  /** Empty if no user is signed in. */
  getCurrentEmail(): string | undefined;
  reportError(error: unknown): void;
  randomId(): string;
}

const dependencies: XfdfToolkitDependencies = {
  getCurrentEmail: () => undefined,
  reportError: () => {},
  randomId: () => v4(),
};

/** Called once on app start. */
export function setUpXfdfToolkit(given: Partial<XfdfToolkitDependencies>) {
  Object.assign(dependencies, given);
}

export const getCurrentEmail = () => dependencies.getCurrentEmail();
export const reportToolkitError = (error: unknown) => dependencies.reportError(error);
export const newAnnotationId = () => dependencies.randomId();
