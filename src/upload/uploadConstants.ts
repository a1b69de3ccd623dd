/** For feedback attachments, in megabytes (1,000,000 bytes). */
export const MAX_FILE_SIZE_UPLOAD_FEEDBACK = { IMAGE: 5, VIDEO: 200 };

/**
 * Thrown by uploadEditedFileSaga if the answer lists no errors but its status is neither 200 nor
 * 201.
 */
export const UPLOAD_FAILED_MESSAGE = 'Failed to up the file to Tavix. Please try again!';

export const UNREADABLE_FILE = {
  title: 'Cannot open file due to file format',
  content: 'The format of this password-protected file is not supported. Please upload another file that is .pdf.',
};
