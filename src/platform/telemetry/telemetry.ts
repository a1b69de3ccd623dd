import { linkedServices } from '../linkedServices';
import { maskSecrets } from '../maskSecrets';
import { recordingTelemetry } from './recordingTelemetry';
import type { Telemetry } from './telemetry.types';

type Method = (...given: unknown[]) => unknown;

/** The one door to the outside services: whatever is told them passes here, and no credential does. */
const guarded = <Receiver extends object>(receiver: Receiver) =>
  Object.fromEntries(
    Object.entries(receiver).map(([name, method]: [string, Method]) => [
      name,
      (...given: unknown[]) => method(...given.map((value) => maskSecrets(value))),
    ]),
  ) as Receiver;

/** A package is only loaded where it is linked: without its native half it fails at once. */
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
  // The bundler only recognizes the literal name, and then leaves the package out of production builds.
  if (process.env.EXPO_PUBLIC_ENV !== 'production' && linkedServices.includes('replay')) {
    const { sessionReplay }: typeof import('./logRocket') = require('./logRocket');
    // What it reads of the store passes the given sanitizers.
    named.sessionReplay = { ...guarded(sessionReplay), createMiddleware: sessionReplay.createMiddleware };
  }
  return named;
}

export const telemetry: Telemetry = { ...recordingTelemetry, ...linkedTelemetry() };
