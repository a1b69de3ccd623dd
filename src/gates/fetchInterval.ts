/** A fetch within this time after the last one is answered from the values kept on the device. */
export const FETCH_INTERVAL_MS = 60_000;
