/*
 * Screen for moving documents to another place. The hook useMoveDocuments holds the selection and
 * the progress, and the shared destination page shows the levels. What this component adds is the
 * wording, which changes with the level, and the loading overlays.
 */
import type { DocumentData } from '@/state/records';
import { Button } from '@/ui/components/Button';
import { Loading } from '@/ui/components/Loading';
import { Text } from '@/ui/components/Text';
import { DestinationPage } from './DestinationPage';
import { ModeMoveAndMakeACopyDoc } from './destinations';
import { useMoveDocuments } from './useMoveDocuments';

const { ZURAVAS, TEAMS } = ModeMoveAndMakeACopyDoc;

export function MoveDocuments({ route }: { route: { params: { documents: DocumentData[] } } }) {
  const { control, loading, isFetching, handlePressMove } = useMoveDocuments(route.params.documents);
  const { level, itemSelected } = control;
  // Since level is a constant, TypeScript carries this check over to the heading below, where
  // level.record can be read without a null check.
  const isInside = level.mode === ZURAVAS || level.mode === TEAMS;
  // Inside a Zurava named Harbor, the heading reads: Select a place inside Harbor zurava that you
  // want to move to. JSX drops the line break after the name, so the space before the last part
  // has to be in the string.
  return (
    <DestinationPage
      control={control}
      isMove
      title="Move Documents"
      personalTitle="Personal"
      heading={
        isInside ? (
          <Text gray>
            Select a place inside <Text type="body2_medium">{level.record.name}</Text>
            {` ${level.mode === TEAMS ? 'team' : 'zurava'} that you want to move to:`}
          </Text>
        ) : (
          <Text gray>Select a place you want to move to:</Text>
        )
      }
      button={<Button label="Move" disabled={!itemSelected} onPress={handlePressMove} />}
    >
      {loading && <Loading useModalWrapper />}
      {isFetching && <Loading useModalWrapper message="Google/Dropbox files need more time to move..." />}
    </DestinationPage>
  );
}
