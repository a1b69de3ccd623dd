import { createRef } from 'react';

type DialogOperations<Handle> = {
  [Name in keyof Handle]: Handle[Name] extends (...args: infer Args) => infer Result
    ? (...args: Args) => Result | undefined
    : never;
};

/**
 * The reference that a mounted dialog fills, and the service by which everybody reaches it. While the dialog isn't
 * mounted, the operations do nothing.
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
 * The answer of a dialog that can be declined, once the caller's own action has run. It fails while the dialog isn't
 * mounted, and after a "no" that has no value.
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
