/*
 * Offers the camera, the photo library and files as sources for a picture. The panel exists only
 * while the request signal holds a function. Pressing a source empties the signal and then calls
 * that function with the source, while closing the panel empties it without a call.
 */
import type { ImageRequest, PickSource } from '../pickFile';
import { Icon } from './Icon';
import type { IconName } from './icons';
import { Panel } from './Panel';
import { useSignal } from './useSignal';

/**
 * PagesPanel lists these same sources in its insert menu.
 */
export const imageSources: { source: PickSource; label: string; icon: IconName }[] = [
  { source: 'camera', label: 'Camera', icon: 'camera' },
  { source: 'library', label: 'Photo library', icon: 'image' },
  { source: 'file', label: 'File', icon: 'file' },
];

export function ImageSourceChooser({ request }: { request: ImageRequest }) {
  const choose = useSignal(request);
  if (!choose) return null;
  const close = () => {
    request.value = undefined;
  };
  return (
    <Panel label="Add a picture" onClose={close} isLow>
      <div class="panel-body">
        {imageSources.map(({ source, label, icon }) => (
          <button
            key={source}
            type="button"
            class="menu-entry"
            onClick={() => {
              // The signal is emptied first, so that a request made during choose is not wiped
              // out.
              close();
              choose(source);
            }}
          >
            <Icon name={icon} /> <span>{label}</span>
          </button>
        ))}
      </div>
    </Panel>
  );
}
