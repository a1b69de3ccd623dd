import { Colors } from '@/ui/theme/colors';

/** Folder colours in display order. The server stores these exact values. */
export const FOLDER_COLORS: readonly { color: string; name: string }[] = [
  { color: Colors.PRIMARY, name: 'Red' },
  { color: Colors.OTHER_3, name: 'Coral' },
  { color: Colors.OTHER_2, name: 'Peach' },
  { color: Colors.SECONDARY_80, name: 'Teal' },
  { color: Colors.SECONDARY_60, name: 'Sky blue' },
  { color: Colors.NEUTRAL_80, name: 'Slate' },
  { color: Colors.NEUTRAL_40, name: 'Grey' },
  { color: Colors.PRIMARY_40, name: 'Pink' },
  { color: Colors.PRIMARY_20, name: 'Light pink' },
  { color: Colors.SECONDARY_50, name: 'Light blue' },
  { color: Colors.SECONDARY_30, name: 'Pale blue' },
  { color: Colors.SUCCESS_60, name: 'Green' },
  { color: Colors.WARNING_50, name: 'Yellow' },
  { color: Colors.SUCCESS_50, name: 'Mint' },
  { color: Colors.WARNING_60, name: 'Ochre' },
  { color: Colors.OTHER_5, name: 'Navy' },
  { color: Colors.PRIMARY_90, name: 'Maroon' },
  { color: Colors.NEUTRAL_20, name: 'Light grey' },
  { color: Colors.PRIMARY_70, name: 'Crimson' },
  { color: Colors.SECONDARY_100, name: 'Dark teal' },
];
