/*
 * Drives the upload queue with a fake uploader that never finishes by itself. `start` signs in a
 * user, adds files and keeps the callbacks that the queue hands out for an ID. A test then reports
 * progress, success or failure through these callbacks, and compares the queue's entries and the
 * order in which turns were granted.
 */
import { type UploadCallbacks, UploadQueue } from './uploadQueue';
import type { UploadStackItem } from './uploadStackItem';

const file = (id: string, ownerId = 'me') => ({ id, ownerId, name: `${id}.pdf`, size: 10 }) as UploadStackItem;

function start(...ids: string[]) {
  const running = new Map<string, UploadCallbacks & { cancelled: boolean }>();
  const started: string[] = [];
  const prepared: string[] = [];
  const queue = new UploadQueue(({ id }, callbacks, turn) => {
    // Recorded at once, whereas `started` grows only when the turn resolves. The two lists tell
    // preparing and uploading apart.
    prepared.push(id);
    // A removed or interrupted upload has its turn rejected. Without the empty handler, that would
    // be an unhandled rejection.
    turn.then(
      () => started.push(id),
      () => {},
    );
    // A file that is prepared again after a user switch replaces its earlier record, so
    // `upload(id)` gives the callbacks of the latest attempt.
    running.set(id, { ...callbacks, cancelled: false });
    callbacks.setCancelTokenSource({ cancel: () => Object.assign(running.get(id) ?? {}, { cancelled: true }) });
  });
  // Must come before `add`: the queue starts only files of the current user.
  queue.switchUser('me');
  queue.add(ids.map((id) => file(id)));

  const states = () => queue.getEntries().map((entry) => `${entry.file.id} ${entry.state}`);
  return {
    queue,
    prepared,
    started: async () => {
      // Promise reactions run after the current code, so this waits until granted turns have
      // reached `started`.
      await new Promise(setImmediate);
      return started;
    },
    states,
    upload: (id: string) => running.get(id) as UploadCallbacks & { cancelled: boolean },
  };
}

describe('the upload queue', () => {
  it('uploads one file at a time while it prepares others, and continues after a failure', async () => {
    const { prepared, started, states, upload, queue } = start('a', 'b');
    queue.add([file('c')]);
    expect(await started()).toEqual(['a']);
    expect(prepared).toEqual(['a', 'b', 'c']);

    upload('a').uploadFailure('Network Error');
    upload('b').uploadSuccess({});

    expect(await started()).toEqual(['a', 'b', 'c']);
    expect(states()).toEqual(['a failed', 'b succeeded', 'c uploading']);
  });

  it('uploads each remaining file once if a running and a waiting one are removed', async () => {
    const { started, states, upload, queue } = start('a', 'b', 'c', 'd');
    queue.remove('a');
    expect(upload('a').cancelled).toBe(true);
    // `c` was prepared but still waiting. Its turn is revoked, so it never appears in `started`.
    queue.remove('c');
    queue.add([file('e')]);

    // The cancelled request fails only after the next upload has started.
    upload('a').uploadFailure('canceled');
    upload('b').uploadSuccess({});
    upload('d').uploadSuccess({});

    expect(await started()).toEqual(['a', 'b', 'd', 'e']);
    expect(states()).toEqual(['b succeeded', 'd succeeded', 'e uploading']);
  });

  it.each([
    ['says that a file may have arrived if only the response is missing', 10, /look whether it has arrived/],
    ['shows the error if the upload was interrupted', 5, /Network Error/],
  ])('%s', (_case, loaded, text) => {
    const { upload, queue } = start('a');
    // Both cases fail in the same way, and only the progress differs: 10 of 10 counts as sent, 5
    // of 10 doesn't.
    upload('a').updateProgressBar({ loaded, total: 10 });
    upload('a').uploadFailure('Network Error', 'unanswered');
    expect(queue.getEntries()[0].failure).toMatch(text);
  });

  it('keeps new files when finished ones are cleared', () => {
    const { states, upload, queue } = start('a');
    upload('a').uploadSuccess({});
    queue.add([file('b')]);
    queue.clearFinished();
    expect(states()).toEqual(['b uploading']);
  });

  it('hides the files of a user from the next one, and uploads them when the user returns', async () => {
    const { queue, started, states, upload } = start('a', 'b', 'c');
    // With 10 of 10 sent, `a` survives the switch. `b` has sent nothing, so it is cancelled and
    // waits again.
    upload('a').updateProgressBar({ loaded: 10, total: 10 });
    queue.switchUser('colleague');
    queue.add([file('late'), file('x', 'colleague')]);
    expect(upload('a').cancelled).toBe(false);
    expect(upload('b').cancelled).toBe(true);
    upload('a').uploadSuccess({});
    expect(await started()).toEqual(['a', 'x']);
    expect(states()).toEqual(['x uploading']);

    queue.switchUser('me');
    expect(await started()).toEqual(['a', 'x', 'b']);
    expect(states()).toEqual(['a succeeded', 'b uploading', 'c waiting', 'late waiting']);
  });

  it('retries after signing in only files that failed because the session had ended', async () => {
    const { queue, states, upload } = start('a', 'b');
    upload('a').uploadFailure('Too large', 'forGood');
    upload('b').uploadFailure('Something went wrong', 'signedOut');
    expect(states()).toEqual(['a failed', 'b failed']);
    // Signing out first sets `b` back to waiting and then clears finished entries, so only `a` is
    // dropped.
    queue.switchUser();
    queue.switchUser('me');
    expect(states()).toEqual(['b uploading']);
  });
});
