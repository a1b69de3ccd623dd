/*
 * Trades a refresh token for new tokens and the current user data, so a client that renews its
 * session needs no second request. The user data passes through the active limitations first.
 */
import { applyLimitations } from '../control/limitations';
import { fail } from '../database/errors';
import { json } from '../server/http';
import type { Route } from '../server/routes';
import { userView } from './userView';

export const accountRoutes: Route<'faults' | 'sessions'>[] = [
  {
    method: 'POST',
    path: '/auth/get-refresh-token',
    kind: 'rest',
    handle: async ({ readJson, call, note }) => {
      const { refreshToken } = await readJson<{ refreshToken: string }>();
      note({ refreshToken });
      const { session, tokens } = call.service.sessions.renew(refreshToken ?? '');
      const person = call.database.people.get(session.personId) ?? fail('user_not_found');
      const userData = applyLimitations(userView(call.database, person), call.service.faults.hasLimitation);
      // The tokens are spread, so they stand beside `userData` at the top level of the answer.
      return json({ ...tokens, userData });
    },
  },
];
