/** Font families as registered with the platform, and font sizes. */
export const FONTS = {
  FAMILY: {
    AXIFOMA_BOLD: 'Axiforma-Bold',
    AXIFOMA_MEDIUM: 'Axiforma-Medium',
    AXIFOMA_SEMIBOLD: 'Axiforma-SemiBold',
    AXIFOMA_BOOK: 'Axiforma-Book',
    AXIFOMA_REGULAR: 'Axiforma-Regular',
    AXIFORMA_ITALIC: 'Axiforma-Italic',
    ROBOTO_BOLD: 'Roboto-Bold',
    ROBOTO_MEDIUM: 'Roboto-Medium',
  },
  SIZE: {
    size_52: 52,
    size_44: 44,
    h1: 40,
    h2: 32,
    28: 28,
    h3: 24,
    h4: 20,
    h5: 18,
    body1: 16,
    body2: 14,
    caption: 12,
    caption2: 10,
    small: 10,
    small2: 8,
  },
} as const;
