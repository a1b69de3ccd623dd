/*
 * Renders a yes/no question that code elsewhere opens through `ModalNotifyUploadToMemberRef`.
 * `show` keeps the caller's callbacks in a ref and the Zurava in state, then makes the modal
 * visible. A button runs `answer`, which calls the matching callback, forgets the callbacks and
 * hides the modal.
 */
import { useImperativeHandle, useRef, useState } from 'react';
import { Image, StyleSheet } from 'react-native';
import type { DialogCallbacks } from '@/services/dialogs/createDialogService';
import { ModalNotifyUploadToMemberRef } from '@/services/dialogs/modalNotifyUploadToMemberService';
import { LocalStorageService, StorageKey } from '@/state/localStorageService';
import type { OrganizationData } from '@/state/records';
import { Button } from '@/ui/components/Button';
import { CheckBox } from '@/ui/components/CheckBox';
import { ContainerModal } from '@/ui/components/ContainerModal';
import { Modal } from '@/ui/components/Modal';
import { Text } from '@/ui/components/Text';
import { ImageAssets } from '@/ui/images/imageAssets';
import { Colors } from '@/ui/theme/colors';

/** In larger Zuravas, only administrators are notified. */
const MAX_NOTIFIED_MEMBERS = 20;

/** Asks whether to notify the members of a Zurava about an upload. Only its buttons close it. */
export function ModalNotifyUploadToMember() {
  // Callbacks of the open question, undefined once it is answered. A ref is enough because nothing
  // rendered depends on them.
  const asked = useRef<DialogCallbacks<boolean>>(undefined);
  const [zurava, setZurava] = useState<OrganizationData>();
  const [isVisible, setIsVisible] = useState(false);
  const [isTicked, setIsTicked] = useState(false);

  // The empty dependency list works because `show` touches only the ref and state setters, which
  // stay the same between renders.
  useImperativeHandle(
    ModalNotifyUploadToMemberRef,
    () => ({
      show({ zurava, ...answers }) {
        // If a second prompt replaces the first, the first counts as declined. Otherwise its upload would wait forever.
        asked.current?.onPressNo?.();
        asked.current = answers;
        setZurava(zurava);
        // A tick left from the previous question must not count for this one.
        setIsTicked(false);
        setIsVisible(true);
      },
    }),
    [],
  );

  const answer = (isYes: boolean) => {
    if (isYes) asked.current?.onPressYes?.(true);
    else asked.current?.onPressNo?.();
    // With the callbacks gone, a second tap during the closing animation reaches nobody, and the
    // next `show` has no old question to decline.
    asked.current = undefined;
    // `zurava` stays set, so the text keeps its name while the modal fades out.
    setIsVisible(false);
    // The tick is stored only together with a Yes. With a No it is discarded.
    if (isYes && isTicked) LocalStorageService.save(StorageKey.notifyUploadOrg, true);
  };

  // Exactly 20 members still counts as small, and so does a missing count, which is taken as 0.
  // This only picks the wording: the callbacks don't receive it.
  const isSmall = (zurava?.totalMember ?? 0) <= MAX_NOTIFIED_MEMBERS;
  return (
    <Modal
      isVisible={isVisible}
      fullscreen
      animationInTiming={150}
      animationOutTiming={150}
      accessibilityLabel="Notify"
    >
      <ContainerModal>
        <Image source={ImageAssets.TOAST_INFO} style={styles.picture} />
        <Text type="body1" center>
          Notify
        </Text>
        <Text center style={styles.question}>
          {isSmall ? 'Do you want to notify everyone in ' : 'Do you want to notify Zurava Owner and Admin in '}
          <Text bold>{zurava?.name}</Text>
          {' about your upload? This document will be saved at Tavix Storage.'}
        </Text>
        <CheckBox
          value={isTicked}
          onChange={setIsTicked}
          label="Do not show again"
          checkBoxSize={20}
          iconSize={20}
          style={styles.checkBox}
        />
        <Button label="Yes" onPress={() => answer(true)} />
        <Button type="secondary" label="No" onPress={() => answer(false)} style={styles.no} />
      </ContainerModal>
    </Modal>
  );
}

const styles = StyleSheet.create({
  picture: { width: 56, height: 56, alignSelf: 'center', marginBottom: 26 },
  question: { marginTop: 8 },
  checkBox: { marginVertical: 24, padding: 12, backgroundColor: Colors.SECONDARY_OPACITY(0.7) },
  no: { marginTop: 16 },
});
