import { Colors } from '@/ui/theme/colors';

/** What a folder can be coloured with, in the order in which it is offered. Stored as it stands here. */
export const FOLDER_COLORS: readonly string[] = [
  Colors.PRIMARY,
  Colors.OTHER_3,
  Colors.OTHER_2,
  Colors.SECONDARY_80,
  Colors.SECONDARY_60,
  Colors.NEUTRAL_80,
  Colors.NEUTRAL_40,
  Colors.PRIMARY_40,
  Colors.PRIMARY_20,
  Colors.SECONDARY_50,
  Colors.SECONDARY_30,
  Colors.SUCCESS_60,
  Colors.WARNING_50,
  Colors.SUCCESS_50,
  Colors.WARNING_60,
  Colors.OTHER_5,
  Colors.PRIMARY_90,
  Colors.NEUTRAL_20,
  Colors.PRIMARY_70,
  Colors.SECONDARY_100,
];
