/*
 * Shows the form for a new Zurava and leaves its values, checks and submission to useSetUpZurava.
 * Every input is controlled: a change goes to the hook, and the new value or error text comes back
 * with the next render. The email domain and the route params decide which optional parts appear,
 * namely the switch for opening the Zurava to the domain and the button for joining one instead.
 */
import { useContext } from 'react';
import { Trans, useTranslation } from 'react-i18next';
import { ScrollView, StyleSheet, Switch, View } from 'react-native';
import { useGoBack } from '@/state/navigation/useScreenKey';
import { OrgSetUpType } from '@/state/organization/organizationEnums';
import { Button } from '@/ui/components/Button';
import { ScaleTouchable } from '@/ui/components/ScaleTouchable';
import { Text } from '@/ui/components/Text';
import { TextInput } from '@/ui/components/TextInput';
import { Colors } from '@/ui/theme/colors';
import { CreateZuravaContext } from './createZuravaContext';
import { useSetUpZurava } from './useSetUpZurava';
import { MAX_ORGANIZATION_NAME_LENGTH } from './validateZuravaName';

/**
 * "as const" keeps each entry a pair of enum value and literal translation key. Without it,
 * destructuring would give both parts the union of the two types.
 */
const purposes = [
  [OrgSetUpType.WORK, 'setUpZurava.work'],
  [OrgSetUpType.PERSONAL, 'setUpZurava.personal'],
  [OrgSetUpType.EDUCATION, 'setUpZurava.education'],
] as const;

interface PurposeProps {
  /**
   * Undefined until the user picks a purpose, in which case no choice is marked.
   */
  chosen?: OrgSetUpType;
  onChoose: (purpose: OrgSetUpType) => void;
}

/**
 * Works as a group of radio buttons without state of its own: a press only reports the purpose,
 * and the mark moves when the parent passes it back as chosen.
 */
function Purposes({ chosen, onChoose }: PurposeProps) {
  const { t } = useTranslation();
  return (
    <View style={styles.purpose}>
      <Text center>{t('setUpZurava.whatWillYouUseTavixFor')}</Text>
      <View style={styles.purposes} accessibilityRole="radiogroup">
        {purposes.map(([purpose, label]) => {
          const isChosen = purpose === chosen;
          return (
            <ScaleTouchable
              key={purpose}
              accessibilityRole="radio"
              aria-checked={isChosen}
              onPress={() => onChoose(purpose)}
              style={[styles.choice, isChosen && styles.chosen]}
            >
              <Text type="body2_medium" color={isChosen ? Colors.WHITE : Colors.NEUTRAL}>
                {t(label)}
              </Text>
            </ScaleTouchable>
          );
        })}
      </View>
    </View>
  );
}

/** First step of creating a Zurava: its name, who can join it, and what it is for. */
export function SetUpZurava() {
  const { t } = useTranslation();
  // LoadingZurava sets disableJoin when it opens this screen in its own place, without the join
  // screen before it.
  const { disableJoin } = useContext(CreateZuravaContext).paramsProps;
  // The hook's next is both the handler and the flag for it: while it is missing, the button is
  // disabled, so an incomplete form can't be submitted from here.
  const form = useSetUpZurava();

  // "Join instead" is plain back navigation, so it only makes sense if the join screen came before
  // this one. That is why the button is hidden for popular domains and with disableJoin.
  const goBack = useGoBack();
  // With taps set to "handled", a purpose or the switch reacts to the first tap even while the
  // keyboard is open. Otherwise that tap would only close the keyboard.
  return (
    <>
      <ScrollView style={styles.form} keyboardShouldPersistTaps="handled" showsVerticalScrollIndicator={false}>
        <Text type="h4" accessibilityRole="header">
          {t('setUpZurava.setUpYourZurava')}
        </Text>
        <TextInput
          label={t('setUpZurava.labelInputCreateZurava')}
          placeholder={t('setUpZurava.placeholderInputCreateZurava')}
          isDisplayTitle={false}
          maxLength={MAX_ORGANIZATION_NAME_LENGTH}
          value={form.name}
          onChangeText={form.changeName}
          errorText={form.fault}
        />
        {!form.isPopularDomain && (
          <View style={styles.opening}>
            <Text style={styles.openingText}>
              <Trans
                i18nKey="setUpZurava.anyoneWithTheDomainCanJoin"
                values={{ domain: form.domain }}
                components={{ textBold: <Text type="body2_semiBold" /> }}
              />
            </Text>
            <Switch
              accessibilityLabel={`Anyone with the ${form.domain} domain can join`}
              value={form.isOpenToDomain}
              onValueChange={form.setIsOpenToDomain}
              trackColor={{ true: Colors.SUCCESS_50, false: Colors.NEUTRAL_30 }}
              thumbColor={Colors.WHITE}
            />
          </View>
        )}
        <Purposes chosen={form.purpose} onChoose={form.setPurpose} />
      </ScrollView>
      <Button label={t('setUpZurava.btnNext')} disabled={!form.next} onPress={form.next} />
      {!form.isPopularDomain && !disableJoin && (
        <Button type="secondary" label={t('setUpZurava.btnJoinZuravaInstead')} onPress={goBack} style={styles.join} />
      )}
    </>
  );
}

/**
 * The three choices share the width equally through flex. The chosen style overrides border and
 * background of choice, so it must come after it in the style array.
 */
const styles = StyleSheet.create({
  form: { flex: 1, marginBottom: 16 },
  opening: { flexDirection: 'row', alignItems: 'center', marginTop: 24 },
  openingText: { flex: 1, marginRight: 16 },
  purpose: { marginTop: 24, padding: 16, borderRadius: 8, borderWidth: 1, borderColor: Colors.NEUTRAL_20 },
  purposes: { flexDirection: 'row', gap: 8, marginTop: 16 },
  choice: {
    flex: 1,
    alignItems: 'center',
    paddingVertical: 12,
    borderRadius: 8,
    borderWidth: 1,
    borderColor: Colors.NEUTRAL_20,
    backgroundColor: Colors.WHITE,
  },
  chosen: { borderColor: Colors.SECONDARY_90, backgroundColor: Colors.SECONDARY_90 },
  join: { marginTop: 16 },
});
