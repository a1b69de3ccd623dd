import { useRoute } from '@react-navigation/native';
import { ScrollView, StyleSheet } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { Colors } from '@/ui/theme/colors';
import { ComponentSignIn } from './ComponentSignIn';
import type { SignInParameters } from './tavixAuthService';

/** Route params contain the email address and token if an invitation link opened this screen. */
export function SignIn() {
  const params = useRoute().params as SignInParameters | undefined;
  const { top, bottom } = useSafeAreaInsets();
  return (
    <ScrollView
      style={styles.page}
      contentContainerStyle={[styles.content, { paddingTop: top, paddingBottom: bottom }]}
      bounces={false}
    >
      <ComponentSignIn params={params} />
    </ScrollView>
  );
}

const styles = StyleSheet.create({
  page: { flex: 1, backgroundColor: Colors.WHITE },
  content: { flexGrow: 1 },
});
