import { Alert } from 'react-native';

/** The system's own notice, for the places that know no screen of the app. */
export const showSystemAlert = (title: string, text: string) =>
  Alert.alert(title, text, [{ text: 'OK' }], { cancelable: true });
