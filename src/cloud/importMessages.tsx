/*
 * Builds the sentences that tell the user where cloud files are stored before an import and where
 * they went after a move. Both components name a folder and a Zurava, and fall back to the
 * personal area if there is none.
 */
import { Fragment } from 'react';
import { getState } from '@/services/storeAccess';
import type { StoredCloudFile } from '@/state/document/documentSlice';
import { Text } from '@/ui/components/Text';
import { type UploadDestination, zuravaName } from '@/upload/uploadDestination';

/** Shows, for example, "Contracts folder of Harbor & Pine Zurava". */
function Location({ folder, zurava }: { folder?: string; zurava?: string }) {
  // A Zurava without a folder is itself the bold name: "Harbor & Pine Zurava". With neither, the
  // result is "My Documents of Personal Workspace".
  const isNamedZurava = !folder && zurava;
  return (
    <Text>
      <Text bold>{folder || zurava || 'My Documents'}</Text>
      {folder ? ' folder' : isNamedZurava && ' Zurava'}
      {!isNamedZurava && (
        <Text>
          {' of '}
          <Text bold>{zurava || 'Personal Workspace'}</Text>
          {zurava && ' Zurava'}
        </Text>
      )}
    </Text>
  );
}

/** Explains where the chosen files already are, and that importing them again moves them. */
export function ExistingLocations({ known }: { known: StoredCloudFile[] }) {
  // Lists each pair of names once, however many files share it. JSON keeps the two names apart in
  // the key, which joined text might not.
  const locations = new Map(
    known.map(({ folder, organization }) => [
      JSON.stringify([folder?.name, organization?.name]),
      { folder: folder?.name, zurava: organization?.name },
    ]),
  );
  // Counts files, not locations: two files in one folder give a plural sentence with a single
  // location.
  const isSeveral = known.length > 1;
  return (
    <Text center>
      {isSeveral ? 'These files are' : 'This file is'}
      {' currently locating in '}
      {[...locations].map(([key, location], index) => (
        <Fragment key={key}>
          {index > 0 && ', '}
          <Location {...location} />
        </Fragment>
      ))}
      {`. If you wish to upload the file${isSeveral ? 's' : ''} here, it will be moved from the existing location to this place.`}
    </Text>
  );
}

export function MovedTo({ destination, isSeveral }: { destination: UploadDestination; isSeveral: boolean }) {
  const { folder } = getState();
  // If no folder is selected and the destination has none, both ids are undefined and match, but
  // the name stays undefined too.
  const folderName = folder.folderSelected?._id === destination.folderId ? folder.folderSelected?.name : undefined;
  return (
    <Text>
      {isSeveral ? 'Documents have' : 'Document has'}
      {' been moved to '}
      <Text bold>{folderName ?? 'Personal Documents'}</Text>
      {folderName && ' folder'}
      {destination.orgId && (
        <>
          {' in '}
          <Text bold>{zuravaName(destination.orgId)}</Text>
          {' Zurava'}
        </>
      )}
      .
    </Text>
  );
}
