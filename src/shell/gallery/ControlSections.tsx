/*
 * Draws the gallery sections for buttons, inputs, choices, people and loading states. Each variant
 * sits in a `Sample` that names it. Inputs and choices are controlled: the section holds the value
 * in local state and passes the setter back to the component, so they react as they would in a
 * real screen. That state is gone once the section unmounts, which happens when the gallery
 * switches tabs.
 */
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { Avatar } from '@/ui/components/Avatar';
import { Button, type ButtonType } from '@/ui/components/Button';
import { CheckBox } from '@/ui/components/CheckBox';
import { Loading, LoadingIcon, LoadingSyncDocument, RefreshLoading, TavixLoadingIcon } from '@/ui/components/Loading';
import { RadioButtonList } from '@/ui/components/RadioButtonList';
import { RedDot } from '@/ui/components/RedDot';
import { SelectorItem } from '@/ui/components/SelectorItem';
import { Skeleton } from '@/ui/components/Skeleton';
import { TabBar } from '@/ui/components/TabBar';
import { Text } from '@/ui/components/Text';
import { TextInput } from '@/ui/components/TextInput';
import { Icon } from '@/ui/icons/Icon';
import { ImageAssets } from '@/ui/images/imageAssets';
import { Colors } from '@/ui/theme/colors';
import { Sample } from './Sample';

/**
 * The type annotation rejects a misspelt name, but it doesn't demand completeness: a type added to
 * `ButtonType` appears in the gallery only after it is listed here.
 */
const buttonTypes: ButtonType[] = ['primary', 'secondary', 'transparent', 'unnoticed', 'borderPrimary', 'border'];

/**
 * The loop covers the plain look of each listed type, and the samples after it vary one feature at
 * a time. Those without a `type` show the button's default. The button with an icon alone has no
 * visible text, so it needs an `accessibilityLabel` for screen readers.
 */
export const ButtonSection = () => (
  <>
    {buttonTypes.map((type) => (
      <Sample key={type} name={type}>
        <Button type={type} label="Upload document" />
      </Sample>
    ))}
    <Sample name="disabled">
      <Button label="Save" disabled />
    </Sample>
    <Sample name="loading">
      <Button label="Save" isLoading />
    </Sample>
    <Sample name="icon before the label">
      <Button type="secondary" label="Add people" icon="add-user" />
    </Sample>
    <Sample name="icon after the label">
      <Button type="secondary" label="Continue" icon="basic-arrow-right" iconRight />
    </Sample>
    <Sample name="icon at the edge">
      <Button label="Sign in" icon="basic-user" iconColor={Colors.WHITE} absoluteIcon />
    </Sample>
    <Sample name="icon alone">
      <Button type="unnoticed" icon="basic-search" accessibilityLabel="Search" style={styles.square} />
    </Sample>
  </>
);

/**
 * Several fields share a value on purpose or by convenience, so typing in one changes another. The
 * error text is a constant and stays whatever is typed.
 */
export function InputSection() {
  // Feeds the floating title, the error sample and the disabled field. Editing either of the first
  // two therefore also shows how the disabled one looks with the new text.
  const [name, setName] = useState('Quarterly report');
  // Shared by the "empty" and "line below" samples: text typed in one fills the other, and
  // clearing it brings both placeholders back.
  const [empty, setEmpty] = useState('');
  const [search, setSearch] = useState('');
  // Starts filled, so the password sample has characters to display from the beginning.
  const [secret, setSecret] = useState('letmein');
  return (
    <>
      <Sample name="floating title">
        <TextInput placeholder="Document name" value={name} onChangeText={setName} clearIcon />
      </Sample>
      <Sample name="empty">
        <TextInput placeholder="E-mail address" value={empty} onChangeText={setEmpty} />
      </Sample>
      <Sample name="label and error">
        <TextInput
          label="Zurava name"
          placeholder="Name"
          value={name}
          onChangeText={setName}
          errorText="This name is taken"
        />
      </Sample>
      <Sample name="search">
        <TextInput
          iconLeft="basic-search"
          placeholder="Search documents"
          isDisplayTitle={false}
          value={search}
          onChangeText={setSearch}
          clearIcon
        />
      </Sample>
      <Sample name="password">
        <TextInput
          password
          icon="basic-eye-close"
          iconLabel="Show password"
          placeholder="Password"
          value={secret}
          onChangeText={setSecret}
        />
      </Sample>
      <Sample name="disabled">
        <TextInput placeholder="Document name" value={name} disabled clearIcon />
      </Sample>
      <Sample name="line below">
        <TextInput
          type="borderBottom"
          isDisplayTitle={false}
          placeholder="Message"
          value={empty}
          onChangeText={setEmpty}
        />
      </Sample>
    </>
  );
}

/**
 * Covers a plain option, one with a description and a disabled one. The values are what
 * `setStorage` receives.
 */
const storages = [
  { value: 's3', label: 'Tavix' },
  { value: 'google', label: 'Google Drive', description: 'Signed in as ada@example.com' },
  { value: 'dropbox', label: 'Dropbox', disabled: true },
];

