/*
 * Renders the feedback form from state that its caller gets from `useControlFeedback`, so the same
 * content works in different containers. At first there are only a banner, a question and a row of
 * faces. Choosing a face slides the banner out at the top and reveals a text field and the
 * attachments. Sending and cancelling are left to the container.
 */
import { useEffect, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Animated, Image, StyleSheet, useWindowDimensions, View } from 'react-native';
import { Button } from '@/ui/components/Button';
import { Text } from '@/ui/components/Text';
import { TextInput } from '@/ui/components/TextInput';
import { ImageAssets } from '@/ui/images/imageAssets';
import { Colors } from '@/ui/theme/colors';
import { animationDuration } from '@/ui/theme/motion';
import { useCheckIsWindowTablet } from '@/ui/useCheckIsWindowTablet';
import { arrEmotion, isPositive, MAX_ATTACHMENTS } from './feedbackRules';
import { ListEmotionItem } from './ListEmotionItem';
import { ListImageItem } from './ListImageItem';
import type { useControlFeedback } from './useControlFeedback';

const BANNER_SIZE = 240;
/**
 * Counts towards the distance of the slide as well, so that the banner disappears together with
 * the margin above it.
 */
const BANNER_TOP = 28;

/** Moves the banner up when a rating is selected, to make room for the next question. */
function useSlide(isUp: boolean, distance: number) {
  // Also the initial value below, so a form that mounts with a rating already selected starts in
  // its final position instead of sliding there.
  const top = isUp ? -distance : 0;
  // The state initializer creates the animated value once. A new one on each render would lose the
  // current position.
  const [marginTop] = useState(() => new Animated.Value(top));
  useEffect(() => {
    // The native driver can't animate layout properties such as `marginTop`, so this has to run in
    // JavaScript.
    const movement = { toValue: top, duration: animationDuration(500), useNativeDriver: false };
    Animated.timing(marginTop, movement).start();
  }, [marginTop, top]);
  return { marginTop };
}

/**
 * Derived from the hook's return type, so that a change there shows up here as a type error.
 * Callers can spread their whole form.
 */
type FormProps = Pick<
  ReturnType<typeof useControlFeedback>,
  | 'selectedEmotion'
  | 'setSelectedEmotion'
  | 'feedbackMsg'
  | 'setFeedbackMsg'
  | 'arrImage'
  | 'onPressRemoveImage'
  | 'openPicker'
>;

/**
 * Offers the picker as a large button while there are no files, as a text link beside the count
 * once there are some, and not at all when `MAX_ATTACHMENTS` is reached. Entries are keyed by
 * `path`, so two attachments must not share one.
 */
function Attachments({ arrImage, onPressRemoveImage, openPicker }: FormProps) {
  const { t } = useTranslation();
  // Includes files that are still uploading or have an error, since they are in `arrImage` too.
  const count = arrImage.length;
  return (
    <>
      <View style={styles.attached}>
        <Text type="body2_medium">
          {t('feedbackMain.attachedFiles')}
          <Text color={Colors.NEUTRAL_50}>{` (${count}/${MAX_ATTACHMENTS})`}</Text>
        </Text>
        {count > 0 && count < MAX_ATTACHMENTS && (
          <Text type="body2_medium" color={Colors.PRIMARY} onPress={() => void openPicker()}>
            {t('feedbackMain.btnChooseFiles')}
          </Text>
        )}
      </View>
      {count === 0 && (
        <Button
          type="secondary"
          icon="attach-file"
          label={t('feedbackMain.btnChooseFiles')}
          onPress={() => void openPicker()}
        />
      )}
      {arrImage.map((item, index) => (
        <ListImageItem key={item.path} item={item} onRemove={() => onPressRemoveImage(index)} />
      ))}
    </>
  );
}

/** Content of the feedback form, used by the screen and by the viewer's sheet. */
export function FeedbackMain(form: FormProps) {
  const { t } = useTranslation();
  const { selectedEmotion, setSelectedEmotion, feedbackMsg, setFeedbackMsg } = form;
  // In low windows, a large banner would push the faces out.
  const side = Math.min(BANNER_SIZE, useWindowDimensions().height * 0.3);
  // In a window 700 high, the banner's side is 210 and the content moves up by 238. From a height
  // of 800, the side stays at 240 and the distance at 268.
  const slide = useSlide(!!selectedEmotion, side + BANNER_TOP);
  const isWide = useCheckIsWindowTablet();
  return (
    <View style={styles.form}>
      <Animated.View style={slide}>
        <Image source={ImageAssets.FEEDBACK_BANNER} style={[styles.banner, { width: side, height: side }]} />
        <Text type="body1_semiBold" center style={styles.question}>
          {t('feedbackMain.howHasYourExperience')}
        </Text>
        <View accessibilityRole="radiogroup" style={[styles.faces, isWide && styles.wideFaces]}>
          {arrEmotion.map((item) => (
            <ListEmotionItem
              key={item.id}
              item={item}
              selectedEmotion={selectedEmotion}
              setSelectedEmotion={setSelectedEmotion}
            />
          ))}
        </View>
      </Animated.View>
      {selectedEmotion && (
        <>
          <Text center style={styles.caption}>
            {t(`feedbackMain.${isPositive(selectedEmotion) ? 'howCanMakeTavixBetter' : 'whatWentWrong'}`)}
          </Text>
          <TextInput
            value={feedbackMsg}
            onChangeText={setFeedbackMsg}
            placeholder={t('feedbackMain.placeholderInput')}
            isDisplayTitle={false}
            multiline
            autoComplete="off"
            autoCorrect={false}
            wrapperStyle={styles.text}
          />
          <Attachments {...form} />
        </>
      )}
    </View>
  );
}

/**
 * `overflow` on the form clips the banner once the negative margin has moved it above the top
 * edge.
 */
const styles = StyleSheet.create({
  form: { overflow: 'hidden', paddingHorizontal: 24, paddingBottom: 24 },
  banner: { alignSelf: 'center', marginTop: BANNER_TOP },
  question: { marginTop: 16 },
  faces: { flexDirection: 'row', marginTop: 16 },
  wideFaces: { paddingHorizontal: '12%' },
  caption: { marginVertical: 16 },
  text: { height: 100, paddingVertical: 12 },
  attached: { flexDirection: 'row', justifyContent: 'space-between', marginTop: 16, marginBottom: 8 },
});
