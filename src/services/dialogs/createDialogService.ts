import type { RefCallback } from 'react';

type DialogOperations<Handle> = {
  [Name in keyof Handle]: Handle[Name] extends (...args: infer Args) => infer Result
    ? (...args: Args) => Result | undefined
    : never;
};

/**
 * Returns a ref for the dialog component, a service that calls its methods, and a function that finds the mounted
 * dialog. While there is none, the service does nothing.
 */
export function createDialogService<Handle extends object>(...operations: (keyof Handle)[]) {
  // While a screen closes with an animation, the same dialog of the next screen can already be mounted.
  const mounted: Handle[] = [];
  const dialog: RefCallback<Handle> = (handle) => {
    if (!handle) return;
    mounted.push(handle);
    return () => void mounted.splice(mounted.indexOf(handle), 1);
  };
  const find = () => mounted.at(-1);
  const reach =
    (name: keyof Handle) =>
    (...args: unknown[]) =>
      (find()?.[name] as ((...args: unknown[]) => unknown) | undefined)?.(...args);
  const service = Object.fromEntries(operations.map((name) => [name, reach(name)])) as DialogOperations<Handle>;
  return [dialog, service, find] as const;
}

export interface DialogCallbacks<Answer> {
  onPressYes?: (answer: Answer) => void;
  onPressNo?: () => void;
}

/**
 * Shows a dialog and resolves to the user's answer, after calling the caller's own callback. Rejects if the dialog
 * isn't mounted, or if the user declines and there is no `declined` value.
 */
export const promptUser = <Answer, Options extends DialogCallbacks<Answer>>(
  show: ((options: Options & Required<DialogCallbacks<Answer>>) => void) | undefined,
  options: Options & DialogCallbacks<Answer>,
  declined?: Answer,
): Promise<Answer> =>
  new Promise((resolve, reject) => {
    if (!show) {
      reject('NO_REF');
      return;
    }
    show({
      ...options,
      onPressYes: (answer) => {
        options.onPressYes?.(answer);
        resolve(answer);
      },
      onPressNo: () => {
        options.onPressNo?.();
        if (declined === undefined) reject();
        else resolve(declined);
      },
    });
  });
