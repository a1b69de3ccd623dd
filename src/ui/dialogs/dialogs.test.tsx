/*
 * Tests alerts, questions and toasts together, through their services and a real `PortalHost`, by
 * what is on the screen and by the order in which callbacks run. Time is simulated and moves only
 * through `wait`, which `press` and `open` also use. The portals and the tap guard live in modules
 * and outlast a single test, so each test is followed by enough time for its timers to run out.
 */
import { act, fireEvent, render, screen } from '@testing-library/react-native';
import { AlertService } from '@/services/dialogs/alertService';
import { ConfirmModalService } from '@/services/dialogs/confirmModalService';
import { ToastService } from '@/services/dialogs/toastService';
import { Modal } from '../components/Modal';
import { Text } from '../components/Text';
import { AlertModalProvider } from './AlertModalProvider';
import { ConfirmModal } from './ConfirmModal';
import { closePortals, PortalHost } from './PortalHost';
import { showCopyDialog } from './showCopyDialog';
import { ToastProvider } from './ToastProvider';

/**
 * The name has to start with `mock`, because Jest moves `jest.mock` calls above the other code and
 * rejects factories that use other outside variables. Tests change the object itself, so later
 * `getState` calls see the new value.
 */
const mockApp = { isConnected: true };
jest.mock('@/services/storeAccess', () => ({ getState: () => ({ app: mockApp }) }));
jest.mock('@/state/storeHooks', () => ({ useAppSelector: () => '' }));

/**
 * The async variant also lets promise callbacks run between timers, and `act` applies the
 * resulting state updates.
 */
const wait = (milliseconds: number) => act(() => jest.advanceTimersByTimeAsync(milliseconds));
const press = async (name: string) => {
  fireEvent.press(screen.getByRole('button', { name }));
  await wait(20);
};
/**
 * Doesn't wait for what `show` returns: the promise of a question settles only when it is answered
 * or closed, so the test would hang.
 */
const open = async (show: () => unknown) => {
  await act(async () => {
    show();
  });
  // Until then, the dialog ignores presses, because they may belong to a double tap.
  await wait(500);
};

// Once for all tests, because the clock that `tapGuard` uses must not go back.
beforeAll(() => void jest.useFakeTimers());
afterAll(() => void jest.useRealTimers());
beforeEach(() => {
  mockApp.isConnected = true;
  render(
    <>
      <AlertModalProvider />
      <ConfirmModal />
      <ToastProvider />
      <PortalHost />
    </>,
  );
});
// Covers the whole life of a toast, 3500 ms plus a fade-out of 500 ms.
afterEach(() => wait(4000));

// The second alert sets neither content nor label, so anything left over from the first would
// show.
test('resets an alert to its defaults once the previous one has closed', async () => {
  await open(() => AlertService.show({ title: 'First', content: 'Why', labelButtonNo: 'Understood' }));
  await press('Understood');
  await wait(400);
  await open(() => AlertService.show({ title: 'Second' }));
  expect(screen.queryByText('Why')).toBeNull();
  expect(screen.getByRole('button', { name: 'Ok' })).toBeTruthy();
});

// The second alert opens while the first one's button is still being handled. The wait goes past
// the closing of the first, when a late hide or reset would take the second away.
test('keeps an alert open that the button of the previous one has opened', async () => {
  await open(() => AlertService.show({ title: 'First', onPressNo: () => AlertService.show({ title: 'Second' }) }));
  await press('Ok');
  await wait(400);
  expect(screen.getByText('Second')).toBeTruthy();
});

test('closes alerts, but not questions, when a link opens the app', async () => {
  // The `catch` is needed because a question that ends without a choice rejects.
  await open(() => void ConfirmModalService.show({ title: 'Question' }).catch(() => {}));
  await open(() => AlertService.show({ title: 'Alert' }));
  await open(closePortals);
  expect(screen.queryByText('Alert')).toBeNull();
  expect(screen.getByText('Question')).toBeTruthy();
});

test('opens no dialog while offline, and rejects a question at once', async () => {
  mockApp.isConnected = false;
  await open(() => AlertService.show({ title: 'Alert' }));
  await expect(ConfirmModalService.show({ title: 'Question' })).rejects.toBeUndefined();
  expect(screen.queryByText('Alert')).toBeNull();
  expect(screen.queryByText('Question')).toBeNull();
});

// Fixes the order: the action first, then `onClose`, and the promise last.
test('runs the action of the confirm button, closes, and resolves', async () => {
  const steps: string[] = [];
  await open(() =>
    ConfirmModalService.show({
      title: 'Delete?',
      onPressYes: () => steps.push('yes'),
      onClose: () => steps.push('closed'),
    }).then((answer) => steps.push(answer)),
  );
  await press('Ok');
  expect(steps).toEqual(['yes', 'closed', 'PressedYes']);
});

