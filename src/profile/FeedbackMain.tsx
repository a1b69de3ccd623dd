import { useEffect, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Animated, Image, StyleSheet, View } from 'react-native';
import { isTablet } from '@/platform/platformInfo';
import { Button } from '@/ui/components/Button';
import { Text } from '@/ui/components/Text';
import { TextInput } from '@/ui/components/TextInput';
import { ImageAssets } from '@/ui/images/imageAssets';
import { Colors } from '@/ui/theme/colors';
import { animationDuration } from '@/ui/theme/motion';
import { arrEmotion, isPositive, MAX_ATTACHMENTS } from './feedbackRules';
import { ListEmotionItem } from './ListEmotionItem';
import { ListImageItem } from './ListImageItem';
import type { useControlFeedback } from './useControlFeedback';

const BANNER_SIZE = 240;
const BANNER_TOP = 28;
const SLIDE = BANNER_SIZE + BANNER_TOP;

/** Moves the banner up when a rating is selected, to make room for the next question. */
function useSlide(isUp: boolean) {
  const [top] = useState(() => new Animated.Value(isUp ? -SLIDE : 0));
  useEffect(() => {
    const movement = { toValue: isUp ? -SLIDE : 0, duration: animationDuration(500), useNativeDriver: false };
    Animated.timing(top, movement).start();
  }, [top, isUp]);
  return { marginTop: top };
}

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

function Attachments({ arrImage, onPressRemoveImage, openPicker }: FormProps) {
  const { t } = useTranslation();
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
  const slide = useSlide(!!selectedEmotion);
  return (
    <View style={styles.form}>
      <Animated.View style={slide}>
        <Image source={ImageAssets.FEEDBACK_BANNER} style={styles.banner} />
        <Text type="body1_semiBold" center style={styles.question}>
          {t('feedbackMain.howHasYourExperience')}
        </Text>
        <View accessibilityRole="radiogroup" style={styles.faces}>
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

const styles = StyleSheet.create({
  form: { overflow: 'hidden', paddingHorizontal: 24, paddingBottom: 24 },
  banner: { alignSelf: 'center', width: BANNER_SIZE, height: BANNER_SIZE, marginTop: BANNER_TOP },
  question: { marginTop: 16 },
  faces: { flexDirection: 'row', gap: 8, marginTop: 16, paddingHorizontal: isTablet() ? '12%' : 0 },
  caption: { marginVertical: 16 },
  text: { height: 100, paddingVertical: 12 },
  attached: { flexDirection: 'row', justifyContent: 'space-between', marginTop: 16, marginBottom: 8 },
});
