/*
 * Shows the facts of one document as labelled rows. The document id comes from the route,
 * `useInfo` loads the facts through `getPDFInfoApi`, and `InfoPage` shows a spinner or the rows
 * depending on `isLoading`. The rows accept missing facts, because `facts` may be undefined when
 * they render.
 */
import { Image, StyleSheet } from 'react-native';
import {
  checkStorageLocation,
  convertMimeTypeToUpperCase,
  convertSize,
  getNameWithoutTypeFile,
} from '@/services/texts/fileNames';
import { getPDFInfoApi, type PDFInfo } from './documentsApi';
import { formatDay } from './formatDay';
import { InfoPage, InfoRow, LocationLabel } from './InfoPage';
import { useInfo } from './useInfo';

/**
 * The organization is checked first, so a team name without an organization still gives the
 * personal "Documents". With both names set the team wins: organization "Acme" and team "Design"
 * give "Design" with the team icon.
 */
function locationOf({ organizationName, teamName }: PDFInfo) {
  if (!organizationName) return { name: 'Documents', icon: 'location-personal' } as const;
  return teamName
    ? ({ name: teamName, icon: 'location-team' } as const)
    : ({ name: organizationName, icon: 'location-org' } as const);
}

/**
 * Text values fall back to an empty string and elements are left out while `info` is missing, so
 * the labels keep their places with nothing beside them.
 */
const DocumentInfoRows = ({ info }: { info?: PDFInfo }) => (
  <>
    <InfoRow label="File Name" isTall>
      {getNameWithoutTypeFile(info?.fileName)}
    </InfoRow>
    <InfoRow label="File Type">{info ? convertMimeTypeToUpperCase(info.fileType) : ''}</InfoRow>
    <InfoRow label="File Size" hasDivider>
      {info ? convertSize(info.fileSize) : ''}
    </InfoRow>
    <InfoRow label="Location">{info && <LocationLabel {...locationOf(info)} />}</InfoRow>
    <InfoRow label="Creator">{info?.creator ?? ''}</InfoRow>
    <InfoRow label="Creation Date" hasDivider>
      {formatDay(info?.creationDate)}
    </InfoRow>
    <InfoRow label="Modification Date">{formatDay(info?.modificationDate)}</InfoRow>
    <InfoRow label="Storage">
      {info && <Image source={checkStorageLocation(info.storage)} style={styles.logo} />}
    </InfoRow>
  </>
);

export function DocumentInfo({ route }: { route: { params?: { documentId?: string } } }) {
  const { facts, isLoading } = useInfo(getPDFInfoApi, route.params?.documentId);
  return (
    <InfoPage title="File Info" isLoading={isLoading}>
      <DocumentInfoRows info={facts} />
    </InfoPage>
  );
}

const styles = StyleSheet.create({ logo: { width: 23, height: 23 } });
