/*
 * Shows the sign-in panel as a whole screen, padded so that notches and system bars don't cover
 * it.
 */
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { ScrollPage } from '@/ui/components/ScrollPage';
import { ComponentSignIn } from './ComponentSignIn';

export function SignIn() {
  const { top, bottom } = useSafeAreaInsets();
  return (
    <ScrollPage style={{ paddingTop: top, paddingBottom: bottom }}>
      <ComponentSignIn />
    </ScrollPage>
  );
}
