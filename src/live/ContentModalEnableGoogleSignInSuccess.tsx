/*
 * Builds the alert content that asks the user to log in again with Google and shows the given
 * email in semi-bold.
 */
import { Text } from '@/ui/components/Text';
import { WarningContent } from './WarningContent';

export const renderCustomContentModalEnableGoogleSignInSuccess = (email?: string) => (
  <WarningContent
    title="Log in again"
    text={
      <Text gray>
        Your sign-in method has been changed to Google.{'\n'}Please log in with Google account{' '}
        <Text type="body2_semiBold">{email}</Text> to continue your work.
      </Text>
    }
  />
);
