import { useIsFocused, useNavigation } from '@react-navigation/native';
import type { StackNavigationProp } from '@react-navigation/stack';
import { useEffect } from 'react';
import { StyleSheet, View } from 'react-native';
import { afterInteractions } from '@/platform/basics/afterInteractions';
import { getAppLoadingState } from '@/state/app/appSelectors';
import { getCurrentUser, getFetchTokenSuccessState } from '@/state/authentication/authenticationSelectors';
import { RouteName } from '@/state/navigation/routeName';
import { useAppSelector } from '@/state/storeHooks';
import { TavixLoadingIcon } from '@/ui/components/Loading';
import { Colors } from '@/ui/theme/colors';
import { useSwallowBackKey } from '@/ui/useSwallowBackKey';
import type { OnboardingParams } from './createZuravaParams';

/** First onboarding screen, which opens the step that applies to the user. */
export function LoadingZurava() {
  const navigation = useNavigation<StackNavigationProp<OnboardingParams>>();
  const { _id, hasJoinedOrg, isPopularDomain } = useAppSelector(getCurrentUser);
  const isVerified = useAppSelector(getFetchTokenSuccessState);
  const isBusy = useAppSelector(getAppLoadingState);
  // A document that was open before sign-in covers this screen, and would be replaced.
  const isFocused = useIsFocused();
  useSwallowBackKey();

  // The stored user data may be outdated, and an invitation may be adding the user to a Zurava. Wait for both.
  const isDue = Boolean(_id) && !hasJoinedOrg && isVerified && !isBusy && isFocused;
  useEffect(() => {
    if (!isDue) return;
    return afterInteractions(() => {
      if (isPopularDomain) {
        navigation.replace(RouteName.CREATE_ZURAVA, { disableJoin: true, createNewZurava: true });
      } else {
        navigation.replace(RouteName.JOIN_ZURAVA);
      }
    });
  }, [isDue, isPopularDomain, navigation]);

  return (
    <View accessibilityRole="progressbar" accessibilityLabel="Loading" style={styles.page}>
      <TavixLoadingIcon style={styles.icon} />
    </View>
  );
}

const styles = StyleSheet.create({
  page: { flex: 1, alignItems: 'center', justifyContent: 'center', backgroundColor: Colors.WHITE },
  icon: { width: 48, height: 48 },
});
