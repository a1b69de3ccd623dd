import { createRef, type RefObject } from 'react';
import type { View } from 'react-native';

export interface MentionPopupOptions {
  /** The field in which the mention is typed. */
  field: RefObject<View | null>;
  onPressYes: (email: string) => void;
}

interface MentionPopupHandle {
  show(options: MentionPopupOptions): void;
  close(): void;
  setCurrentValue(filter: string): void;
}

/** The popup of the panel or dialog that shows; each mounts its own only while it does. */
export const MentionPopupCommentRef = createRef<MentionPopupHandle>();

/** Offers the people who can be mentioned. */
export const MentionPopupService = {
  /** Gives the address of the person picked; never, when the popup closes without a pick. */
  show: (field: MentionPopupOptions['field']) =>
    new Promise<string>((resolve, reject) => {
      if (MentionPopupCommentRef.current) MentionPopupCommentRef.current.show({ field, onPressYes: resolve });
      else reject('NO_REF');
    }),
  close: () => MentionPopupCommentRef.current?.close(),
  /** Looks for people by what was typed after the at sign. */
  setCurrentValue: (filter: string) => MentionPopupCommentRef.current?.setCurrentValue(filter),
};
