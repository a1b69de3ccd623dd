/*
 * Builds the profile settings page that the app shows in a web view or a frame. The page holds
 * either the two forms or, when `messages` are given, buttons that answer the app. Its script
 * submits a form in the background, swaps `main` for the one in the answer, and then posts the
 * `tells` of that new `main`, if it has one. An answer therefore needs a `main` element even when
 * it reports a mistake; without one, the page reloads.
 */
import type { Person } from '../database/records';
import { escaped, pageStyle } from './pageStyle';

/** Messages that this page posts to the app. */
export type Message = 'stayLoggedIn' | 'logoutSuccess' | 'deleteAccountSuccess';

/**
 * The record type demands a label for each message, so adding a message without one doesn't
 * compile.
 */
const labels: Record<Message, string> = {
  stayLoggedIn: 'Stay signed in',
  logoutSuccess: 'Sign out',
  deleteAccountSuccess: 'Ok',
};

const field = (label: string, name: string, autocomplete: string) =>
  `<label>${label}<input name="${name}" type="password" autocomplete="${autocomplete}" required></label>`;

/**
 * Both forms go to the same address, and the value of the pressed button, `password` or `delete`,
 * tells them apart. Since the buttons are named `action`, `form.action` would return the button,
 * which is why the script reads the address with `getAttribute`. The hidden `flow` proves again on
 * each submission whose page this is.
 */
const forms = (flow: string) => `
  <form method="post" action="/profile-settings?ref=mobile">
    <h2>Change password</h2>
    <input type="hidden" name="flow" value="${escaped(flow)}">
    ${field('Current password', 'password', 'current-password')}
    ${field('New password', 'newPassword', 'new-password')}
    <button name="action" value="password">Change password</button>
  </form>
  <form method="post" action="/profile-settings?ref=mobile">
    <h2>Deactivate account</h2>
    <input type="hidden" name="flow" value="${escaped(flow)}">
    ${field('Password', 'password', 'current-password')}
    <button class="danger" name="action" value="delete">Deactivate account</button>
  </form>`;

/**
 * The first message gets the prominent button and later ones a quiet style, so their order
 * matters.
 */
const answers = (messages: Message[]) =>
  messages
    .map(
      (message, index) =>
        `<button${index ? ' class="quiet"' : ''} data-message="${message}">${labels[message]}</button>`,
    )
    .join('');

/**
 * `tells` is posted to the app right after the form is submitted, in case the user closes the page without pressing a
 * button.
 */
export const profilePage = (
  person: Person,
  flow: string,
  { notice = '', messages = [], tells = '' }: { notice?: string; messages?: Message[]; tells?: Message | '' } = {},
) => `<!doctype html>
<html lang="en"><meta charset="utf-8"><link rel="icon" href="data:,"><meta name="viewport" content="width=device-width, initial-scale=1">
<title>Profile settings</title><style>${pageStyle}</style>
<main data-tells="${tells}">
  <h1>${escaped(person.name)}</h1>
  <p>${escaped(person.email)}</p>
  ${notice && `<p role="status">${escaped(notice)}</p>`}
  ${messages.length > 0 ? answers(messages) : forms(flow)}
</main>
<script>
  const tell = (text) => window.ReactNativeWebView
    ? window.ReactNativeWebView.postMessage(text)
    : window.parent.postMessage(text, '*');
  addEventListener('click', ({ target }) => target.dataset.message && tell(target.dataset.message));
  // Without leaving the page: each new one would be a step for the way back out of the app's frame.
  addEventListener('submit', async (event) => {
    event.preventDefault();
    const body = new URLSearchParams(new FormData(event.target, event.submitter));
    const answer = await fetch(event.target.getAttribute('action'), { method: 'POST', body });
    const main = new DOMParser().parseFromString(await answer.text(), 'text/html').querySelector('main');
    // The URL has expired. The reloaded page says so.
    if (!main) return location.reload();
    document.querySelector('main').replaceWith(main);
    if (main.dataset.tells) tell(main.dataset.tells);
  });
</script></html>`;
