/** One operation of a Quill delta: skips, inserts or deletes text. */
export interface ChangeStep {
  retain?: number;
  insert?: unknown;
  delete?: number;
  attributes?: TextFormats;
}
export interface TextChange {
  ops: ChangeStep[];
}
export interface TextSpan {
  start: number;
  end: number;
}
interface TextRange {
  index: number;
  length: number;
}
export type TextFormats = Record<string, unknown>;

/** Events that the page sends. */
export interface EditorEvents {
  'html-change': { html: string };
  /** Formats at the cursor. */
  'format-change': { formats: TextFormats };
  'selection-change': { range: TextRange | null };
  focus: undefined;
  blur: undefined;
  /** Escape was pressed while no people are suggested. */
  escape: undefined;
  /**
   * The range from the @ to the cursor, and the text to search people by. Undefined once the mention is complete or
   * abandoned.
   */
  'mention-change': { mention?: TextSpan & { filter: string } };
  /** Index in the suggested people, or -1 for none. */
  'choice-change': { index: number };
}
export type EditorEventName = keyof EditorEvents;

/** Commands for the page. Most of them call the Quill method of the same name. */
export interface EditorOperations {
  focus(): Promise<void>;
  blur(): Promise<void>;
  hasFocus(): Promise<boolean>;
  enable(value?: boolean): Promise<void>;
  update(): Promise<void>;

  /** Sets the email addresses that are suggested for a mention. The page handles the arrow keys and Enter. */
  offerPeople(emails: string[]): Promise<void>;
  writeMention(email: string, typed: TextSpan): Promise<void>;
  leaveMention(): Promise<void>;

  getText(index?: number, length?: number): Promise<string>;
  getHtml(): Promise<string>;
  getContents(index?: number, length?: number): Promise<TextChange>;
  getLength(): Promise<number>;
  setText(text: string): Promise<void>;
  setContents(delta: TextChange): Promise<void>;
  updateContents(delta: TextChange): Promise<void>;
  insertText(index: number, text: string, formats?: TextFormats): Promise<void>;
  deleteText(index: number, length: number): Promise<void>;
  dangerouslyPasteHTML(index: number, html: string): Promise<void>;
  setPlaceholder(text: string): Promise<void>;

  getSelection(focus?: boolean): Promise<TextRange | null>;
  setSelection(index: number, length: number): Promise<void>;
  getBounds(index: number, length?: number): Promise<{ left: number; top: number; width: number; height: number }>;

  getFormat(index?: number, length?: number): Promise<TextFormats>;
  format(name: string, value: unknown): Promise<void>;
  formatText(index: number, length: number, formats: TextFormats): Promise<void>;
  removeFormat(index: number, length: number): Promise<void>;
}

export interface EditorCommand {
  command: keyof EditorOperations;
  given: unknown[];
  /** Repeated in the response, to match it to its command. */
  key: number;
}

export type EditorMessage =
  | { type: 'answer'; key: number; data: unknown }
  | { [Name in EditorEventName]: { type: Name; data: EditorEvents[Name] } }[EditorEventName];
