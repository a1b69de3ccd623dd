import { Text } from '@/ui/components/Text';
import { WarningContent } from './WarningContent';

/**
 * Returns a render function rather than an element, so the folder's name is fixed before the alert
 * renders.
 */
export const renderFolderDeleted = (name?: string) => () => (
  <WarningContent
    title="Oops, your access permission has been expired"
    text={
      <Text gray>
        <Text type="body2_semiBold">{name}</Text> folder was deleted.
      </Text>
    }
  />
);
