/*
 * Draws a dialog that asks for an opinion on the app, then for free text, and closes with a
 * thank-you. `useRatingPrompt` supplies the state and the actions, and `ModalRatingPrompt` passes
 * that one result to the parts below, which keep no state of their own. The `mode` picks the view:
 * a mode with an entry in `thanks` shows `Thanks`, `GENERAL` shows the two pictures, and the
 * remaining modes show the text box. Other code opens the dialog through `ModalRatingPromptRef`.
 */
import { useImperativeHandle } from 'react';
import { Image, type ImageSourcePropType, ScrollView, StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { isIOS, isTablet } from '@/platform/platformInfo';
import { ModalRatingPromptRef, ModalRatingPromptType } from '@/services/dialogs/ratingService';
import { Button } from '@/ui/components/Button';
import { Modal } from '@/ui/components/Modal';
import { ScaleTouchable } from '@/ui/components/ScaleTouchable';
import { Text } from '@/ui/components/Text';
import { TextInput } from '@/ui/components/TextInput';
import { useToastsAtTop } from '@/ui/dialogs/useToastsAtTop';
import { Icon } from '@/ui/icons/Icon';
import { ImageAssets } from '@/ui/images/imageAssets';
import { Colors } from '@/ui/theme/colors';
import { useRatingPrompt } from './useRatingPrompt';

const { GENERAL, LIKE, DISLIKE, THANK_LIKE, THANK_DISLIKE } = ModalRatingPromptType;

/**
 * Needs an entry for each mode, because the dialog also reads its accessibility label from here,
 * whichever view is showing.
 */
const titles = {
  [GENERAL]: 'Enjoying Tavix?',
  [LIKE]: 'Thanks for your support!\nAnything we can do better for you?',
  [DISLIKE]: 'We value your feedback!\nAnything we can do better for you?',
  [THANK_LIKE]: 'Thanks for your feedback',
  [THANK_DISLIKE]: 'Thanks for your feedback',
};

/**
 * Doubles as the switch between views: a mode listed here gets the `Thanks` view, so adding a text
 * for `LIKE` would replace its text box.
 */
const thanks: Partial<Record<ModalRatingPromptType, string>> = {
  [THANK_LIKE]: 'We value your feedback and will work on it for further enhancement.',
  [THANK_DISLIKE]: 'We appreciate all feedback.\nThanks for pointing out what we can do better in the future.',
};

type Prompt = ReturnType<typeof useRatingPrompt>;

/**
 * The close button comes first in the tree for both layouts. On a tablet `row-reverse` moves it to
 * the right of the title, and `fill` lets the title take the rest of the row. On a phone the
 * button sits on a line of its own above the title.
 */
function Header({ mode, close }: Prompt) {
  return (
    <View style={isTablet() ? styles.headerOnTablet : styles.header}>
      <ScaleTouchable onPress={close} accessibilityLabel="Close" style={styles.close}>
        <Icon name="basic-close" color={Colors.NEUTRAL_50} />
      </ScaleTouchable>
      <View style={isTablet() && styles.fill}>
        <Text type={mode === GENERAL ? 'h4' : 'body1_semiBold'} center={mode === GENERAL} accessibilityRole="header">
          {titles[mode]}
        </Text>
        {mode === GENERAL && (
          <Text gray center>
            Let us know what you think.
          </Text>
        )}
      </View>
    </View>
  );
}

const Opinion = ({ image, label, onPress }: { image: ImageSourcePropType; label: string; onPress: () => void }) => (
  <ScaleTouchable onPress={onPress} style={styles.opinion}>
    <Image source={image} style={styles.image} />
    <Text type="body2_medium">{label}</Text>
  </ScaleTouchable>
);

function GeneralQuestion({ dislike, like }: Prompt) {
  const { bottom } = useSafeAreaInsets();
  // Phones get 52 of space below the pictures, and iOS adds the safe area on top: with an inset of
  // 34 the margin is 52 + 34 = 86, while an Android phone stays at 52. A tablet shows the card
  // away from the screen's edge and needs neither.
  const below = isTablet() ? 0 : 52 + (isIOS ? bottom : 0);
  return (
    <View style={[styles.opinions, { marginBottom: below }]}>
      <Opinion image={ImageAssets.DISLIKE} label="Needs work" onPress={dislike} />
      <Opinion image={ImageAssets.LIKE} label=" Love it!" onPress={() => void like()} />
    </View>
  );
}

/**
 * Serves both `LIKE` and `DISLIKE`; just the title above it differs. The button stays disabled
 * while the text is empty, so `send` isn't called from here without text.
 */
const TextQuestion = ({ text, setText, send }: Prompt) => (
  <>
    <TextInput
      value={text}
      onChangeText={setText}
      placeholder="Add as much detail as you like"
      isDisplayTitle={false}
      multiline
      maxLength={3000}
      autoCapitalize="sentences"
      autoComplete="off"
      autoCorrect={false}
      wrapperStyle={styles.text}
      style={styles.box}
    />
    <Button label="Send feedback" disabled={!text} onPress={send} />
  </>
);

/**
 * Brings its own title, since `Header` and its close button aren't rendered in these modes. The
 * button calls `hide`, whereas the backdrop and the back button still call `close`.
 */
const Thanks = ({ mode, hide }: Prompt) => (
  <>
    <Image source={ImageAssets.SMILE} style={styles.smile} />
    <Text type="body1_semiBold" center accessibilityRole="header">
      {titles[mode]}
    </Text>
    <Text gray center style={styles.thanks}>
      {thanks[mode]}
    </Text>
    <Button label="Ok" onPress={hide} />
  </>
);

function Question(prompt: Prompt) {
  return (
    <>
      <Header {...prompt} />
      {prompt.mode === GENERAL ? <GeneralQuestion {...prompt} /> : <TextQuestion {...prompt} />}
    </>
  );
}

/** Asks whether the user enjoys the app, and then why. */
export function ModalRatingPrompt() {
  // Call the hook here and hand its result down, so that the title, the text box and the buttons
  // work from the same `mode` and `text`.
  const prompt = useRatingPrompt();
  useToastsAtTop(prompt.isVisible);
  // Without a dependency list the handle is renewed after each render, so callers reach the `show`
  // of the latest one.
  useImperativeHandle(ModalRatingPromptRef, () => ({ show: prompt.show }));
  // The backdrop, the back button and the cross in `Header` share `prompt.close`, so leaving has
  // one path. `keyboardShouldPersistTaps` lets a tap on a button count while the keyboard is open;
  // otherwise the first tap would just dismiss the keyboard.
  return (
    <Modal
      isVisible={prompt.isVisible}
      animationIn="slideInUp"
      animationOut="slideOutDown"
      animationInTiming={150}
      animationOutTiming={150}
      fullscreen
      onBackdropPress={prompt.close}
      onBackButtonPress={prompt.close}
      accessibilityLabel={titles[prompt.mode]}
      style={isTablet() ? styles.onTablet : styles.onPhone}
    >
      <View style={styles.card}>
        <ScrollView keyboardShouldPersistTaps="handled" contentContainerStyle={styles.content}>
          {thanks[prompt.mode] ? <Thanks {...prompt} /> : <Question {...prompt} />}
        </ScrollView>
      </View>
    </Modal>
  );
}

/**
 * The `isTablet()` calls in these styles run once, when the module loads, unlike those in the
 * components, which run on each render.
 */
const styles = StyleSheet.create({
  onTablet: { alignItems: 'center', margin: 24 },
  onPhone: { justifyContent: 'flex-end' },
  card: {
    width: isTablet() ? 480 : '100%',
    maxWidth: '100%',
    maxHeight: '100%',
    backgroundColor: Colors.WHITE,
    ...(isTablet() ? { borderRadius: 8 } : { borderTopLeftRadius: 16, borderTopRightRadius: 16 }),
  },
  content: { padding: 24 },
  header: { marginBottom: 16 },
  headerOnTablet: { flexDirection: 'row-reverse', marginBottom: 16 },
  fill: { flex: 1 },
  close: { alignSelf: isTablet() ? 'flex-start' : 'flex-end' },
  opinions: { flexDirection: 'row', justifyContent: 'center', gap: isTablet() ? 72 : 56, marginTop: 16 },
  opinion: { alignItems: 'center' },
  image: { width: 84, height: 84, marginBottom: 8 },
  box: { marginBottom: 16 },
  text: { height: 100, paddingVertical: 12 },
  smile: { alignSelf: 'center', width: 56, height: 56, marginBottom: 16 },
  thanks: { marginTop: 8, marginBottom: 24 },
});
