/*
 * Puts the sign-in dialogs over the viewer and reopens the document once a signed-out user has
 * signed in. The viewer's `onHandleDocumentOnMyDevice` event opens the dialogs through `signIn`,
 * whose refs are attached here, so the overlay must be mounted for them to appear. The prompt also
 * gets the sheet's ref.
 */
import { useIsFocused } from '@react-navigation/native';
import { useEffect, useRef } from 'react';
import {
  ELEMENT_NAME_CLICK,
  ELEMENT_PURPOSE_CLICK,
  FlowSource,
  TAG_NAME_CLICK,
} from '@/services/tracking/trackingConstants';
import { TrackingEvent } from '@/services/tracking/trackingEvent';
import { ModalAuthen } from '@/session/ModalAuthen';
import { ModalSignInForEnhancedFeature } from '@/session/ModalSignInForEnhancedFeature';
import { getAccessToken } from '@/state/authentication/authenticationSelectors';
import { useAppSelector } from '@/state/storeHooks';
import { reopenDocument } from '../collaboration/reopen';
import type { OpenViewer } from '../session/OpenViewer';
import type { SignInDialogs } from '../session/SignInDialogs';
import type { CreateViewerFeature } from '../session/viewerFeature';

/** Reopens the document after signing in, because the user's permissions may be different. */
function useReopenAfterSignIn(viewer: OpenViewer) {
  const isSignedIn = Boolean(useAppSelector(getAccessToken));
  const isFocused = useIsFocused();
  // Remembers that the user was signed out at some point while the viewer was mounted. Without it,
  // a user who is signed in from the start would have the document reopened by the first run of
  // the effect.
  const wasSignedOut = useRef(false);
  // Depends on focus too: if the sign-in completes while another screen is in front, the reopening
  // waits until the viewer's screen is focused again.
  useEffect(() => {
    if (!isSignedIn) wasSignedOut.current = true;
    else if (wasSignedOut.current && isFocused) void reopenDocument(viewer);
  }, [isSignedIn, isFocused, viewer]);
}

function SignInOffer({ signIn, viewer }: { signIn: SignInDialogs; viewer: OpenViewer }) {
  useReopenAfterSignIn(viewer);
  return (
    <>
      <ModalAuthen ref={signIn.sheet} />
      <ModalSignInForEnhancedFeature ref={signIn.prompt} modalAuthen={signIn.sheet} />
    </>
  );
}

/** Sign-in dialogs for users without an account. */
export const signInOffer: CreateViewerFeature = ({ params, signIn, viewer }) => ({
  overlay: <SignInOffer signIn={signIn} viewer={viewer} />,
  eventHandlers: {
    /** Sent when the user taps the viewer's banner, or a tool that needs an account. */
    onHandleDocumentOnMyDevice() {
      signIn.open();
      void TrackingEvent.logEventClick({
        elementName: ELEMENT_NAME_CLICK.SIGN_IN,
        elementPurpose: ELEMENT_PURPOSE_CLICK.CLICK_SIGN_IN,
        tagName: TAG_NAME_CLICK.BUTTON,
        elementValue: 'Sign in',
        flow: params.fromShareExtension ? FlowSource.OPEN_WITH_TAVIX : FlowSource.DIRECT,
      });
    },
  },
});
