/*
 * Composes the home page from header, document list and team-name tooltip, and runs the hooks for
 * prompts, updates and links beside them. The tooltip is the last child, so it can lie over the
 * other two.
 */
import { memo } from 'react';
import { StyleSheet, View } from 'react-native';
import { useHomeLinks } from '@/links/useHomeLinks';
import { useHandleRatingPrompt } from '@/profile/useHandleRatingPrompt';
import { withTavixHeaderContext } from '@/ui/components/withTavixHeaderContext';
import { Colors } from '@/ui/theme/colors';
import { DocumentList } from './DocumentList';
import { HomeHeader } from './HomeHeader';
import { ToolTipTeamName } from './ToolTipTeamName';
import { useAskNotification } from './useAskNotification';
import { useOptionalUpdate } from './useOptionalUpdate';

/** First screen after sign-in. */
export const Home = withTavixHeaderContext(
  memo(function Home() {
    // The rating hook is evaluated first, because its result holds back the notification prompt.
    useAskNotification(useHandleRatingPrompt());
    useOptionalUpdate();
    useHomeLinks();
    return (
      <View style={styles.page}>
        <HomeHeader />
        <DocumentList />
        <ToolTipTeamName />
      </View>
    );
  }),
);

const styles = StyleSheet.create({ page: { flex: 1, backgroundColor: Colors.WHITE } });
