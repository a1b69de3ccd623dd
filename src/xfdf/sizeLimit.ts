/** The largest document that can be uploaded or opened, in megabytes (1,048,576 bytes each). */
export const MAXIMUM_FILE_SIZE = 200;

/** The same in bytes. Adding pages must keep a document below it. */
export const MAXIMUM_FILE_BYTES = MAXIMUM_FILE_SIZE * 1024 ** 2;

export const isTooLarge = (bytes = 0) => bytes > MAXIMUM_FILE_BYTES;

export const WOULD_BECOME_TOO_LARGE = `The document would become larger than ${MAXIMUM_FILE_SIZE} MB`;
