/*
 * Offers the invite step in two stages: first a choice to connect with Google or skip that, then
 * the list of people with a button to invite them. useInviteList decides which stage is shown. The
 * selection itself lives outside these components, as the store's users of the same domain minus
 * the unticked IDs in the context.
 */
import { useContext } from 'react';
import { useTranslation } from 'react-i18next';
import { Image, StyleSheet, View } from 'react-native';
import { getUsersSameDomainState } from '@/state/organization/organizationSelectors';
import { useAppSelector } from '@/state/storeHooks';
import { Button } from '@/ui/components/Button';
import { Text } from '@/ui/components/Text';
import { ImageAssets } from '@/ui/images/imageAssets';
import { Colors } from '@/ui/theme/colors';
import { CreateZuravaSearchList } from './CreateZuravaSearchList';
import { CreateZuravaContext } from './createZuravaContext';
import { selectedInvitees } from './selectedInvitees';
import { useInviteList, useInviteStep } from './useCollaborators';

const GoogleLogo = () => (
  <View style={styles.logoFrame}>
    <Image source={ImageAssets.LOGO_GOOGLE_2} style={styles.logo} resizeMode="contain" />
  </View>
);

/**
 * Takes the result of the parent's useInviteList call as props. Calling the hook again here would
 * give this view an instance of its own, apart from the one that decides which view is shown.
 */
function ConnectView({ connectWithGoogle, skipGoogle }: ReturnType<typeof useInviteList>) {
  const { t } = useTranslation();
  return (
    <>
      <View style={styles.fill}>
        <Text type="h4" accessibilityRole="header">
          {t('searchUserCreateZurava.selectTypeConnect.title')}
        </Text>
        <Text gray style={styles.text}>
          {t('searchUserCreateZurava.selectTypeConnect.content')}
        </Text>
      </View>
      <Button
        customIcon={GoogleLogo}
        label={t('searchUserCreateZurava.button.connectWithGoogle')}
        onPress={connectWithGoogle}
        style={styles.google}
      />
      <Button type="transparent" label={t('searchUserCreateZurava.button.skip')} onPress={skipGoogle} />
    </>
  );
}

function InviteView({ googleEmail }: { googleEmail: string }) {
  const { t } = useTranslation();
  const { userDisable } = useContext(CreateZuravaContext);
  const { invite, skip } = useInviteStep();
  // Derived on each render rather than stored, so it follows both the list and the ticks. Unticked
  // IDs that are no longer on the list don't lower it: people a, b and c with "gone" and "b"
  // unticked give 2.
  const count = selectedInvitees(useAppSelector(getUsersSameDomainState), userDisable).length;
  // For a count of 0 the middle part is an empty string, which the filter below drops, so the
  // joined label has no double space. The button is disabled then, which leaves skipping as the
  // way on.
  const label = [t('searchUserCreateZurava.button.invite'), count || '', t('searchUserCreateZurava.button.people')];
  return (
    <>
      <CreateZuravaSearchList googleEmail={googleEmail} />
      <Button label={label.filter(Boolean).join(' ')} disabled={count === 0} onPress={invite} />
      <Button type="transparent" label={t('searchUserCreateZurava.button.skip')} onPress={skip} />
    </>
  );
}

/** Second step of creating a Zurava: whom to invite. */
export function SearchUserCreateZurava() {
  const list = useInviteList();
  return list.isListShown ? <InviteView googleEmail={list.googleEmail} /> : <ConnectView {...list} />;
}

/**
 * The logo's white frame is 38 high in a button of 40, so a narrow rim of the button's colour can
 * remain around it. Its absolute position keeps it from shifting the label.
 */
const styles = StyleSheet.create({
  fill: { flex: 1 },
  text: { marginTop: 8 },
  google: { height: 40, backgroundColor: Colors.GOOGLE_BUTTON },
  logoFrame: {
    position: 'absolute',
    left: 1,
    width: 38,
    height: 38,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 7,
    backgroundColor: Colors.WHITE,
  },
  logo: { width: 20, height: 20 },
});
