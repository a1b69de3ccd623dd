/*
 * Runs the handler that createErrorHandler builds against a session from openSession, and checks
 * how it responds to files that fail to open. Navigation and the alert are stubbed, while the
 * password check and the prompt get their answers test by test. The outcome is read from the
 * viewer's password and from how often the handler went back or showed an alert.
 */
import { AlertService } from '@/services/dialogs/alertService';
import { ModalDecryptService } from '@/services/dialogs/modalDecryptService';
import { DecryptPDF } from '@/services/nativeModules';
import { NavigationService } from '@/state/navigation/navigationService';
import { openSession } from '../../jest/viewerSession';
import { createErrorHandler } from './documentError';
import type { ViewerSession } from './session/ViewerSession';

const goBack = jest.spyOn(NavigationService, 'goBack').mockImplementation();
const isOpen = jest.spyOn(NavigationService, 'isOpen');
const alert = jest.spyOn(AlertService, 'show').mockImplementation();
const test = jest.spyOn(DecryptPDF, 'isPDFRequiredPassword');
const ask = jest.spyOn(ModalDecryptService, 'show');
const pdf = { mimeType: 'application/pdf', signedUrl: 'http://s/a' };

beforeEach(() => {
  // Clearing forgets the recorded calls but keeps the stubbed behaviour, so isOpen has to be set
  // again after a test that leaves it at false.
  jest.clearAllMocks();
  isOpen.mockReturnValue(true);
});

it.each([
  ['the user enters its password', pdf, true, 'secret', undefined, 'secret', 0, 0],
  ['the user has no password', pdf, true, '', undefined, undefined, 1, 0],
  ['it needs no password', pdf, false, '', undefined, '', 0, 0],
  ['the file is damaged', pdf, new Error('PDF CORRUPTED'), '', undefined, undefined, 1, 1],
  ['the given password is wrong', pdf, true, '', 'old', undefined, 1, 0],
  ['it is not a PDF', { ...pdf, mimeType: 'application/msword' }, true, '', undefined, undefined, 1, 1],
])('handles a file that fails to open: %s', async (_case, document, needs, typed, given, password, left, alerts) => {
  if (needs instanceof Error) test.mockRejectedValue(needs);
  else test.mockResolvedValue({ requiredPassword: needs, url: 'file:///a' });
  ask.mockResolvedValue(typed);
  const { session } = await openSession(document);
  session.viewer.password.set(given);
  await createErrorHandler(session)('Unknown error');
  // An undefined expectation means that the password stays as given: 'old' remains 'old'. An empty
  // string is a real result here, set when the file needs no password.
  expect(session.viewer.password.get()).toBe(password ?? given);
  expect([goBack.mock.calls.length, alert.mock.calls.length]).toEqual([left, alerts]);
});

it('reports a file that fails again, but not after it has loaded or closed', async () => {
  test.mockResolvedValue({ requiredPassword: false, url: 'file:///a' });
  const { session } = await openSession(pdf);
  const onDocumentError = createErrorHandler(session);
  await onDocumentError('Unknown error');
  // The first failure ended with an empty password, so this one finds the prompt already answered
  // and gives up with an alert.
  await onDocumentError('Unknown error');
  expect([goBack.mock.calls.length, alert.mock.calls.length]).toEqual([1, 1]);
  session.viewer.hasLoaded = true;
  await onDocumentError('Unknown error');
  session.viewer.hasLoaded = false;
  isOpen.mockReturnValue(false);
  await onDocumentError('Unknown error');
  expect(goBack).toHaveBeenCalledTimes(1);
});

it.each([
  ['has left the document', (session: ViewerSession) => session.end()],
  ['has lost access to it', ({ hasAccessChanged }: ViewerSession) => hasAccessChanged.set(true)],
])('asks for no password if the user %s while the file is checked', async (_case, change) => {
  const { session } = await openSession(pdf);
  // The change happens inside the check, so the handler has to notice it before it acts on
  // requiredPassword.
  test.mockImplementation(async () => {
    change(session);
    return { requiredPassword: true, url: 'file:///a' };
  });
  await createErrorHandler(session)('Unknown error');
  expect([ask.mock.calls.length, goBack.mock.calls.length]).toEqual([0, 0]);
});
