import { useEffect, useImperativeHandle, useState } from 'react';
import { Image, Keyboard, StyleSheet } from 'react-native';
import { type DecryptRequest, ModalDecryptPDFRef } from '@/services/dialogs/modalDecryptService';
import { DecryptPDF } from '@/services/nativeModules';
import { getCurrentScreenState } from '@/state/app/appSelectors';
import { useAppSelector } from '@/state/storeHooks';
import { Button } from '@/ui/components/Button';
import { ContainerModal } from '@/ui/components/ContainerModal';
import { Modal } from '@/ui/components/Modal';
import { Text } from '@/ui/components/Text';
import { TextInput } from '@/ui/components/TextInput';
import { ImageAssets } from '@/ui/images/imageAssets';
import { Colors } from '@/ui/theme/colors';

const fadeTime = 150;

interface PasswordFormProps {
  request: DecryptRequest;
  onAccepted: (password: string) => void;
  onCancel: () => void;
}

function PasswordForm({ request, onAccepted, onCancel }: PasswordFormProps) {
  const [password, setPassword] = useState('');
  const [isMasked, setIsMasked] = useState(true);
  const [errorText, setErrorText] = useState('');

  const submit = async () => {
    if (!password) return;
    try {
      if (await DecryptPDF.decryptPDF(request.pathString, password)) onAccepted(password);
      else setErrorText('Password is incorrect');
    } catch {
      setErrorText('Document authentication error');
    }
  };

  return (
    <ContainerModal>
      <Image source={ImageAssets.TOAST_WARNING} style={styles.picture} />
      <Text type="body1_semiBold" center accessibilityRole="header">
        Password required
      </Text>
      {request.fileName && (
        <Text type="body2_medium" center numberOfLines={2} style={styles.text}>
          {request.fileName}
        </Text>
      )}
      <Text center color={Colors.NEUTRAL_60} style={styles.text}>
        This document is password protected. Please enter the password
      </Text>
      <TextInput
        value={password}
        onChangeText={setPassword}
        onFocus={() => setErrorText('')}
        placeholder="Your password"
        errorText={errorText}
        secureTextEntry={isMasked}
        icon={isMasked ? 'basic-eye-open' : 'basic-eye-close'}
        iconLabel={isMasked ? 'Show password' : 'Hide password'}
        onIconClick={() => setIsMasked(!isMasked)}
        autoFocus
        autoCapitalize="none"
        autoCorrect={false}
        textInputStyle={{ color: Colors.NEUTRAL_40 }}
        style={styles.field}
        onSubmitEditing={() => {
          Keyboard.dismiss();
          void submit();
        }}
      />
      <Button label="Submit" disabled={!password} onPress={submit} style={styles.submit} />
      <Button label="Cancel" type="secondary" onPress={onCancel} />
    </ContainerModal>
  );
}

/** Prompts for the password of a protected PDF until it is correct or the user cancels. */
export function ModalModalDecryptPDF() {
  const [request, setRequest] = useState<DecryptRequest>();
  const currentScreen = useAppSelector(getCurrentScreenState);
  const isCovered = !!request?.screen && request.screen !== currentScreen;
  const close = () => setRequest(undefined);
  useImperativeHandle(ModalDecryptPDFRef, () => ({ show: (given) => setRequest({ ...given }), close }));
  useEffect(() => {
    const signal = request?.signal;
    const withdraw = () => {
      setRequest(undefined);
      request?.onPressNo?.();
    };
    if (signal?.aborted) withdraw();
    signal?.addEventListener('abort', withdraw);
    return () => signal?.removeEventListener('abort', withdraw);
  }, [request]);

  return (
    <Modal
      isVisible={!!request && !isCovered}
      fullscreen
      animationInTiming={fadeTime}
      animationOutTiming={fadeTime}
      accessibilityLabel="Password required"
    >
      {request && (
        <PasswordForm
          request={request}
          onAccepted={(password) => {
            request.onPressYes?.(password);
            close();
          }}
          onCancel={() => {
            close();
            request.onPressNo?.();
          }}
        />
      )}
    </Modal>
  );
}

const styles = StyleSheet.create({
  picture: { alignSelf: 'center', width: 56, height: 56, marginBottom: 24 },
  text: { marginTop: 8 },
  field: { marginVertical: 24 },
  submit: { marginBottom: 16 },
});
