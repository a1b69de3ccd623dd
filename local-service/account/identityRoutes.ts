/*
 * Plays the identity provider of the sign-in flow. Opening the authorize address shows the sign-in
 * page, or skips it when the cookie already identifies a person; posting the form checks the
 * password and sets that cookie. Both ways end in a redirect that carries a one-time style code
 * and the caller's `state` to the return URL, which is checked before anything else happens.
 * Signing out ends the session and redirects only if a return URL was given.
 */
import { fail } from '../database/errors';
import { html, json } from '../server/http';
import type { RestCall, Route } from '../server/routes';
import { signInPage } from './identityPages';

const cookieName = 'tavix_identity';
/**
 * Parameters of the first request that the page carries in hidden fields, to be read back under
 * the same names when the form is posted.
 */
const carried = ['client_id', 'redirect_uri', 'state'];

/**
 * The name must start the header or follow a semicolon, so a cookie whose name only ends the same
 * way doesn't match.
 */
const readCookie = (request: Request) =>
  request.headers.get('cookie')?.match(new RegExp(`(?:^|; )${cookieName}=([^;]+)`))?.[1];

/** Keeps sign-in codes from being sent to other websites: allows only localhost and URL schemes of apps. */
export function checkReturnUrl(url: string) {
  // `new URL` would throw a plain TypeError on such text; this gives the caller an `invalid_input`
  // error instead.
  if (!URL.canParse(url)) fail('invalid_input', 'The return URL is missing.');
  const { protocol, hostname } = new URL(url);
  const isWeb = protocol === 'http:' || protocol === 'https:';
  const isRunnable = /^(javascript|data|vbscript|blob|file):$/.test(protocol);
  if (isRunnable || (isWeb && !['localhost', '127.0.0.1', '[::1]'].includes(hostname))) {
    fail('invalid_input', 'The return URL is not allowed.');
  }
}

export const redirect = (url: string, fields: Record<string, string>, cookie?: string) => {
  const target = new URL(url);
  // `set` replaces a parameter of the same name and keeps the others that the return URL already
  // has.
  for (const [name, value] of Object.entries(fields)) target.searchParams.set(name, value);
  const headers = new Headers({ Location: target.href });
  if (cookie) headers.set('Set-Cookie', `${cookieName}=${cookie}; Path=/identity; HttpOnly; SameSite=Lax`);
  // Status 303 makes the browser continue with GET even after the posted form, so the password
  // isn't sent on to the return URL.
  return new Response(null, { status: 303, headers });
};

const seededPeople = ({ call }: RestCall) =>
  [...call.database.people.values()].filter(({ about, deletedAt }) => about && deletedAt === null);

function showSignInPage(given: RestCall<'sessions'>): Response {
  const { query, call, request } = given;
  const hidden = Object.fromEntries(carried.map((name) => [name, query.get(name) ?? '']));
  checkReturnUrl(hidden.redirect_uri);
  const { sessions } = call.service;
  const person = sessions.personAtProvider(readCookie(request));
  if (person) {
    return redirect(hidden.redirect_uri, {
      code: sessions.issueCode(person, hidden.redirect_uri),
      state: hidden.state,
    });
  }
  return html(signInPage({ hidden, people: seededPeople(given) }));
}

async function signIn(given: RestCall<'sessions'>): Promise<Response> {
  const { call, readForm, note } = given;
  const form = await readForm();
  const field = (name: string) => String(form.get(name) ?? '');
  const hidden = Object.fromEntries(carried.map((name) => [name, field(name)]));
  checkReturnUrl(hidden.redirect_uri);
  note({ email: field('email') });
  const person = call.database.personByEmail(field('email'));
  // An unknown email, a deactivated account and a wrong password get the same message, so the page
  // doesn't tell which it was.
  if (!person || person.deletedAt !== null || person.password !== field('password')) {
    const problem = 'Incorrect email or password.';
    return html(signInPage({ hidden, people: seededPeople(given), email: field('email'), problem }), 401);
  }
  const { sessions } = call.service;
  return redirect(
    hidden.redirect_uri,
    { code: sessions.issueCode(person, hidden.redirect_uri), state: hidden.state },
    sessions.openAtProvider(person),
  );
}

/**
 * A posted request has its fields in the body, any other in the query. Without a return URL the
 * answer is an empty 204.
 */
async function endSession({ call, request, query }: RestCall<'sessions'>): Promise<Response> {
  const fields = request.method === 'POST' ? new URLSearchParams(await request.text()) : query;
  call.service.sessions.endAtProvider(fields.get('id_token_hint') ?? '', readCookie(request));
  const next = fields.get('post_logout_redirect_uri');
  if (!next) return new Response(null, { status: 204 });
  checkReturnUrl(next);
  return redirect(next, fields.get('state') ? { state: fields.get('state') ?? '' } : {});
}

export const identityRoutes: Route<'sessions'>[] = [
  {
    method: 'GET',
    path: '/identity/.well-known/openid-configuration',
    kind: null,
    handle: ({ call }) =>
      json({
        issuer: `${call.origin}/identity`,
        authorization_endpoint: `${call.origin}/identity/authorize`,
        end_session_endpoint: `${call.origin}/identity/end-session`,
        response_types_supported: ['code'],
        subject_types_supported: ['public'],
        id_token_signing_alg_values_supported: ['HS256'],
        scopes_supported: ['openid'],
      }),
  },
  { method: 'GET', path: '/identity/authorize', kind: 'rest', handle: showSignInPage },
  { method: 'POST', path: '/identity/authorize', kind: 'rest', handle: signIn },
  { method: 'GET', path: '/identity/end-session', kind: 'rest', handle: endSession },
  { method: 'POST', path: '/identity/end-session', kind: 'rest', handle: endSession },
];
