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

/** Fault for the next calls with this name: a GraphQL root field, REST path or socket event. */
export type PlannedFault = {
  name: string;
  code?: string;
  statusCode?: number;
  message?: string;
  httpStatus?: number;
  body?: unknown;
  delayMs?: number;
  /** Holds the request, unprocessed, until `release` is called. */
  isHeld?: boolean;
  bytesPerSecond?: number;
  times?: number;
  /** The request gets lost before it is processed. */
  drop?: boolean;
  /** The request is processed, but its response gets lost. */
  losesAnswer?: boolean;
};

const maxLogLength = 20_000;

/** Injects the faults that a tester or a test has planned, and logs all calls. */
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

  /** Replaces all active limitations. */
  setLimitations(ways: Iterable<Limitation>) {
    this.activeLimitations = new Set(ways);
  }

  hasLimitation = (way: Limitation): boolean => this.activeLimitations.has(way);

  setMaxDelay(maxMs: number) {
    this.maxDelayMs = maxMs;
  }

  /** Rejects new socket connections for a while, from one user or from everyone. */
  blockConnections(forMs: number, personId = '') {
    this.blockedUntil.set(personId, Date.now() + forMs);
  }

  isConnectionBlocked(personId = ''): boolean {
    return Math.max(this.blockedUntil.get('') ?? 0, this.blockedUntil.get(personId) ?? 0) > Date.now();
  }

  private findFault = (name: string) =>
    this.plans.find((plan) => plan.name === name || name.endsWith(`/${plan.name.replace(/^\//, '')}`));

  /** Returns the planned fault for this call and counts it as used. */
  consume(name: string): PlannedFault | undefined {
    const plan = this.findFault(name);
    if (!plan) return undefined;
    plan.times = (plan.times ?? 1) - 1;
    if (plan.times <= 0) this.plans = this.plans.filter((each) => each !== plan);
    return plan;
  }

  /** Names of the calls to throttle. Needed before a request is read, because its body is throttled, too. */
  throttledNames(): string[] {
    return this.plans.filter((plan) => plan.bytesPerSecond).map((plan) => plan.name);
  }

  bytesPerSecondFor(name: string): number | undefined {
    return this.findFault(name)?.bytesPerSecond;
  }

  /** Continues all held calls. Faults that haven't been used up yet no longer hold calls. */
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
