import { Image, StyleSheet } from 'react-native';
import {
  checkStorageLocation,
  convertMimeTypeToUpperCase,
  convertSize,
  getNameWithoutTypeFile,
} from '@/services/fileNames';
import { getPDFInfoApi, type PDFInfo } from './documentsApi';
import { formatDay } from './formatDay';
import { Fact, InfoPage, Place } from './InfoPage';
import { useInfo } from './useInfo';

function locationOf({ organizationName, teamName }: PDFInfo) {
  if (!organizationName) return { name: 'Documents', icon: 'location-personal' } as const;
  return teamName
    ? ({ name: teamName, icon: 'location-team' } as const)
    : ({ name: organizationName, icon: 'location-org' } as const);
}

const Facts = ({ info }: { info?: PDFInfo }) => (
  <>
    <Fact label="File Name" isTall>
      {getNameWithoutTypeFile(info?.fileName)}
    </Fact>
    <Fact label="File Type">{info ? convertMimeTypeToUpperCase(info.fileType) : ''}</Fact>
    <Fact label="File Size" hasDivider>
      {info ? convertSize(info.fileSize) : ''}
    </Fact>
    <Fact label="Location">{info && <Place {...locationOf(info)} />}</Fact>
    <Fact label="Creator">{info?.creator ?? ''}</Fact>
    <Fact label="Creation Date" hasDivider>
      {info?.creationDate ? formatDay(info.creationDate) : ''}
    </Fact>
    <Fact label="Modification Date">{info?.modificationDate ? formatDay(info.modificationDate) : ''}</Fact>
    <Fact label="Storage">{info && <Image source={checkStorageLocation(info.storage)} style={styles.logo} />}</Fact>
  </>
);

export function DocumentInfo({ route }: { route: { params?: { documentId?: string } } }) {
  const { facts, isLoading } = useInfo(getPDFInfoApi, route.params?.documentId);
  return (
    <InfoPage title="File Info" isLoading={isLoading}>
      <Facts info={facts} />
    </InfoPage>
  );
}

const styles = StyleSheet.create({ logo: { width: 23, height: 23 } });