/**
 * The tab bar compares by value, so the labels can change freely while the initial `filter` has to
 * stay one of these values.
 */
const filters = [
  { value: 'MY_DOCUMENT', label: 'My Documents' },
  { value: 'SHARED_WITH_ME', label: 'Shared with me' },
  { value: 'STARRED', label: 'Starred' },
];

/**
 * Each control has its own state, so the samples don't influence one another. The disabled check
 * box has a fixed value and no handler. Of the menu entries only the switch is interactive here;
 * the others show an icon, an image and the unavailable look.
 */
export function ChoiceSection() {
  const [isTicked, setIsTicked] = useState(true);
  // Has to equal the value of an entry in `storages`, or the list would start without a selected
  // option.
  const [storage, setStorage] = useState('s3');
  const [filter, setFilter] = useState('MY_DOCUMENT');
  // Goes into the menu entry as `switchValue` and comes back through `onSwitch`. Without that
  // round trip the switch would have nothing to keep its new position.
  const [isSynced, setIsSynced] = useState(true);
  return (
    <>
      <Sample name="check box">
        <CheckBox value={isTicked} onChange={setIsTicked} label="Don’t ask again" checkBoxSize={20} />
      </Sample>
      <Sample name="disabled check box">
        <CheckBox value={false} disabled label="Notify everyone" checkBoxSize={20} />
      </Sample>
      <Sample name="radio buttons">
        <RadioButtonList options={storages} value={storage} onChangeValue={setStorage} line />
      </Sample>
      <Sample name="tabs">
        <TabBar data={filters} selectedValue={filter} onChange={setFilter} center showBorderBottomInActive />
      </Sample>
      <Sample name="menu entries">
        <View style={styles.menu}>
          <SelectorItem index={0} item={{ title: 'Rename', icon: 'basic-edit', line: true }} />
          <SelectorItem index={1} item={{ title: 'Google Drive', image: ImageAssets.LOGO_GOOGLE_DRIVE, line: true }} />
          <SelectorItem
            index={2}
            item={{
              title: 'Sync automatically',
              icon: 'basic-recycle-circle',
              canSwitch: true,
              switchValue: isSynced,
              onSwitch: setIsSynced,
              line: true,
            }}
          />
          <SelectorItem index={3} item={{ title: 'Make a copy', icon: 'copy', unavailable: true }} />
        </View>
      </Sample>
    </>
  );
}

/**
 * The names exercise different inputs for initials: two words, an accented capital, an e-mail
 * address and an empty name. They double as React keys, so a name may appear only once, the empty
 * one included. The second red dot overrides its position with `right: -8`, which moves it 8
 * further out beside the text.
 */
export const PersonSection = () => (
  <>
    <Sample name="initials">
      <View style={styles.row}>
        {['Ada Lovelace', 'Grace Hopper', 'Alan Turing', 'Nguyễn Ánh', 'bo@example.com', ''].map((name) => (
          <Avatar key={name} authorName={name} />
        ))}
      </View>
    </Sample>
    <Sample name="team, guest">
      <View style={styles.row}>
        <Avatar isTeam />
        <Avatar isGuest />
      </View>
    </Sample>
    <Sample name="something unseen">
      <View style={styles.row}>
        <View>
          <Icon name="basic-notification" />
          <RedDot size={10} />
        </View>
        <View>
          <Text type="caption">Requests</Text>
          <RedDot containerStyle={{ right: -8 }} />
        </View>
      </View>
    </Sample>
  </>
);

/**
 * The two loading views that carry a message sit in boxes of a fixed height, so that they have a
 * bounded area to fill within the scrolling page. The skeleton imitates a list row: a 56 square
 * with 8 above and below it in a height of 72, then two lines starting at 72, which is 56 plus a
 * gap of 16.
 */
export const LoadingSection = () => (
  <>
    <Sample name="animations">
      <View style={styles.row}>
        <LoadingIcon />
        <TavixLoadingIcon />
        <RefreshLoading />
      </View>
    </Sample>
    <Sample name="over a screen">
      <View style={styles.waiting}>
        <Loading message="Opening the document" />
      </View>
    </Sample>
    <Sample name="synchronising">
      <View style={styles.waiting}>
        <LoadingSyncDocument message="Synchronising" />
      </View>
    </Sample>
    <Sample name="placeholder">
      <Skeleton
        width={327}
        height={72}
        shapes={[
          { x: 0, y: 8, width: 56, height: 56 },
          { x: 72, y: 14, width: 180, height: 18 },
          { x: 72, y: 42, width: 110, height: 14 },
        ]}
      />
    </Sample>
  </>
);

/**
 * `waiting` clips its content with `overflow`, so a loading view can't paint beyond the rounded
 * box. `square` narrows the button that has only an icon.
 */
const styles = StyleSheet.create({
  row: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', gap: 16 },
  square: { width: 48 },
  menu: { borderWidth: 1, borderColor: Colors.NEUTRAL_20, borderRadius: 8 },
  waiting: { height: 160, borderRadius: 8, overflow: 'hidden' },
});
