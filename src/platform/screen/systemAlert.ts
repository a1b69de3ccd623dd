import { Alert } from 'react-native';

/** Shows a native alert, for code that runs outside the app's screens. */
export const showSystemAlert = (title: string, text: string) =>
  Alert.alert(title, text, [{ text: 'OK' }], { cancelable: true });
