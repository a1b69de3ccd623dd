import type { ActionCreatorWithPayload } from '@reduxjs/toolkit';
import { put } from 'redux-saga/effects';

export type FlagSetter = ActionCreatorWithPayload<boolean>;

/** Several lists share a loading flag, which falls only when the last of them has come. */
export class LoadingFlags {
  private readonly loads = new Map<FlagSetter, number>();

  *during(setFlag: FlagSetter, load: () => Generator) {
    this.count(setFlag, 1);
    yield put(setFlag(true));
    try {
      yield* load();
    } finally {
      if (this.count(setFlag, -1) === 0) yield put(setFlag(false));
    }
  }

  private count(setFlag: FlagSetter, change: number) {
    const loads = (this.loads.get(setFlag) ?? 0) + change;
    this.loads.set(setFlag, loads);
    return loads;
  }
}
