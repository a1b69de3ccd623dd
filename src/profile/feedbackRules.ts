import type { ImageSourcePropType } from 'react-native';
import { convertMbToKb } from '@/services/texts/fileNames';
import { i18n } from '@/services/translations/i18n';
import type { FeedbackAttachment } from '@/state/profile/feedbackTriggers';
import { ImageAssets } from '@/ui/images/imageAssets';
import { MAX_FILE_SIZE_UPLOAD_FEEDBACK } from '@/upload/uploadConstants';

export interface FeedbackEmotion {
  id: number;
  /** Also the last part of its translation key. */
  label: string;
  image: ImageSourcePropType;
}

export const arrEmotion: FeedbackEmotion[] = [
  { id: 1, label: 'Very bad', image: ImageAssets.VERY_BAD },
  { id: 2, label: 'Bad', image: ImageAssets.BAD },
  { id: 3, label: 'Not Bad', image: ImageAssets.NOT_BAD },
  { id: 4, label: 'Good', image: ImageAssets.GOOD },
  { id: 5, label: 'Excellent', image: ImageAssets.EXCELLENT },
];

export const isPositive = ({ id }: FeedbackEmotion) => id > 2;

export const MAX_ATTACHMENTS = 5;

const IMAGE_TYPE_ALLOWED_IN_FEEDBACK = ['jpg', 'png', 'jpeg', 'heic'];
const VIDEO_TYPE_ALLOWED_IN_FEEDBACK = ['mp4', 'mov', 'avi'];

export const isImage = ({ extension }: FeedbackAttachment) => IMAGE_TYPE_ALLOWED_IN_FEEDBACK.includes(extension);
export const isVideo = ({ extension }: FeedbackAttachment) => VIDEO_TYPE_ALLOWED_IN_FEEDBACK.includes(extension);

/** Returns an error message, or undefined if the attachment can be sent. */
export function validateAttachment(attachment: FeedbackAttachment) {
  const isLargerThan = (megabytes: number) => attachment.size > convertMbToKb(megabytes);
  if (isImage(attachment)) {
    return isLargerThan(MAX_FILE_SIZE_UPLOAD_FEEDBACK.IMAGE) ? i18n.t('listImageItem.warningImageSize') : undefined;
  }
  if (isVideo(attachment)) {
    return isLargerThan(MAX_FILE_SIZE_UPLOAD_FEEDBACK.VIDEO) ? i18n.t('listImageItem.warningVideoSize') : undefined;
  }
  return `${i18n.t('common.warningFileType')}:\n.jpg, .png, .jpeg, .heic or .mp4, .mov .avi`;
}
