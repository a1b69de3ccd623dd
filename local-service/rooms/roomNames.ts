/**
 * Names a document's Socket.IO room; the fixed prefix marks such rooms.
 */
export const documentRoom = (documentId: string) => `document ${documentId}`;
