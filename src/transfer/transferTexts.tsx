/*
 * Provides the texts shown around a copy or move: the message for an uncertain copy, the toast
 * after success and the question before a move to another workspace. The wording follows the type
 * and section of the chosen item, and the names come from the level or the Zurava.
 */
import type { DocumentData, OrganizationData } from '@/state/records';
import { Text } from '@/ui/components/Text';
import {
  type DestinationItem,
  isPersonalDestination,
  type Level,
  TargetMoveAndMakeACopyDoc,
  TypeItem,
} from './destinations';

/**
 * Used when no response arrived, because neither success nor failure can be claimed then.
 */
export const COPY_UNCERTAIN_MESSAGE =
  'The connection was lost, and your copy may have been made all the same. Please look for it before you copy again.';

const Name = ({ children }: { children?: string }) => <Text type="body2_medium">{children}</Text>;

/**
 * Two documents moved to the folder "Plans" give "2 documents have been moved to Plans folder".
 * One copied to the team "Design" gives "Document has been copied to Design team in Harbor
 * zurava".
 */
export function customComponentToastMessage(
  { label, typeItem, section }: DestinationItem,
  zurava: OrganizationData | undefined,
  { isMove, count }: { isMove: boolean; count: number },
) {
  const isMyDocuments = typeItem === TypeItem.MY_DOCUMENT;
  // Excludes the folders of a team, which are in the same section.
  const isWholeTeam = section === TargetMoveAndMakeACopyDoc.TEAM && typeItem === TypeItem.TEAM;
  const isInZurava = (isMyDocuments && !!zurava) || isWholeTeam;
  // Empty for teams, whose kind is added with the Zurava below, and for personal documents, whose
  // name already says it.
  const kind = typeItem === TypeItem.FOLDER || typeItem === TypeItem.ZURAVA ? typeItem : '';
  return (
    <Text>
      {count > 1 ? `${count} documents have` : 'Document has'}
      {` been ${isMove ? 'moved' : 'copied'} to `}
      <Name>{isMyDocuments ? 'Personal Documents' : label}</Name> {kind}
      {isInZurava && (
        <>
          {isWholeTeam ? 'team in ' : 'in '}
          <Name>{zurava?.name}</Name> zurava
        </>
      )}
    </Text>
  );
}

interface MoveQuestionProps {
  item: DestinationItem;
  level: Level;
  /**
   * Must contain at least one document, since the first one is read without a check.
   */
  documents: DocumentData[];
}

/** Explains how moving to another workspace changes who can see the documents. */
export function MoveQuestion({ item, level, documents }: MoveQuestionProps) {
  const [{ name }] = documents;
  // A personal destination has no new owner to name and no members who gain access, so both parts
  // are left out.
  const isPersonal = isPersonalDestination(item);
  const newOwner = <Text bold>{level.record?.name}</Text>;
  return (
    <Text center gray>
      {!isPersonal && (
        <>
          Ownership will be transferred to {newOwner} {`${item.typeItem}. `}
        </>
      )}
      Everyone who can see{documents.length > 1 ? ' these ' : ' '}
      <Text bold>{documents.length > 1 ? documents.length : name}</Text>
      {documents.length > 1 ? ' document(s) ' : ' '}
      will lose access to this file until it is shared directly with them.{' '}
      {isPersonal ? 'People' : <>Members of {newOwner} and people</>} who have already been invited keep their access.
    </Text>
  );
}