test('ignores the second of two quick presses', async () => {
  const deleteIt = jest.fn();
  await open(() => ConfirmModalService.show({ title: 'Delete?', onPressYes: deleteIt }));
  // No time passes between this press and the next, as in a double tap.
  fireEvent.press(screen.getByRole('button', { name: 'Ok' }));
  await press('Ok');
  expect(deleteIt).toHaveBeenCalledTimes(1);
});

// Unlike the confirm action, the decline action waits: 20 ms after the press only `onClose` has
// run. The action and the rejection follow within the next 300 ms.
test('runs the decline action after closing, with the state of the checkbox', async () => {
  const steps: unknown[] = [];
  await open(() =>
    ConfirmModalService.show({
      title: 'Delete?',
      labelButtonNo: 'Cancel',
      checkBox: true,
      contentCheckbox: 'Never ask again',
      onPressNo: (isTicked) => steps.push(isTicked),
      onClose: () => steps.push('closed'),
    }).catch(() => steps.push('failed')),
  );
  fireEvent.press(screen.getByRole('checkbox'));
  await press('Cancel');
  expect(steps).toEqual(['closed']);
  await wait(300);
  expect(steps).toEqual(['closed', true, 'failed']);
});

test('rejects a question that is replaced or closed without a choice', async () => {
  const ends: string[] = [];
  await open(() => ConfirmModalService.show({ title: 'First' }).catch(() => ends.push('first')));
  await open(() => ConfirmModalService.show({ title: 'Second' }).catch(() => ends.push('second')));
  // The first question has to end as soon as the second takes its place, or its caller would wait
  // forever.
  expect(ends).toEqual(['first']);
  await open(() => ConfirmModalService.close());
  expect(ends).toEqual(['first', 'second']);
});

// The second question has no content or checkbox of its own. If its options were merged into those
// of the open dialog, both would still be there.
test('shows nothing of the question that another one replaces', async () => {
  await open(() => ConfirmModalService.show({ content: 'Delete it?', checkBox: true, contentCheckbox: 'Always' }));
  fireEvent.press(screen.getByRole('checkbox'));
  await open(() => ConfirmModalService.show({ title: 'Leave?' }));
  expect(screen.queryByText('Delete it?')).toBeNull();
  expect(screen.queryByRole('checkbox')).toBeNull();
});

// The later question must neither replace the text nor get lost: it appears once the first has
// been answered.
test('lets questions wait until the user has copied or discarded text that would be lost', async () => {
  await open(() => showCopyDialog('Typed for an hour'));
  await open(() => ConfirmModalService.show({ title: 'Leave?' }));
  expect(screen.getByText('Typed for an hour')).toBeTruthy();
  await press('Discard');
  await wait(1000);
  expect(screen.getByText('Leave?')).toBeTruthy();
});

// `open` takes 500 ms, and the presses and waits up to the first checks another 620. At 1120 ms
// the fade-out that Undo started is over, while "Failed" still has time left. The last wait leads
// to 4620 ms, past its end at about 4000.
test('hides each toast after its own time, and runs Undo only once', async () => {
  const undo = jest.fn();
  await open(() => {
    ToastService.success({ msg: 'Moved', useUndo: true, onUndo: undo });
    ToastService.error({ msg: 'Failed' });
    ToastService.info({ msg: '' });
  });
  expect(screen.getAllByText(/Moved|Failed/)).toHaveLength(2);
  fireEvent.press(screen.getByText('Undo'));
  await press('Undo');
  await wait(600);
  expect(undo).toHaveBeenCalledTimes(1);
  expect(screen.queryByText('Moved')).toBeNull();
  expect(screen.getByText('Failed')).toBeTruthy();
  await wait(3500);
  expect(screen.queryByText('Failed')).toBeNull();
});

// The dialog is visible on its first render, so it never changes from hidden to visible. Closing
// must still remove it and report that once.
test('closes a dialog completely that was open from the beginning', async () => {
  const onModalHide = jest.fn();
  const draw = (isVisible: boolean) => (
    <>
      <Modal isVisible={isVisible} onModalHide={onModalHide}>
        <Text>News</Text>
      </Modal>
      <PortalHost />
    </>
  );
  screen.rerender(draw(true));
  await wait(400);
  expect(screen.getByText('News')).toBeTruthy();
  screen.rerender(draw(false));
  await wait(400);
  expect(screen.queryByText('News')).toBeNull();
  expect(onModalHide).toHaveBeenCalledTimes(1);
});
