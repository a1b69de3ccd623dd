import { linkedServices } from '../settings/linkedServices';
import { maskSecrets } from './maskSecrets';
import { recordingTelemetry } from './recordingTelemetry';
import type { Telemetry } from './telemetry.types';

type Method = (...given: unknown[]) => unknown;

/** Masks secrets in the arguments of every call to a third-party service. */
const guarded = <Receiver extends object>(receiver: Receiver) =>
  Object.fromEntries(
    Object.entries(receiver).map(([name, method]: [string, Method]) => [
      name,
      (...given: unknown[]) => method(...given.map((value) => maskSecrets(value))),
    ]),
  ) as Receiver;

/** The packages are required on demand: without its native module, each throws as soon as it is loaded. */
function linkedTelemetry(): Partial<Telemetry> {
  const named: Partial<Telemetry> = {};
  if (linkedServices.includes('firebase')) {
    const { analytics, crashReporter }: typeof import('./firebase') = require('./firebase');
    named.analytics = guarded(analytics);
    named.crashReporter = guarded(crashReporter);
  }
  if (linkedServices.includes('braze')) {
    const { engagement }: typeof import('./braze') = require('./braze');
    named.engagement = guarded(engagement);
  }
  if (linkedServices.includes('facebook')) {
    const { advertising }: typeof import('./facebook') = require('./facebook');
    named.advertising = advertising;
  }
  // The bundler only replaces the literal name. It then leaves the package out of production builds.
  if (process.env.EXPO_PUBLIC_ENV !== 'production' && linkedServices.includes('replay')) {
    const { sessionReplay }: typeof import('./logRocket') = require('./logRocket');
    // The middleware isn't wrapped, because it passes the store's data through the given sanitizers itself.
    named.sessionReplay = { ...guarded(sessionReplay), createMiddleware: sessionReplay.createMiddleware };
  }
  return named;
}

export const telemetry: Telemetry = { ...recordingTelemetry, ...linkedTelemetry() };
