/*
 * Shows a document's thumbnail, name and last opening in a `SummaryCard`, with a PDF placeholder
 * if there is no thumbnail or it fails to load.
 */
import { useState } from 'react';
import { CoverImage } from '@/platform/screen/CoverImage';
import { ImageAssets } from '@/ui/images/imageAssets';
import { getThumbnail } from './documentUrls';
import { type Starrable, SummaryCard } from './SummaryCard';

interface DocInfoProps extends Starrable {
  thumbnail?: string;
  name: string;
  /** Formatted for display. */
  lastAccess: string;
}

const size = { width: 48, height: 48, borderRadius: 8 };

export function DocInfo({ thumbnail, lastAccess, ...rest }: DocInfoProps) {
  // Holds the thumbnail that failed instead of a flag, so a different one is tried again.
  const [failed, setFailed] = useState<string>();
  const image = thumbnail && thumbnail !== failed ? getThumbnail(thumbnail) : ImageAssets.THUMBNAIL_PDF;
  return (
    <SummaryCard
      {...rest}
      detail={lastAccess && `Last opened: ${lastAccess}`}
      image={<CoverImage source={image} onError={() => setFailed(thumbnail)} style={size} />}
    />
  );
}
