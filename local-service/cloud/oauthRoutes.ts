/*
 * Plays the OAuth server of both cloud providers, from the consent page to the revocation of
 * tokens. The page carries the app's parameters along in its form, and its submission sends the
 * browser back to the app with a code. The app then exchanges that code, or later a refresh token,
 * at the token endpoint. Grants, codes and tokens are kept by the cloudAccounts service; the
 * handlers here only read requests and shape answers.
 */
import { checkReturnUrl, redirect } from '../account/identityRoutes';
import { fail } from '../database/errors';
import { html, json } from '../server/http';
import type { RestCall, Route } from '../server/routes';
import type { Grant, Provider } from './CloudAccounts';
import { consentPage } from './consentPage';

/**
 * These parameters travel through the consent page as hidden fields, because the submitted form is
 * all that consent reads. One that is missing here would arrive there as an empty string.
 */
const carried = ['client_id', 'redirect_uri', 'state', 'code_challenge', 'access_type', 'token_access_type'];
/** Parameter with which an app requests a refresh token. */
const offlineQuestion: Record<Provider, string> = { google: 'access_type', dropbox: 'token_access_type' };

function showConsentPage(provider: Provider, { query, call }: RestCall): Response {
  const hidden = Object.fromEntries(carried.map((name) => [name, query.get(name) ?? '']));
  checkReturnUrl(hidden.redirect_uri);
  if (!hidden.client_id) fail('invalid_input', 'Which app asks? Its client_id is missing.');
  // Only people with an about text are offered as accounts.
  const emails = [...call.database.people.values()].filter(({ about }) => about).map(({ email }) => email);
  // Other scopes aren't passed to the page: of "openid /auth/drive", only "/auth/drive" remains.
  const scopes = (query.get('scope') ?? '').split(' ').filter((scope) => /drive|contacts/.test(scope));
  return html(consentPage({ provider, scopes, emails, hidden }));
}

async function consent(provider: Provider, { call, request, note }: RestCall<'cloudAccounts'>): Promise<Response> {
  const form = new URLSearchParams(await request.text());
  const field = (name: string) => form.get(name) ?? '';
  const [redirectUri, state, email] = ['redirect_uri', 'state', 'email'].map(field);
  // Checked again because the address now comes from the form. Both redirects below depend on it.
  checkReturnUrl(redirectUri);
  note({ email, scope: form.getAll('scope') });
  // A form without an email counts as a refusal by the user. The app gets its state back in either
  // case, so it can match the answer to its request.
  if (!email) return redirect(redirectUri, { error: 'access_denied', state });
  // Each accepted scope is a form field of its own; they are joined with spaces into the one
  // string that the Drive routes search. The parameter that must say "offline" differs by
  // provider.
  const grant: Grant = {
    provider,
    email,
    scope: form.getAll('scope').join(' '),
    clientId: field('client_id'),
    isOffline: field(offlineQuestion[provider]) === 'offline',
  };
  // The address and the challenge are stored with the code, since the app must present the same
  // address and a verifier when it redeems the code.
  return redirect(redirectUri, {
    code: call.service.cloudAccounts.issueCode(grant, { redirectUri, challenge: field('code_challenge') }),
    state,
  });
}

/** Apps with a client secret send their id and secret in the Authorization header. */
function readClient(authorization: string | null) {
  const basic = /^Basic (.+)$/i.exec(authorization ?? '')?.[1] ?? '';
  // Splits before decoding, so that an encoded colon in the id survives: "my%3Aapp:secret" gives
  // "my:app". Without a Basic header the result is empty.
  return decodeURIComponent(Buffer.from(basic, 'base64').toString().split(':')[0]);
}

const invalidGrant = () =>
  json({ error: 'invalid_grant', error_description: 'Token has been expired or revoked.' }, 400);

async function issueTokens(provider: Provider, { call, request, note }: RestCall<'cloudAccounts'>): Promise<Response> {
  const form = new URLSearchParams(await request.text());
  const field = (name: string) => form.get(name) ?? '';
  const accounts = call.service.cloudAccounts;
  const clientId = field('client_id') || readClient(request.headers.get('authorization'));
  // Every other grant type is treated as the exchange of a code.
  if (field('grant_type') === 'refresh_token') {
    const grant = accounts.byRefreshToken(provider, clientId, field('refresh_token'));
    note({ account: grant?.email, question: 'refresh' });
    return grant ? json(accounts.accessTokenFor(grant)) : invalidGrant();
  }
  const [code, redirectUri, verifier] = ['code', 'redirect_uri', 'code_verifier'].map(field);
  const grant = accounts.redeem({ provider, clientId, code, redirectUri, verifier });
  // Failed attempts are noted too, then without an account.
  note({ account: grant?.email, question: 'code' });
  return grant ? json(accounts.tokensFor(grant)) : invalidGrant();
}

export const oauthRoutes = (['google', 'dropbox'] as const).flatMap((provider): Route<'cloudAccounts'>[] => [
  {
    method: 'GET',
    path: `/${provider}/oauth2/authorize`,
    kind: 'rest',
    handle: (given) => showConsentPage(provider, given),
  },
  { method: 'POST', path: `/${provider}/oauth2/authorize`, kind: 'rest', handle: (given) => consent(provider, given) },
  { method: 'POST', path: `/${provider}/oauth2/token`, kind: 'rest', handle: (given) => issueTokens(provider, given) },
  {
    method: 'POST',
    path: `/${provider}/oauth2/revoke`,
    kind: 'rest',
    handle: async ({ call, request, query }) => {
      const form = new URLSearchParams(await request.text());
      // Clients may send the token in the form or in the query; the form comes first.
      call.service.cloudAccounts.revoke(form.get('token') ?? query.get('token') ?? '');
      return json({});
    },
  },
]);
