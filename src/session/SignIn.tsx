import { useRoute } from '@react-navigation/native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { ScrollPage } from '@/ui/components/ScrollPage';
import { ComponentSignIn } from './ComponentSignIn';
import type { SignInParameters } from './tavixAuthService';

/** Route params contain the email address and token if an invitation link opened this screen. */
export function SignIn() {
  const params = useRoute().params as SignInParameters | undefined;
  const { top, bottom } = useSafeAreaInsets();
  return (
    <ScrollPage style={{ paddingTop: top, paddingBottom: bottom }}>
      <ComponentSignIn params={params} />
    </ScrollPage>
  );
}
