/*
 * Pairs the family names in `FONTS.FAMILY`, plus one icon font, with bundled font files. Styles
 * find a font by the same string, so the keys here come from the constants and aren't typed out
 * again.
 */
import { FONTS } from './fonts';

/**
 * The computed keys below become the values, such as 'Axiforma-Bold', not the constant names. Book
 * and Regular load the same file, so they look alike.
 */
const { FAMILY } = FONTS;

/** Open-source fonts under the names of the licensed ones, which we can't distribute. */
export const fontFiles = {
  'tavix-icon': require('@/assets/fonts/tavix-icon.ttf'),
  [FAMILY.AXIFOMA_BOLD]: require('@expo-google-fonts/plus-jakarta-sans/700Bold/PlusJakartaSans_700Bold.ttf'),
  [FAMILY.AXIFOMA_SEMIBOLD]: require('@expo-google-fonts/plus-jakarta-sans/600SemiBold/PlusJakartaSans_600SemiBold.ttf'),
  [FAMILY.AXIFOMA_MEDIUM]: require('@expo-google-fonts/plus-jakarta-sans/500Medium/PlusJakartaSans_500Medium.ttf'),
  [FAMILY.AXIFOMA_REGULAR]: require('@expo-google-fonts/plus-jakarta-sans/400Regular/PlusJakartaSans_400Regular.ttf'),
  [FAMILY.AXIFOMA_BOOK]: require('@expo-google-fonts/plus-jakarta-sans/400Regular/PlusJakartaSans_400Regular.ttf'),
  [FAMILY.AXIFORMA_ITALIC]: require('@expo-google-fonts/plus-jakarta-sans/400Regular_Italic/PlusJakartaSans_400Regular_Italic.ttf'),
  [FAMILY.ROBOTO_BOLD]: require('@expo-google-fonts/roboto/700Bold/Roboto_700Bold.ttf'),
  [FAMILY.ROBOTO_MEDIUM]: require('@expo-google-fonts/roboto/500Medium/Roboto_500Medium.ttf'),
};
