/** A fetch within this time after the last one is answered from the values kept on the device. */
export const FETCH_INTERVAL = 60_000;
