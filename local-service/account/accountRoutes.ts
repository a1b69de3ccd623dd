import { writtenPlainly } from '../control/plainness';
import { json } from '../server/http';
import type { Route } from '../server/routes';
import { refuse } from '../world/refusal';
import { userView } from './userView';

export const accountRoutes: Route<'fate' | 'sessions'>[] = [
  {
    method: 'POST',
    path: '/auth/get-refresh-token',
    kind: 'rest',
    answer: async ({ readJson, call, note }) => {
      const { refreshToken } = await readJson<{ refreshToken: string }>();
      note({ refreshToken });
      const { session, tokens } = call.service.sessions.renew(refreshToken ?? '');
      const person = call.world.people.get(session.personId) ?? refuse('user_not_found');
      const userData = writtenPlainly(userView(call.world, person), call.service.fate.isPlain);
      return json({ ...tokens, userData });
    },
  },
];
