import type { RefObject } from 'react';
import { copyLink } from '@/documents/copyLink';
import { DocInfo } from '@/documents/DocInfo';
import { formatDay } from '@/documents/formatDay';
import { getNameWithoutTypeFile } from '@/services/fileNames';
import { TrackingEvent } from '@/services/trackingEvent';
import { ELEMENT_NAME_CLICK, ELEMENT_PURPOSE_CLICK, TAG_NAME_CLICK } from '@/services/trackingVocabulary';
import { getCurrentUser } from '@/state/authentication/authenticationSelectors';
import { getDocumentDetailState } from '@/state/document/documentSelectors';
import { useAppSelector } from '@/state/storeHooks';
import { BottomSheet, type BottomSheetHandle } from '@/ui/components/BottomSheet';
import { SelectorItem, type SelectorItemData } from '@/ui/components/SelectorItem';
import { openShareByLink } from './openShareByLink';

interface ModalShareControllerProps {
  modalizeRef: RefObject<BottomSheetHandle | null>;
  showShareSetting: boolean;
  /** The viewer's own ways to the share screen and to another app. */
  handleShare: () => void;
  handleSendACopy: () => void;
}

type Click = Omit<Parameters<typeof TrackingEvent.logEventClick>[0], 'tagName'>;

/** The ways to share the document in the viewer. */
export function ModalShareController({
  modalizeRef,
  showShareSetting,
  handleShare,
  handleSendACopy,
}: ModalShareControllerProps) {
  const { _id = '', name, thumbnail, lastAccess, listUserStar } = useAppSelector(getDocumentDetailState);
  const currentUser = useAppSelector(getCurrentUser);

  const closeAnd = (act: () => void, click: Click) => () => {
    modalizeRef.current?.close();
    act();
    TrackingEvent.logEventClick({ ...click, tagName: TAG_NAME_CLICK.BUTTON });
  };

  const shareByLink: SelectorItemData = {
    title: 'Share by link',
    icon: 'basic-link',
    onPress: closeAnd(openShareByLink, {
      elementName: ELEMENT_NAME_CLICK.SHARE_BY_LINK,
      elementPurpose: ELEMENT_PURPOSE_CLICK.CLICK_SHARE_BY_LINK_FROM_SHARE_SCREEN,
      elementValue: 'Share by link',
    }),
  };
  const copyLinkItem: SelectorItemData = {
    title: 'Copy link',
    icon: 'basic-link',
    onPress: closeAnd(() => copyLink(_id), {
      elementName: ELEMENT_NAME_CLICK.COPY_LINK,
      elementPurpose: ELEMENT_PURPOSE_CLICK.COPY_DOC_LINK_FROM_ACTION_SHEET_VIEWER,
      elementValue: 'Copy link',
    }),
  };
  const choices: SelectorItemData[] = [
    {
      title: 'Invite others to collaborate',
      icon: 'add-user',
      onPress: closeAnd(handleShare, {
        elementName: ELEMENT_NAME_CLICK.SHARE,
        elementPurpose: ELEMENT_PURPOSE_CLICK.SHARE_DOC_FROM_ACTION_SHEET_VIEWER,
        elementValue: 'Share',
      }),
    },
    showShareSetting ? shareByLink : copyLinkItem,
    {
      title: 'Send a copy',
      icon: 'send-a-copy',
      onPress: closeAnd(handleSendACopy, {
        elementName: ELEMENT_NAME_CLICK.SEND_A_COPY,
        elementPurpose: ELEMENT_PURPOSE_CLICK.SEND_A_DOCUMENT_COPY_FROM_VIEWER,
        elementValue: 'Send a copy',
      }),
    },
  ];
  return (
    <BottomSheet ref={modalizeRef} accessibilityLabel="Share">
      <DocInfo
        thumbnail={thumbnail}
        name={getNameWithoutTypeFile(name)}
        lastAccess={formatDay(lastAccess)}
        listUserStar={listUserStar}
        currentUser={currentUser}
      />
      {choices.map((item, index) => (
        <SelectorItem key={item.title} item={item} index={index} />
      ))}
    </BottomSheet>
  );
}
