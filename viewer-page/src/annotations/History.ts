import { Signal } from '../Signal';
import { childrenNamed, type XfdfElement } from './XfdfElement';

/** `before` is undefined if the annotation was added, `after` if it was removed. */
export interface HistoryChange {
  name: string;
  /** A key, because the page index may have changed since. */
  pageKey?: number;
  before?: XfdfElement;
  after?: XfdfElement;
  /** True if its image was still being uploaded when the addition was undone. */
  isUploadCancelled?: boolean;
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
  annotations: HistoryChange[];
  fields?: FieldHistoryChange[];
}

const isSame = (a: XfdfElement[], b: XfdfElement[]) => JSON.stringify(a) === JSON.stringify(b);

/** Names of the attributes and children that an edit has changed. */
function changedParts(from: XfdfElement, to: XfdfElement) {
  const attributes = new Set([...Object.keys(from.attributes), ...Object.keys(to.attributes)]);
  const children = [...from.children, ...to.children].flatMap((child) => (typeof child === 'string' ? [] : child.name));
  return {
    attributes: [...attributes].filter((key) => key !== 'date' && from.attributes[key] !== to.attributes[key]),
    children: [...new Set(children)].filter((name) => !isSame(childrenNamed(from, name), childrenNamed(to, name))),
  };
}

/** Applies only the difference between `from` and `to`, to keep other users' changes of the same annotation. */
export function withDifference(current: XfdfElement, from: XfdfElement, to: XfdfElement): XfdfElement {
  const changed = changedParts(from, to);
  if (changed.attributes.length + changed.children.length === 0) return current;
  const attributes = { ...current.attributes };
  for (const key of changed.attributes) {
    if (to.attributes[key] === undefined) delete attributes[key];
    else attributes[key] = to.attributes[key];
  }
  const others = current.children.filter(
    (child) => typeof child === 'string' || !changed.children.includes(child.name),
  );
  return {
    ...current,
    attributes,
    children: [...others, ...changed.children.flatMap((name) => childrenNamed(to, name))],
  };
}

/**
 * Replays an edit from `from` to `to`. Returns `current` if another user has overwritten any part of it: the parts may
 * belong together, such as a text and the size of its box.
 */
export function withReplayedEdit(current: XfdfElement, from: XfdfElement, to: XfdfElement): XfdfElement {
  const { attributes, children } = changedParts(from, to);
  const isIntact =
    attributes.every((key) => current.attributes[key] === from.attributes[key]) &&
    children.every((name) => isSame(childrenNamed(current, name), childrenNamed(from, name)));
  return isIntact ? withDifference(current, from, to) : current;
}

const isEmpty = ({ annotations, fields = [] }: Step) => annotations.length + fields.length === 0;

/**
 * Replays a step. Returns the changes that can be replayed in the other direction, or undefined if the step no longer
 * applies.
 */
type Replay = (step: Step) => Step | undefined;

/** Undo and redo steps of the local changes. */
export class History {
  private done: Step[] = [];
  private undone: Step[] = [];
  private group?: Step;
  readonly canUndo = new Signal(false);
  readonly canRedo = new Signal(false);

  add(step: Step) {
    if (this.group) {
      this.group.annotations.push(...step.annotations);
      this.group.fields = [...(this.group.fields ?? []), ...(step.fields ?? [])];
      return;
    }
    this.done.push(step);
    this.undone = [];
    this.updateSignals();
  }

  beginGroup() {
    this.endGroup();
    this.group = { annotations: [] };
  }

  endGroup() {
    const group = this.group;
    this.group = undefined;
    if (group && !isEmpty(group)) this.add(group);
  }

  undo(replay: Replay) {
    this.endGroup();
    this.replayLast(this.done, this.undone, replay);
  }

  redo(replay: Replay) {
    this.replayLast(this.undone, this.done, replay);
  }

  /** Skips steps that no longer apply. */
  private replayLast(from: Step[], to: Step[], replay: Replay) {
    let replayed: Step | undefined;
    while (!replayed && from.length > 0) replayed = replay(from.pop() as Step);
    if (replayed && !isEmpty(replayed)) to.push(replayed);
    this.updateSignals();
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
