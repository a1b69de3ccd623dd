/*
 * Lets the user control a document's link: who can open it, what they may do with it, and copying
 * it. The current values are read from the document itself, and a choice is dispatched to the
 * store instead of being kept here. The new value therefore shows up only when the document
 * changes, and the row displays a loading state meanwhile. A file in the cloud drive gets an
 * upload view in place of these controls.
 */
import { useRef, useState } from 'react';
import { ActivityIndicator, Pressable, StyleSheet, View } from 'react-native';
import { isInCloudDrive } from '@/cloud/storeCloudDocument';
import { copyLink } from '@/documents/copyLink';
import { getShareLink } from '@/documents/documentUrls';
import { useRefetchOnReconnect } from '@/documents/useRefetchOnReconnect';
import { ELEMENT_NAME_CLICK, TAG_NAME_CLICK } from '@/services/tracking/trackingConstants';
import { TrackingEvent } from '@/services/tracking/trackingEvent';
import { DocumentLinkType } from '@/state/document/documentEnums';
import { getDocumentPermissionState } from '@/state/document/documentSelectors';
import type { DocumentDetail } from '@/state/document/documentState';
import { readSharingSetting, updateSharingSetting } from '@/state/documentPermission/documentPermissionSlice';
import { useAppDispatch, useAppSelector } from '@/state/storeHooks';
import { Button } from '@/ui/components/Button';
import { ScaleTouchable } from '@/ui/components/ScaleTouchable';
import { Text } from '@/ui/components/Text';
import { Icon } from '@/ui/icons/Icon';
import { Colors } from '@/ui/theme/colors';
import { ChoiceMenu } from './ChoiceMenu';
import { PermissionContainer } from './PermissionContainer';
import { StorageUploadProgress } from './StorageUploadProgress';
import {
  getLinkTypeWithPermission,
  readLinkSetting,
  SHARE_PERMISSION,
  WHO_CAN_OPEN_PDF_OPTIONS,
} from './sharingVocabulary';

interface LinkTypeContainerProps {
  linkType: DocumentLinkType;
  /**
   * Needed for display only: the options for the link type are built from it.
   */
  permission: string;
  /**
   * If undefined, ChoiceMenu decides by itself and uses a popover on tablets.
   */
  asPopover?: boolean;
  onChange: (linkType: DocumentLinkType) => void;
}

function LinkTypeContainer({ linkType, permission, asPopover, onChange }: LinkTypeContainerProps) {
  // The menu is anchored to the label, not to the whole row, so a popover opens beside the text
  // wherever the row was tapped.
  const label = useRef<View>(null);
  const [isOpen, setIsOpen] = useState(false);
  // Replaces the icon with a spinner and the description with "Updating". It comes from the store,
  // so an update started elsewhere can show here too.
  const { loading } = useAppSelector(getDocumentPermissionState);
  // Finds nothing if no option matches the link type, which is why the uses below have question
  // marks.
  const option = getLinkTypeWithPermission(permission).find(({ value }) => value === linkType);
  // The menu gets only values and labels, so it shows no icons. Choosing the current value again
  // closes the menu without sending an update.
  return (
    // A tap anywhere in the row opens the menu. For screen readers and keyboards, only the label is a button.
    <Pressable accessible={false} tabIndex={-1} onPress={() => setIsOpen(true)} style={styles.linkType}>
      <View style={styles.badge}>
        {loading ? <ActivityIndicator size={20} color={Colors.SECONDARY_100} /> : <Icon name={option?.icon} />}
      </View>
      <View style={styles.fill}>
        <ScaleTouchable
          ref={label}
          onPress={() => setIsOpen(true)}
          accessibilityLabel={`Who can open: ${option?.label}`}
          style={styles.label}
        >
          <Text type="body2_medium">{option?.label}</Text>
          <Icon name="basic-dropdown-down" size={16} />
        </ScaleTouchable>
        <Text type="caption" gray accessibilityLiveRegion="polite">
          {loading ? 'Updating' : option?.description}
        </Text>
      </View>
      <ChoiceMenu
        title="Who can open"
        isOpen={isOpen}
        onClose={() => setIsOpen(false)}
        anchor={label}
        align="start"
        asPopover={asPopover}
        choices={WHO_CAN_OPEN_PDF_OPTIONS.map(({ value, label: text }) => ({ value, label: text }))}
        current={linkType}
        onChoose={(value) => value !== linkType && onChange(value)}
      />
    </Pressable>
  );
}

