import type { Person } from '../world/records';
import { escaped, pageStyle } from './pageStyle';

/** What the app listens for while it shows this page. */
type Message = 'stayLoggedIn' | 'logoutSuccess' | 'deleteAccountSuccess';

const labels: Record<Message, string> = {
  stayLoggedIn: 'Stay signed in',
  logoutSuccess: 'Sign out',
  deleteAccountSuccess: 'Ok',
};

const field = (label: string, name: string, autocomplete: string) =>
  `<label>${label}<input name="${name}" type="password" autocomplete="${autocomplete}" required></label>`;

const forms = (flow: string) => `
  <form method="post" action="/profile-settings">
    <h2>Change password</h2>
    <input type="hidden" name="flow" value="${escaped(flow)}">
    ${field('Current password', 'password', 'current-password')}
    ${field('New password', 'newPassword', 'new-password')}
    <button name="action" value="password">Change password</button>
  </form>
  <form method="post" action="/profile-settings">
    <h2>Deactivate account</h2>
    <input type="hidden" name="flow" value="${escaped(flow)}">
    ${field('Password', 'password', 'current-password')}
    <button class="danger" name="action" value="delete">Deactivate account</button>
  </form>`;

const answers = (messages: Message[]) =>
  messages
    .map(
      (message, index) =>
        `<button${index ? ' class="quiet"' : ''} data-message="${message}">${labels[message]}</button>`,
    )
    .join('');

export const profilePage = (person: Person, flow: string, notice = '', messages: Message[] = []) => `<!doctype html>
<html lang="en"><meta charset="utf-8"><link rel="icon" href="data:,"><meta name="viewport" content="width=device-width, initial-scale=1">
<title>Profile settings</title><style>${pageStyle}</style>
<main>
  <h1>${escaped(person.name)}</h1>
  <p>${escaped(person.email)}</p>
  ${notice && `<p role="status">${escaped(notice)}</p>`}
  ${messages.length > 0 ? answers(messages) : forms(flow)}
</main>
<script>
  const tell = (text) => window.ReactNativeWebView
    ? window.ReactNativeWebView.postMessage(text)
    : window.parent.postMessage(text, '*');
  for (const button of document.querySelectorAll('[data-message]')) {
    button.onclick = () => tell(button.dataset.message);
  }
</script></html>`;
