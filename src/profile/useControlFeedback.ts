import { useState } from 'react';
import { pickMedia } from '@/platform/files/mediaPicker';
import type { PickedMedia } from '@/platform/files/mediaPicker.types';
import { isIOS } from '@/platform/platformInfo';
import { getAppVersion } from '@/platform/settings/appVersion';
import { PublicKey } from '@/platform/settings/configuration';
import { AlertService } from '@/services/dialogs/alertService';
import { ConfirmModalService } from '@/services/dialogs/confirmModalService';
import {
  type FeedbackAttachment,
  HUBSPOT_PROPERTY,
  saveHubspotFeedback,
  uploadFeedbackFileToServer,
} from '@/state/profile/feedbackTriggers';
import { useAppDispatch } from '@/state/storeHooks';
import { ImageAssets } from '@/ui/images/imageAssets';
import { type FeedbackEmotion, isPositive, validateAttachment } from './feedbackRules';

const showInvalidAttachment = () =>
  AlertService.show({ title: 'Error', content: 'Invalid image selected!', labelButtonNo: 'Ok' });

function toAttachment({ uri, name, size, mimeType }: PickedMedia): FeedbackAttachment | undefined {
  if (!uri || !size || !mimeType) return undefined;
  const fileName = name || uri.slice(uri.lastIndexOf('/') + 1);
  const extension = fileName.toLowerCase().split('.').at(-1) ?? '';
  return { name: fileName, path: uri, size, type: mimeType, extension, uploaded: false };
}

const showThanks = (emotion: FeedbackEmotion, done: () => void) =>
  ConfirmModalService.show({
    image: ImageAssets.THANKS_FEEDBACK,
    title: 'Thanks for your feedback',
    content: isPositive(emotion)
      ? 'We appreciate the time you took to share your feedback.'
      : 'We appreciate all feedback.\nThanks for pointing out what we can do better in the future.',
    labelButtonYes: 'OK',
    onPressYes: done,
  });

/** State of the feedback form, kept until the screen or sheet unmounts. */
export function useControlFeedback() {
  const dispatch = useAppDispatch();
  const [feedbackMsg, setFeedbackMsg] = useState('');
  const [selectedEmotion, setSelectedEmotion] = useState<FeedbackEmotion>();
  const [arrImage, setArrImage] = useState<FeedbackAttachment[]>([]);

  /** Finds the attachment by path, because the list may have changed in the meantime. */
  const finish = (path: string, result: Partial<FeedbackAttachment>) =>
    setArrImage((list) => list.map((entry) => (entry.path === path ? { ...entry, ...result, uploaded: true } : entry)));

  const add = (attachment: FeedbackAttachment) => {
    const error = validateAttachment(attachment);
    setArrImage((list) => [...list, { ...attachment, error, uploaded: Boolean(error) }]);
    if (error) return;
    dispatch(
      uploadFeedbackFileToServer({
        image: attachment,
        callBackSuccess: (remoteUri) => finish(attachment.path, { remoteUri }),
        callBackFailure: (message) => finish(attachment.path, { error: message }),
      }),
    );
  };

  const openPicker = async () => {
    try {
      const picked = await pickMedia({ withVideos: true });
      if (!picked) return;
      const attachment = toAttachment(picked);
      if (attachment) add(attachment);
      else showInvalidAttachment();
    } catch {
      showInvalidAttachment();
    }
  };

  const sendFeedback = (done: () => void) => {
    if (!selectedEmotion) return;
    const stored = arrImage.flatMap(({ remoteUri }) => remoteUri ?? []);
    const urls = stored.map((key) => `${PublicKey().TAVIX_S3_ATTACHMENTS_URL}/${key}`);
    const sender = `[${isIOS ? 'iOS app' : 'Android'}][${getAppVersion()}]`;
    dispatch(
      saveHubspotFeedback({
        inputScore: { key: HUBSPOT_PROPERTY.TAVIX_MOBILE_FEEDBACK_SCORE, value: String(selectedEmotion.id) },
        inputMsg: { key: HUBSPOT_PROPERTY.TAVIX_MOBILE_FEEDBACK_MSG, value: `${sender}\n${feedbackMsg}` },
        inputAttachments: { key: HUBSPOT_PROPERTY.TAVIX_MOBILE_FEEDBACK_ATTACHMENTS, value: urls.join('\n') },
        inputDate: { key: HUBSPOT_PROPERTY.TAVIX_MOBILE_FEEDBACK_DATE, value: new Date().toUTCString() },
        callBackSuccess: () => void showThanks(selectedEmotion, done),
      }),
    );
  };

  return {
    feedbackMsg,
    setFeedbackMsg,
    selectedEmotion,
    setSelectedEmotion,
    arrImage,
    enableButton: Boolean(selectedEmotion) && arrImage.every(({ uploaded }) => uploaded),
    sendFeedback,
    openPicker,
    onPressRemoveImage: (index: number) => setArrImage((list) => list.filter((_entry, other) => other !== index)),
    resetValue() {
      setFeedbackMsg('');
      setSelectedEmotion(undefined);
      setArrImage([]);
    },
  };
}
