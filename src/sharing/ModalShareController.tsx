/*
 * Shows a bottom sheet with a summary of the document and three choices: invite people, use the
 * link, or send a copy. The middle choice depends on the sharing rules: it is either sharing by
 * link or plain copying of the link. Handlers are built by `choose`, which passes the action to
 * `closeAnd` of the sheet and then logs the click if there is one to log. Inviting and sending a
 * copy are left to the viewer's own handlers.
 */
import { copyLink } from '@/documents/copyLink';
import { DocInfo } from '@/documents/DocInfo';
import { formatDay } from '@/documents/formatDay';
import { getNameWithoutTypeFile } from '@/services/texts/fileNames';
import { ELEMENT_NAME_CLICK, ELEMENT_PURPOSE_CLICK, TAG_NAME_CLICK } from '@/services/tracking/trackingConstants';
import { TrackingEvent } from '@/services/tracking/trackingEvent';
import { getCurrentUser } from '@/state/authentication/authenticationSelectors';
import type { DocumentDetail } from '@/state/document/documentState';
import { useAppSelector } from '@/state/storeHooks';
import { BottomSheet } from '@/ui/components/BottomSheet';
import { SelectorItem, type SelectorItemData } from '@/ui/components/SelectorItem';
import { useChoiceSheet } from '@/ui/components/useChoiceSheet';
import { openShareByLink } from './openShareByLink';
import { useShareView } from './shareView';
import { canShareByLink } from './sharingRules';

interface ModalShareControllerProps {
  /**
   * Supplies the summary at the top, the input for the sharing rules, and the target of both link
   * actions.
   */
  document: DocumentDetail;
  /** Handlers of the viewer: open the share screen, or send a copy to another app. */
  handleShare: () => void;
  handleSendACopy: () => void;
  /**
   * Passed to `useChoiceSheet`, which also provides the props of the sheet.
   */
  onClosed: () => void;
}

/**
 * `tagName` is left out because `choose` adds the same button tag to all clicks.
 */
type Click = Omit<Parameters<typeof TrackingEvent.logEventClick>[0], 'tagName'>;

/** Share menu of the viewer. Closes before the chosen action starts. */
export function ModalShareController({ document, handleShare, handleSendACopy, onClosed }: ModalShareControllerProps) {
  const { sheet, closeAnd } = useChoiceSheet(onClosed);
  const { _id = '', name, thumbnail, lastAccess, listUserStar } = document;
  const currentUser = useAppSelector(getCurrentUser);
  // The rules take a view of the document rather than the document itself, so `useShareView` has
  // to run first, and on each render, as a hook.
  const showShareSetting = canShareByLink(useShareView(document));

  // Calling `choose` during render runs nothing; it returns the handler for a later press. Without
  // `click`, as for "Send a copy", the press isn't logged here.
  const choose = (act: () => void, click?: Click) => () => {
    // The action is handed over instead of being called, so the sheet decides when it starts.
    // Logging doesn't wait for it.
    closeAnd(act);
    if (click) void TrackingEvent.logEventClick({ ...click, tagName: TAG_NAME_CLICK.BUTTON });
  };

  const shareByLink: SelectorItemData = {
    title: 'Share by link',
    icon: 'basic-link',
    onPress: choose(() => openShareByLink(document, { isFromViewer: true }), {
      elementName: ELEMENT_NAME_CLICK.SHARE_BY_LINK,
      elementPurpose: ELEMENT_PURPOSE_CLICK.CLICK_SHARE_BY_LINK_FROM_SHARE_SCREEN,
      elementValue: 'Share by link',
    }),
  };
  const copyLinkItem: SelectorItemData = {
    title: 'Copy link',
    icon: 'basic-link',
    onPress: choose(() => copyLink(_id), {
      elementName: ELEMENT_NAME_CLICK.COPY_LINK,
      elementPurpose: ELEMENT_PURPOSE_CLICK.COPY_DOC_LINK_FROM_ACTION_SHEET_VIEWER,
      elementValue: 'Copy link',
    }),
  };
  // The titles double as React keys, so they must stay distinct. The two link entries never appear
  // together.
  const choices: SelectorItemData[] = [
    {
      title: 'Invite others to collaborate',
      icon: 'add-user',
      onPress: choose(handleShare, {
        elementName: ELEMENT_NAME_CLICK.SHARE,
        elementPurpose: ELEMENT_PURPOSE_CLICK.SHARE_DOC_FROM_ACTION_SHEET_VIEWER,
        elementValue: 'Share',
      }),
    },
    showShareSetting ? shareByLink : copyLinkItem,
    {
      title: 'Send a copy',
      icon: 'send-a-copy',
      onPress: choose(handleSendACopy),
    },
  ];
  return (
    <BottomSheet {...sheet} accessibilityLabel="Share">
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
