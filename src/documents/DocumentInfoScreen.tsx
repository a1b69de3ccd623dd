import { type ReactNode, useEffect, useState } from 'react';
import { Animated, Image, ScrollView, StyleSheet, View } from 'react-native';
import {
  checkStorageLocation,
  convertMimeTypeToUpperCase,
  convertSize,
  getNameWithoutTypeFile,
} from '@/services/fileNames';
import { TavixLoadingIcon } from '@/ui/components/Loading';
import { TavixHeader } from '@/ui/components/TavixHeader';
import { Text } from '@/ui/components/Text';
import { Icon } from '@/ui/icons/Icon';
import { Colors } from '@/ui/theme/colors';
import { motionTime, nativeDriver } from '@/ui/theme/motion';
import type { PDFInfo } from './documentsApi';
import { formatDay } from './formatDay';
import { useDocumentInfo } from './useDocumentInfo';

interface EntryProps {
  label: string;
  children: ReactNode;
  hasDivider?: boolean;
  isTall?: boolean;
}

const Entry = ({ label, children, hasDivider, isTall }: EntryProps) => (
  <View style={[styles.entry, isTall && styles.tall, hasDivider && styles.divided]}>
    <Text gray style={styles.label}>
      {label}
    </Text>
    <View style={styles.value}>{typeof children === 'string' ? <Text>{children}</Text> : children}</View>
  </View>
);

function locationOf({ organizationName, teamName }: PDFInfo) {
  if (!organizationName) return { name: 'Documents', icon: 'location-personal' } as const;
  return teamName
    ? ({ name: teamName, icon: 'location-team' } as const)
    : ({ name: organizationName, icon: 'location-org' } as const);
}

function Location({ info }: { info: PDFInfo }) {
  const { name, icon } = locationOf(info);
  return (
    <View style={styles.location}>
      <Icon name={icon} color={Colors.PRIMARY} />
      <Text numberOfLines={2} style={styles.place}>
        {name}
      </Text>
    </View>
  );
}

const Facts = ({ info }: { info?: PDFInfo }) => (
  <>
    <Entry label="File Name" isTall>
      {getNameWithoutTypeFile(info?.fileName)}
    </Entry>
    <Entry label="File Type">{info ? convertMimeTypeToUpperCase(info.fileType) : ''}</Entry>
    <Entry label="File Size" hasDivider>
      {info ? convertSize(info.fileSize) : ''}
    </Entry>
    <Entry label="Location">{info && <Location info={info} />}</Entry>
    <Entry label="Creator">{info?.creator ?? ''}</Entry>
    <Entry label="Creation Date" hasDivider>
      {info?.creationDate ? formatDay(info.creationDate) : ''}
    </Entry>
    <Entry label="Modification Date">{info?.modificationDate ? formatDay(info.modificationDate) : ''}</Entry>
    <Entry label="Storage">{info && <Image source={checkStorageLocation(info.storage)} style={styles.logo} />}</Entry>
  </>
);

function FadeIn({ children }: { children: ReactNode }) {
  const [opacity] = useState(() => new Animated.Value(0));
  useEffect(() => {
    Animated.timing(opacity, { toValue: 1, duration: motionTime(150), useNativeDriver: nativeDriver }).start();
  }, [opacity]);
  return <Animated.View style={{ opacity }}>{children}</Animated.View>;
}

export function DocumentInfo({ route }: { route: { params?: { documentId?: string } } }) {
  const { info, isLoading } = useDocumentInfo(route.params?.documentId);
  return (
    <View style={styles.page}>
      <TavixHeader title="File Info" />
      <ScrollView contentContainerStyle={styles.content}>
        {isLoading ? (
          <View style={styles.loading}>
            <TavixLoadingIcon style={styles.loadingIcon} />
          </View>
        ) : (
          <FadeIn>
            <Facts info={info} />
          </FadeIn>
        )}
      </ScrollView>
    </View>
  );
}

const styles = StyleSheet.create({
  page: { flex: 1, backgroundColor: Colors.WHITE },
  content: { paddingHorizontal: 24, paddingTop: 8, paddingBottom: 24 },
  loading: { alignItems: 'center', paddingTop: 16 },
  loadingIcon: { width: 24, height: 24 },
  entry: { flexDirection: 'row', alignItems: 'center', minHeight: 48, paddingVertical: 12 },
  tall: { alignItems: 'flex-start' },
  divided: { borderBottomWidth: 1, borderBottomColor: Colors.NEUTRAL_20 },
  label: { width: '45%' },
  value: { width: '55%' },
  location: { flexDirection: 'row', alignItems: 'center' },
  place: { flexShrink: 1, marginLeft: 8 },
  logo: { width: 23, height: 23 },
});
