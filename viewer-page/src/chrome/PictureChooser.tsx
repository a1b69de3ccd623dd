/*
 * Lets the user choose where a picture comes from. A function in the request signal opens the
 * panel and also receives the answer. Choosing a source clears the signal and calls the function
 * once, while closing only clears the signal, so the requester hears nothing.
 */
import type { PickSource } from '../pickFile';
import type { Signal } from '../Signal';
import { Icon } from './Icon';
import type { IconName } from './icons';
import { Panel } from './Panel';
import { useSignal } from './useSignal';

export const pictureSources: { source: PickSource; label: string; icon: IconName }[] = [
  { source: 'camera', label: 'Camera', icon: 'camera' },
  { source: 'library', label: 'Photo library', icon: 'image' },
  { source: 'file', label: 'File', icon: 'file' },
];

/** Asked for by whoever put a function into the signal. */
export function PictureChooser({ request }: { request: Signal<((source: PickSource) => void) | undefined> }) {
  const choose = useSignal(request);
  if (!choose) return null;
  const close = () => {
    request.value = undefined;
  };
  return (
    <Panel label="Add a picture" onClose={close} isLow>
      <div class="panel-body">
        {pictureSources.map(({ source, label, icon }) => (
          <button
            key={source}
            type="button"
            class="menu-entry"
            onClick={() => {
              // Clearing the signal does not affect choose, which this render has already read. In
              // the other order, a new request made by choose would be lost.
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
