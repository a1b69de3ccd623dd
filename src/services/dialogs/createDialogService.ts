import { createRef } from 'react';

type DialogOperations<Handle> = {
  [Name in keyof Handle]: Handle[Name] extends (...args: infer Args) => infer Result
    ? (...args: Args) => Result | undefined
    : never;
};

/**
 * Returns a ref for the dialog component, and a service that calls its methods. While the dialog isn't mounted, the
 * service does nothing.
 */
export function createDialogService<Handle extends object>(...operations: (keyof Handle)[]) {
  const dialog = createRef<Handle>();
  const reach =
    (name: keyof Handle) =>
    (...args: unknown[]) =>
      (dialog.current?.[name] as ((...args: unknown[]) => unknown) | undefined)?.(...args);
  const service = Object.fromEntries(operations.map((name) => [name, reach(name)])) as DialogOperations<Handle>;
  return [dialog, service] as const;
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
