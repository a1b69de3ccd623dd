/*
 * Builds the sign-in page as one HTML string: a form for email and password, and below it a
 * separate small form for each person offered. All forms post to the relative address `authorize`
 * and repeat the same hidden fields, so those values survive a failed attempt.
 */
import type { Person } from '../database/records';
import { escaped, pageStyle } from './pageStyle';

type SignInPage = { hidden: Record<string, string>; people: Person[]; email?: string; problem?: string };

const hiddenFields = (fields: Record<string, string>) =>
  Object.entries(fields)
    .map(([name, value]) => `<input type="hidden" name="${escaped(name)}" value="${escaped(value)}">`)
    .join('');

/**
 * Pressing a person's button submits that person's email and password as hidden fields, so it
 * takes the same path as typing them. A `problem` replaces the welcome text and is announced as an
 * alert.
 */
export const signInPage = ({ hidden, people, email = '', problem }: SignInPage) => `<!doctype html>
<html lang="en"><meta charset="utf-8"><link rel="icon" href="data:,"><meta name="viewport" content="width=device-width, initial-scale=1">
<title>Sign in to Tavix</title><style>${pageStyle}</style>
<main>
  <h1>Sign in to Tavix</h1>
  <p${problem ? ' class="problem" role="alert"' : ''}>${escaped(problem ?? 'Welcome. New accounts are not made here: take one of the people below.')}</p>
  <form method="post" action="authorize">
    ${hiddenFields(hidden)}
    <label>Email<input name="email" type="email" autocomplete="username" required autofocus value="${escaped(email)}"></label>
    <label>Password<input name="password" type="password" autocomplete="current-password" required></label>
    <button>Sign in</button>
  </form>
  <h2>People of this local service</h2>
  <div class="people">${people
    .map(
      (person) =>
        `<form method="post" action="authorize">${hiddenFields({
          ...hidden,
          email: person.email,
          password: person.password,
        })}<button>${escaped(person.name)}<small>${escaped(person.about ?? person.email)}</small></button></form>`,
    )
    .join('')}</div>
</main></html>`;
