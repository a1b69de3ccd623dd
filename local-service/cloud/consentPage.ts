/*
 * Builds the consent page as one HTML string. The form has no action, so the browser posts it back
 * to the address of the page itself. The hidden fields carry the request's parameters along, each
 * ticked box adds one `scope` field, and the button that is clicked supplies `email`, which is
 * empty for Cancel.
 */
import { escaped, pageStyle } from '../account/pageStyle';
import type { Provider } from './CloudAccounts';

const names: Record<Provider, string> = { google: 'Google Drive', dropbox: 'Dropbox' };

const wordsFor = (scope: string) => {
  // Tests the end of the scope, so a narrower one such as `/auth/drive.readonly` isn't described
  // as full access but shown as it is.
  if (scope.endsWith('/auth/drive')) return 'See and change all files';
  return scope.includes('contacts') ? 'See your contacts' : scope;
};

/**
 * Pass plain text: the page escapes scopes, emails and hidden values itself.
 */
type ConsentPage = { provider: Provider; scopes: string[]; emails: string[]; hidden: Record<string, string> };

/** Simulates the provider's consent page, where the user picks an account and grants permissions. */
export const consentPage = ({ provider, scopes, emails, hidden }: ConsentPage) => `<!doctype html>
<html lang="en"><meta charset="utf-8"><link rel="icon" href="data:,"><meta name="viewport" content="width=device-width, initial-scale=1">
<title>${names[provider]}: allow access</title><style>${pageStyle} input[type=checkbox] { display: inline; width: auto; margin: 0 8px 0 0 }</style>
<main>
  <h1>${names[provider]}</h1>
  <p>Tavix wants to use your account.</p>
  <form method="post">
    ${Object.entries(hidden)
      .map(([name, value]) => `<input type="hidden" name="${escaped(name)}" value="${escaped(value)}">`)
      .join('')}
    ${scopes
      .map(
        (scope) =>
          `<label><input type="checkbox" name="scope" value="${escaped(scope)}" checked>${escaped(wordsFor(scope))}</label>`,
      )
      .join('')}
    <h2>Choose an account</h2>
    <div class="people">${emails
      .map((email) => `<button name="email" value="${escaped(email)}">${escaped(email)}</button>`)
      .join('')}</div>
    <h2></h2>
    <button class="quiet" name="email" value="">Cancel</button>
  </form>
</main></html>`;
