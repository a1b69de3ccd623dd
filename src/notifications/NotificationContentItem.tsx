/*
 * Renders the sentence of one notification, with the names in it in semi-bold.
 * describeNotification returns the sentence in parts: plain strings are output as they are, and
 * objects become nested Text elements, so the whole still wraps as one paragraph.
 */
import { memo } from 'react';
import { useTranslation } from 'react-i18next';
import { getCurrentUserId } from '@/state/authentication/authenticationSelectors';
import type { NotificationData } from '@/state/records';
import { useAppSelector } from '@/state/storeHooks';
import { Text } from '@/ui/components/Text';
import { Colors } from '@/ui/theme/colors';
import { describeNotification } from './notificationTexts';

export const NotificationContentItem = memo(function NotificationContentItem({ data }: { data: NotificationData }) {
  // Re-renders when the language changes, because some sentences are translated.
  useTranslation();
  // Lets the sentence say "you" where the current user is meant.
  const userId = useAppSelector(getCurrentUserId);
  const parts = describeNotification(data, userId);
  // Without a known text, this part of the entry stays blank.
  if (!parts) return null;
  return (
    <Text color={Colors.NEUTRAL_50}>
      {parts.map((part, index) =>
        typeof part === 'string' ? (
          part
        ) : (
          // biome-ignore lint/suspicious/noArrayIndexKey: the parts never change their order
          <Text key={index} type="body2_semiBold">
            {part.name}
          </Text>
        ),
      )}
    </Text>
  );
});
