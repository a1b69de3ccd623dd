import { checkReturnAddress, redirect } from '../account/identityRoutes';
import { html, json } from '../server/http';
import type { RestCall, Route } from '../server/routes';
import type { Provider } from './CloudAccounts';
import { consentPage } from './consentPage';

const carried = ['redirect_uri', 'state', 'code_challenge'];

function askForConsent(provider: Provider, { query, call }: RestCall): Response {
  const hidden = Object.fromEntries(carried.map((name) => [name, query.get(name) ?? '']));
  checkReturnAddress(hidden.redirect_uri);
  const emails = [...call.world.people.values()].filter(({ about }) => about).map(({ email }) => email);
  const scopes = (query.get('scope') ?? '').split(' ').filter((scope) => /drive|contacts/.test(scope));
  return html(consentPage({ provider, scopes, emails, hidden }));
}

async function consent(provider: Provider, { call, request, note }: RestCall<'cloudAccounts'>): Promise<Response> {
  const form = new URLSearchParams(await request.text());
  const [redirectUri, state, challenge] = carried.map((name) => form.get(name) ?? '');
  const email = form.get('email') ?? '';
  checkReturnAddress(redirectUri);
  note({ email, scope: form.getAll('scope') });
  if (!email) return redirect(redirectUri, { error: 'access_denied', state });
  const grant = { provider, email, scope: form.getAll('scope').join(' ') };
  return redirect(redirectUri, {
    code: call.service.cloudAccounts.issueCode(grant, { redirectUri, challenge }),
    state,
  });
}

const invalidGrant = () =>
  json({ error: 'invalid_grant', error_description: 'Token has been expired or revoked.' }, 400);

async function issueTokens({ call, request }: RestCall<'cloudAccounts'>): Promise<Response> {
  const form = new URLSearchParams(await request.text());
  const field = (name: string) => form.get(name) ?? '';
  const accounts = call.service.cloudAccounts;
  if (field('grant_type') === 'refresh_token') {
    const grant = accounts.byRefreshToken(field('refresh_token'));
    return grant ? json(accounts.accessTokenFor(grant)) : invalidGrant();
  }
  const grant = accounts.redeem(field('code'), field('redirect_uri'), field('code_verifier'));
  return grant ? json(accounts.tokensFor(grant)) : invalidGrant();
}

export const oauthRoutes = (['google', 'dropbox'] as const).flatMap((provider): Route<'cloudAccounts'>[] => [
  {
    method: 'GET',
    path: `/${provider}/oauth2/authorize`,
    kind: 'rest',
    answer: (given) => askForConsent(provider, given),
  },
  { method: 'POST', path: `/${provider}/oauth2/authorize`, kind: 'rest', answer: (given) => consent(provider, given) },
  { method: 'POST', path: `/${provider}/oauth2/token`, kind: 'rest', answer: issueTokens },
  {
    method: 'POST',
    path: `/${provider}/oauth2/revoke`,
    kind: 'rest',
    answer: async ({ call, request, query }) => {
      const form = new URLSearchParams(await request.text());
      call.service.cloudAccounts.revoke(form.get('token') ?? query.get('token') ?? '');
      return json({});
    },
  },
]);
