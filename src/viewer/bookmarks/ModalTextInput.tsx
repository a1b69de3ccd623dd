/*
 * Shows a modal with a title, an explanation and a text field, and reports the answer through
 * callbacks. It is visible from the start and keeps the text itself. Both buttons and the
 * keyboard's submit key go through answer, which hides the modal and passes on the result at once.
 */
import { useState } from 'react';
import { StyleSheet } from 'react-native';
import { Button } from '@/ui/components/Button';
import { ContainerModal } from '@/ui/components/ContainerModal';
import { Modal } from '@/ui/components/Modal';
import { Text } from '@/ui/components/Text';
import { TextInput } from '@/ui/components/TextInput';
import { Colors } from '@/ui/theme/colors';

interface TextPromptProps {
  title: string;
  content: string;
  placeholder: string;
  labelYes: string;
  /** Called without a text if the user cancels. */
  onResult: (text?: string) => void;
  /**
   * Called when the modal has been hidden, which is after onResult.
   */
  onClosed: () => void;
}

/** Prompts for a short text. Only its buttons close it. */
export function ModalTextInput({ title, content, placeholder, labelYes, onResult, onClosed }: TextPromptProps) {
  const [isVisible, setIsVisible] = useState(true);
  const [text, setText] = useState('');
  // The text is passed on untrimmed. Confirming an empty field gives an empty string, which
  // callers can tell from the undefined of a cancellation.
  const answer = (given?: string) => {
    setIsVisible(false);
    onResult(given);
  };
  return (
    <Modal isVisible={isVisible} onModalHide={onClosed} accessibilityLabel={title}>
      <ContainerModal>
        <Text type="body1_semiBold" center accessibilityRole="header">
          {title}
        </Text>
        <Text center color={Colors.NEUTRAL_60} style={styles.content}>
          {content}
        </Text>
        <TextInput
          placeholder={placeholder}
          value={text}
          onChangeText={setText}
          onSubmitEditing={() => answer(text)}
          autoFocus
        />
        <Button label={labelYes} onPress={() => answer(text)} style={styles.yes} />
        <Button type="secondary" label="Cancel" onPress={() => answer()} />
      </ContainerModal>
    </Modal>
  );
}

const styles = StyleSheet.create({
  content: { marginTop: 8, marginBottom: 16 },
  yes: { marginTop: 24, marginBottom: 16 },
});
