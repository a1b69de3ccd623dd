import { setTimeout as wait } from 'node:timers/promises';
import type { Limitation } from './limitations';
import { maskSecrets } from './maskSecrets';

export type Kind = 'query' | 'mutation' | 'subscription' | 'rest' | 'socket' | 'storage' | 'telemetry' | 'mail';

export type LogEntry = {
  n: number;
  at: number;
  kind: Kind;
  name: string;
  user: string | null;
  input: unknown;
  status: number;
};

/** How the next calls of a name are answered; a name is a GraphQL root field, a REST path or a socket event. */
export type PlannedFault = {
  name: string;
  code?: string;
  statusCode?: number;
  message?: string;
  httpStatus?: number;
  body?: unknown;
  delayMs?: number;
  /** Until `release`. */
  isHeld?: boolean;
  bytesPerSecond?: number;
  times?: number;
  /** It never arrives. */
  drop?: boolean;
  /** It is done, but the answer gets lost. */
  losesAnswer?: boolean;
};

const maxLogLength = 20_000;

/** Lets a person or a test decide how calls end, and remembers what arrived. */
export class FaultInjector {
  private plans: PlannedFault[] = [];
  private entries: LogEntry[] = [];
  private count = 0;
  private maxDelayMs = 0;
  private readonly held = new Set<() => void>();
  private readonly blockedUntil = new Map<string, number>();
  private activeLimitations = new Set<Limitation>();

  plan(plan: PlannedFault) {
    this.plans.push({ ...plan, times: plan.times ?? 1 });
  }

  /** Makes the service as plain as the given ways say, and no plainer. */
  setLimitations(ways: Iterable<Limitation>) {
    this.activeLimitations = new Set(ways);
  }

  hasLimitation = (way: Limitation): boolean => this.activeLimitations.has(way);

  setMaxDelay(maxMs: number) {
    this.maxDelayMs = maxMs;
  }

  /** Refuses new live connections for a while: one person's, or everybody's. */
  blockConnections(forMs: number, personId = '') {
    this.blockedUntil.set(personId, Date.now() + forMs);
  }

  isConnectionBlocked(personId = ''): boolean {
    return Math.max(this.blockedUntil.get('') ?? 0, this.blockedUntil.get(personId) ?? 0) > Date.now();
  }

  private findFault = (name: string) =>
    this.plans.find((plan) => plan.name === name || name.endsWith(`/${plan.name.replace(/^\//, '')}`));

  /** The plan for this call, used up by asking. */
  consume(name: string): PlannedFault | undefined {
    const plan = this.findFault(name);
    if (!plan) return undefined;
    plan.times = (plan.times ?? 1) - 1;
    if (plan.times <= 0) this.plans = this.plans.filter((each) => each !== plan);
    return plan;
  }

  /** Names whose request or answer is to travel slowly: this has to be known before a call is read. */
  throttledNames(): string[] {
    return this.plans.filter((plan) => plan.bytesPerSecond).map((plan) => plan.name);
  }

  bytesPerSecondFor(name: string): number | undefined {
    return this.findFault(name)?.bytesPerSecond;
  }

  /** Lets the held answers go, also those of calls that are still on their way. */
  release() {
    for (const plan of this.plans) plan.isHeld = false;
    for (const answer of this.held) answer();
    this.held.clear();
  }

  async delay(plan?: PlannedFault) {
    if (plan?.isHeld) await new Promise<void>((answer) => this.held.add(answer));
    const late = (plan?.delayMs ?? 0) + Math.random() * this.maxDelayMs;
    if (late > 0) await wait(late);
  }

  log(entry: Omit<LogEntry, 'n' | 'at'>) {
    this.count += 1;
    this.entries.push({ n: this.count, at: Date.now(), ...entry, input: maskSecrets(entry.input) });
    if (this.entries.length > maxLogLength) this.entries = this.entries.slice(-maxLogLength / 2);
  }

  logAfter(n: number): LogEntry[] {
    return this.entries.filter((entry) => entry.n > n);
  }

  clear() {
    this.release();
    this.plans = [];
    this.maxDelayMs = 0;
    this.activeLimitations.clear();
    this.blockedUntil.clear();
    this.entries = [];
  }
}
