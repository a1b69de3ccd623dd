/*
 * Lets the user name a copy of a saved file and hands it to useCopyTo3rd for Dropbox or Google
 * Drive. The file's path, name and type come from the route, while the typed name and the chosen
 * folder are local state. For Google Drive, the location row opens a picker, and its choice comes
 * back through a callback into that state. Pressing Copy combines the file, the completed name and
 * the folder id into one call.
 */
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { ModalPickerFiles } from '@/cloud/ModalPickerFiles';
import type { ModalPickerLocation } from '@/cloud/modalPickerService';
import { openGoogleDrive } from '@/cloud/startImport';
import { getNameWithoutTypeFile } from '@/services/texts/fileNames';
import { getFilenameWithExtension } from '@/state/document/fileNameExtension';
import { useGoBack } from '@/state/navigation/useScreenKey';
import { Button } from '@/ui/components/Button';
import { Loading } from '@/ui/components/Loading';
import { ScaleTouchable } from '@/ui/components/ScaleTouchable';
import { ScrollPage } from '@/ui/components/ScrollPage';
import { TavixHeader } from '@/ui/components/TavixHeader';
import { Text } from '@/ui/components/Text';
import { TextInput } from '@/ui/components/TextInput';
import { Icon } from '@/ui/icons/Icon';
import { Colors } from '@/ui/theme/colors';
import { CopyInfo } from './CopyInfo';
import { MakeACopyOption } from './ModalSelectMakeACopy';
import { useCopyTo3rd } from './useCopyTo3rd';

export interface MakeACopyTo3rdParams {
  /** Path of the saved file, including all annotations. */
  path: string;
  /**
   * The screen only tests for Dropbox and treats every other value as Google Drive.
   */
  service: MakeACopyOption;
  /**
   * Name of the original, shown in the text and used for the suggested name.
   */
  name: string;
  /**
   * Needed twice: to complete the typed name with getFilenameWithExtension, and as the type of the
   * copied file.
   */
  mimeType: string;
}

/**
 * Row that shows the current folder. It keeps no state, so a new choice appears only after the
 * parent has stored it and passed it back.
 */
function Location({
  location,
  onChange,
}: {
  location: ModalPickerLocation;
  onChange: (location: ModalPickerLocation) => void;
}) {
  const change = () => openGoogleDrive({ callBack: onChange, onlyFolder: true });
  return (
    <ScaleTouchable
      onPress={change}
      scale={0.99}
      accessibilityLabel={`Location: ${location.name}`}
      style={styles.location}
    >
      <Text type="caption2" bold>
        Location
      </Text>
      <View style={styles.line}>
        <Icon name={location.shared ? 'basic-shared-folder-location' : 'basic-folder-location'} />
        <Text numberOfLines={1} style={styles.fill}>
          {location.name}
        </Text>
        <Text type="body2_medium" color={Colors.PRIMARY}>
          Change
        </Text>
      </View>
    </ScaleTouchable>
  );
}

/**
 * Has no parentId, so copying here passes undefined as the folder id.
 */
const driveRoot: ModalPickerLocation = { name: 'My Drive', shared: false };

/** Lets the user name a copy of the open document for a cloud drive. */
export function MakeACopyTo3rd({ route }: { route: { params: MakeACopyTo3rdParams } }) {
  const { path: uri, service, name, mimeType: type } = route.params;
  const isDropbox = service === MakeACopyOption.Dropbox;
  const { bottom } = useSafeAreaInsets();
  const goBack = useGoBack();
  // Only the first render uses this suggestion. After that the state belongs to the text field,
  // and a changed route name wouldn't overwrite what the user typed.
  const [copyName, setCopyName] = useState(`Copy of ${getNameWithoutTypeFile(name)}`);
  // Dropbox shows no location row, so there the state keeps its initial value and the copy call
  // gets no folder id.
  const [location, setLocation] = useState(driveRoot);
  const { isCopying, copy } = useCopyTo3rd(isDropbox);

  // A choice without a parentId is replaced by driveRoot, so the row then reads My Drive whatever
  // name the picker returned. An empty name both shows the message and disables Copy, so the name
  // passed on is never empty. During copying, the loading overlay gets goBack as its back handler,
  // which leaves the screen.
  return (
    <View style={styles.page}>
      <TavixHeader title="Make a copy" iconLeft="basic-close" right={<CopyInfo />} />
      <ScrollPage style={styles.content}>
        <Text gray>
          {'You are making a copy of '}
          <Text bold>{name}</Text>
          {' to '}
          <Text bold>{isDropbox ? 'Dropbox' : 'Google Drive'}</Text>
          {'.\nChoose a name for this copy:'}
        </Text>
        <TextInput
          placeholder="Name"
          value={copyName}
          onChangeText={setCopyName}
          errorText={copyName ? '' : 'This field is required.'}
          clearIcon
        />
        {!isDropbox && (
          <Location location={location} onChange={(chosen) => setLocation(chosen.parentId ? chosen : driveRoot)} />
        )}
      </ScrollPage>
      <View style={[styles.content, { paddingBottom: bottom + 16 }]}>
        <Button
          label="Copy"
          disabled={!copyName}
          onPress={() => copy({ uri, type, name: getFilenameWithExtension(copyName, type) }, location.parentId)}
        />
        <Button type="secondary" label="Cancel" onPress={goBack} />
      </View>
      {isCopying && <Loading useModalWrapper onBack={goBack} />}
      <ModalPickerFiles />
    </View>
  );
}

const styles = StyleSheet.create({
  page: { flex: 1, backgroundColor: Colors.WHITE },
  fill: { flex: 1 },
  content: { gap: 16, paddingHorizontal: 24, paddingTop: 16 },
  location: { gap: 8, padding: 16, borderRadius: 8, backgroundColor: Colors.NEUTRAL_10 },
  line: { flexDirection: 'row', alignItems: 'center', gap: 8 },
});
