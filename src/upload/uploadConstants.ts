/** Megabytes of 1048576 bytes. */
export const MAXIMUM_FILE_SIZE = 200;