interface LinkSettingsProps {
  document: DocumentDetail;
  asPopover?: boolean;
  /**
   * Taken from the parameter of logEventClick, so the accepted values follow that function.
   */
  purposeOfCopy: Parameters<typeof TrackingEvent.logEventClick>[0]['elementPurpose'];
}

/** Lets the user choose who can open the document by its link, and with which permission. */
function LinkControls({ document, asPopover, purposeOfCopy }: LinkSettingsProps) {
  const dispatch = useAppDispatch();
  const { _id: documentId = '' } = document;
  const { linkType, permission } = readLinkSetting(document.shareSetting);
  // Sends only the setting that was changed, together with the document id. Choosing a permission,
  // for example, dispatches no linkType.
  const change = (chosen: Partial<ReturnType<typeof readLinkSetting>>) =>
    dispatch(updateSharingSetting({ documentId, ...chosen }));
  // The setting may have changed while the device was offline, so it is read again after a
  // reconnect.
  useRefetchOnReconnect(() => dispatch(readSharingSetting({ documentId })));
  const copy = () => {
    // Not awaited. The click is logged whether or not the copying succeeds.
    void copyLink(documentId);
    TrackingEvent.logEventClick({
      elementName: ELEMENT_NAME_CLICK.COPY_LINK,
      elementPurpose: purposeOfCopy,
      tagName: TAG_NAME_CLICK.BUTTON,
      elementValue: 'Copy link',
    });
  };
  // The permission row is shown only if anyone with the link can open the document. For other link
  // types it is hidden, but the permission isn't changed here.
  return (
    <View style={styles.settings}>
      <LinkTypeContainer
        linkType={linkType}
        permission={permission}
        asPopover={asPopover}
        onChange={(chosen) => change({ linkType: chosen })}
      />
      {linkType === DocumentLinkType.Anyone && (
        <>
          <View style={styles.divider} />
          <PermissionContainer
            permission={permission}
            options={SHARE_PERMISSION}
            asPopover={asPopover}
            onChange={(chosen) => change({ permission: chosen })}
          />
        </>
      )}
      <View style={styles.link}>
        <Text selectable numberOfLines={1}>
          {getShareLink(documentId)}
        </Text>
      </View>
      <Button type="secondary" label="Copy link" icon="basic-link" onPress={copy} />
    </View>
  );
}

/** Other users can't open files in the user's cloud drive, so the file is uploaded first. */
export function LinkSettings(props: LinkSettingsProps) {
  const { document } = props;
  // The controls are a component of their own, so their hooks don't run for a file in the cloud
  // drive. Once the document no longer counts as such a file, the next render switches to the
  // controls.
  return isInCloudDrive(document) ? <StorageUploadProgress document={document} /> : <LinkControls {...props} />;
}

/**
 * The badge is a circle, because its radius of 20 is half its size of 40. The label is only as
 * wide as its content, which keeps the start edge of the popover at the text.
 */
const styles = StyleSheet.create({
  fill: { flex: 1 },
  settings: { gap: 16, paddingHorizontal: 24, paddingVertical: 16 },
  linkType: { flexDirection: 'row', gap: 12 },
  badge: {
    width: 40,
    height: 40,
    borderRadius: 20,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: Colors.NEUTRAL_10,
  },
  label: { flexDirection: 'row', alignItems: 'center', alignSelf: 'flex-start', height: 32 },
  divider: { height: 1, backgroundColor: Colors.NEUTRAL_20 },
  link: {
    justifyContent: 'center',
    height: 40,
    paddingHorizontal: 12,
    borderWidth: 1,
    borderRadius: 8,
    borderColor: Colors.NEUTRAL_20,
  },
});
