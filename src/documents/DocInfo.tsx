import { ImageWithDefault } from '@/ui/components/ImageWithDefault';
import { ImageAssets } from '@/ui/images/imageAssets';
import { getThumbnail } from './documentAddresses';
import { type Starrable, SummaryCard } from './SummaryCard';

interface DocInfoProps extends Starrable {
  thumbnail?: string;
  name: string;
  /** Formatted for display. */
  lastAccess: string;
}

const size = { width: 48, height: 48, borderRadius: 8 };

export const DocInfo = ({ thumbnail, lastAccess, ...rest }: DocInfoProps) => (
  <SummaryCard
    {...rest}
    detail={`Last opened: ${lastAccess}`}
    image={
      <ImageWithDefault
        source={{ uri: thumbnail ? getThumbnail(thumbnail) : undefined }}
        defaultSource={ImageAssets.THUMBNAIL_PDF}
        style={size}
      />
    }
  />
);
