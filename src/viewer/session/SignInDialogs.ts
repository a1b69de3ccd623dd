import { createRef } from 'react';
import { isSignedIn } from '@/services/storeAccess';
import type { ModalAuthenHandle } from '@/session/ModalAuthen';
import type { ModalSignInForEnhancedFeatureHandle } from '@/session/ModalSignInForEnhancedFeature';

/** Sign-in dialogs over a document that is open without an account. */
export class SignInDialogs {
  readonly sheet = createRef<ModalAuthenHandle>();
  /** Shown for features that need an account. Leads to `sheet`. */
  readonly prompt = createRef<ModalSignInForEnhancedFeatureHandle>();

  constructor(private readonly fromShareExtension?: boolean) {}

  open() {
    this.sheet.current?.open(this.fromShareExtension);
  }

  /** Signed-out users are asked to sign in instead. */
  withAccount = (act?: () => void) => () => {
    if (isSignedIn()) act?.();
    else this.prompt.current?.open();
  };
}
