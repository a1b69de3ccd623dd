import { Signal } from '../Signal';
import type { XfdfElement } from './XfdfElement';

/** `before` is undefined if the annotation was added, `after` if it was removed. */
export interface HistoryChange {
  name: string;
  /** A key, because the page index may have changed since. */
  pageKey?: number;
  before?: XfdfElement;
  after?: XfdfElement;
}

export interface FieldHistoryChange {
  fieldName: string;
  before: string;
  after: string;
  /** The app receives the value as a boolean. */
  isSwitch: boolean;
  /** 1-based. */
  page: number;
}

export interface Step {
  marks: HistoryChange[];
  fields?: FieldHistoryChange[];
}

const isSame = (a: XfdfElement | string | undefined, b: XfdfElement | string | undefined) =>
  a === b || JSON.stringify(a) === JSON.stringify(b);

const named = (element: XfdfElement, name: string) =>
  element.children.filter((child) => typeof child !== 'string' && child.name === name);

/**
 * Applies only the difference between `from` and `to`, so that undo keeps what other users have changed in the same
 * annotation.
 */
export function withDifference(current: XfdfElement, from: XfdfElement, to: XfdfElement): XfdfElement {
  const attributes = { ...current.attributes };
  for (const key of new Set([...Object.keys(from.attributes), ...Object.keys(to.attributes)])) {
    if (from.attributes[key] === to.attributes[key]) continue;
    if (to.attributes[key] === undefined) delete attributes[key];
    else attributes[key] = to.attributes[key];
  }
  const childNames = [...from.children, ...to.children].flatMap((child) =>
    typeof child === 'string' ? [] : child.name,
  );
  let { children } = current;
  for (const name of new Set(childNames)) {
    const [old, next] = [named(from, name), named(to, name)];
    if (old.length === next.length && old.every((child, index) => isSame(child, next[index]))) continue;
    children = [...children.filter((child) => typeof child === 'string' || child.name !== name), ...next];
  }
  return { ...current, attributes, children };
}

/** Undo and redo steps of the local changes. */
export class History {
  private done: Step[] = [];
  private undone: Step[] = [];
  private group?: Step;
  readonly canUndo = new Signal(false);
  readonly canRedo = new Signal(false);

  add(step: Step) {
    if (this.group) {
      this.group.marks.push(...step.marks);
      this.group.fields = [...(this.group.fields ?? []), ...(step.fields ?? [])];
      return;
    }
    this.done.push(step);
    this.undone = [];
    this.updateSignals();
  }

  beginGroup() {
    this.endGroup();
    this.group = { marks: [] };
  }

  endGroup() {
    const group = this.group;
    this.group = undefined;
    if (group && group.marks.length + (group.fields?.length ?? 0) > 0) this.add(group);
  }

  takeUndo(): Step | undefined {
    this.endGroup();
    const step = this.done.pop();
    if (step) this.undone.push(step);
    this.updateSignals();
    return step;
  }

  takeRedo(): Step | undefined {
    const step = this.undone.pop();
    if (step) this.done.push(step);
    this.updateSignals();
    return step;
  }

  clear() {
    this.done = [];
    this.undone = [];
    this.group = undefined;
    this.updateSignals();
  }

  private updateSignals() {
    this.canUndo.value = this.done.length > 0;
    this.canRedo.value = this.undone.length > 0;
  }
}
