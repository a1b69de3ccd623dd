/*
 * Provides two share screens that differ in a single flag, `isOrg`. Both call `useShareScreen`
 * once and put the result into `ShareContext`, from which the header and the list read it.
 */
import { ShareCard } from './ShareCard';
import { ShareHeader } from './ShareHeader';
import { ShareList } from './ShareList';
import { ShareContext, type ShareParams, useShareScreen } from './useShareScreen';

function ShareScreen({ params, isOrg }: { params: ShareParams; isOrg: boolean }) {
  // Called here and not in the children, so that they share one state, such as the chosen tab and
  // the selection.
  const screen = useShareScreen(params, isOrg);
  return (
    <ShareContext value={screen}>
      <ShareCard>
        <ShareHeader />
        <ShareList />
      </ShareCard>
    </ShareContext>
  );
}

interface ShareDocumentProps {
  route: { params: ShareParams };
}

/** Share screen for personal documents. */
export const ShareDocument = ({ route }: ShareDocumentProps) => <ShareScreen params={route.params} isOrg={false} />;

/** Share screen for documents that belong to a Zurava or team. */
export const ShareDocumentOrg = ({ route }: ShareDocumentProps) => <ShareScreen params={route.params} isOrg />;
