/*
 * Draws one face of the rating as a radio button. The selection belongs to the parent: a press
 * reports the item, and the new `selectedEmotion` comes back as a prop. Until something is
 * selected, all faces have full opacity; afterwards, the others fade.
 */
import { useTranslation } from 'react-i18next';
import { Image, StyleSheet } from 'react-native';
import { isTablet } from '@/platform/platformInfo';
import { ScaleTouchable } from '@/ui/components/ScaleTouchable';
import { Text } from '@/ui/components/Text';
import type { FeedbackEmotion } from './feedbackRules';

/**
 * Determined once, when the module loads.
 */
const FACE_SIZE = isTablet() ? 52 : 34;

interface Props {
  item: FeedbackEmotion;
  selectedEmotion?: FeedbackEmotion;
  setSelectedEmotion: (emotion: FeedbackEmotion) => void;
}

export function ListEmotionItem({ item, selectedEmotion, setSelectedEmotion }: Props) {
  const { t } = useTranslation();
  // Compares ids, so an equal item from another array or render still counts as selected.
  const isSelected = selectedEmotion?.id === item.id;
  const isFaded = !!selectedEmotion && !isSelected;
  return (
    <ScaleTouchable
      accessibilityRole="radio"
      accessibilityState={{ selected: isSelected }}
      aria-checked={isSelected}
      onPress={() => setSelectedEmotion(item)}
      style={[styles.item, isFaded && styles.faded]}
    >
      <Image source={item.image} resizeMode="contain" style={styles.face} />
      <Text type="caption" center numberOfLines={2}>
        {t(`listEmotionFeedback.${item.label}`)}
      </Text>
    </ScaleTouchable>
  );
}

/**
 * The items share the row equally. In a narrow column, `maxWidth` shrinks the face, and `contain`
 * keeps its proportions.
 */
const styles = StyleSheet.create({
  item: { flex: 1, alignItems: 'center' },
  faded: { opacity: 0.3 },
  face: { width: FACE_SIZE, maxWidth: '85%', height: FACE_SIZE, marginBottom: 4 },
});
