/*
 * Keeps a list of password requests and shows a form for one of them at a time. A request enters
 * through `show` on the ref and leaves when its password is accepted, the user cancels, its signal
 * aborts or the dialog unmounts. The form tests the password against the file itself and reports
 * only a correct one. It is keyed by the file's path, so text typed for one file doesn't carry
 * over to another.
 */
import { useEffect, useEffectEvent, useImperativeHandle, useState } from 'react';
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
    // The button is disabled while the field is empty, but the keyboard's submit key still leads
    // here.
    if (!password) return;
    try {
      // A false result means a wrong password, while a rejected call gets its own text below. The
      // form stays open in both cases, and focusing the field again clears the error.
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
  /** Several files can need a password at once, such as the open document and an upload. The newest comes first. */
  const [requests, setRequests] = useState<DecryptRequest[]>([]);
  const currentScreen = useAppSelector(getCurrentScreenState);
  // Takes the newest request that names the current screen or no screen at all. If A names no
  // screen and a newer B names a screen that isn't current, A is shown, and B stays in the list
  // until its screen becomes current.
  const request = requests.findLast(({ screen }) => !screen || screen === currentScreen);

  // Removes by identity, so two requests for the same path remain separate. The updater form keeps
  // requests that were added since the last render.
  const close = (done: DecryptRequest) => setRequests((open) => open.filter((other) => other !== done));
  // Shared by the Cancel button, an aborted signal and the unmount, so that whoever asked gets an
  // answer in each of these cases.
  const cancel = (done: DecryptRequest) => {
    close(done);
    done.onPressNo?.();
  };
  const show = (added: DecryptRequest) => {
    setRequests((open) => [...open, added]);
    added.signal?.addEventListener('abort', () => cancel(added), { once: true });
    // A signal that is already aborted doesn't fire `abort` again, so the listener alone would
    // leave this request open.
    if (added.signal?.aborted) cancel(added);
  };
  useImperativeHandle(ModalDecryptPDFRef, () => ({ show }));

  // Reads the requests of the latest render. The effect below has no dependencies, so a plain
  // function would see the empty list of the first render at unmount.
  const cancelAll = useEffectEvent(() => requests.forEach(cancel));
  // A sign-out removes the dialog. The files are no longer available then.
  useEffect(() => () => cancelAll(), []);

  return (
    <Modal
      isVisible={!!request}
      fullscreen
      animationInTiming={fadeTime}
      animationOutTiming={fadeTime}
      accessibilityLabel="Password required"
    >
      {request && (
        <PasswordForm
          key={request.pathString}
          request={request}
          onAccepted={(password) => {
            request.onPressYes?.(password);
            close(request);
          }}
          onCancel={() => cancel(request)}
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
