/** One step of a change: moves on, puts in or takes away. */
export interface ChangeStep {
  retain?: number;
  insert?: unknown;
  delete?: number;
  attributes?: TextFormats;
}
export interface TextChange {
  ops: ChangeStep[];
}
/** From one place in the text to another. */
export interface TextSpan {
  start: number;
  end: number;
}
interface TextRange {
  index: number;
  length: number;
}
export type TextFormats = Record<string, unknown>;

/** What the page tells by itself. */
export interface EditorEvents {
  'html-change': { html: string };
  /** Those in force where the cursor stands. */
  'format-change': { formats: TextFormats };
  'selection-change': { range: TextRange | null };
  focus: undefined;
  blur: undefined;
  /** The key was pressed while nothing is offered. */
  escape: undefined;
  /** From its at sign to the cursor, with the letters by which people are searched; nothing once it is written or left. */
  'mention-change': { mention?: TextSpan & { filter: string } };
  /** The place in what is offered; -1 for none. */
  'choice-change': { index: number };
}
export type EditorEventName = keyof EditorEvents;

/** What the page does when asked, each with the editor's own operation of that name. */
export interface EditorOperations {
  focus(): Promise<void>;
  blur(): Promise<void>;
  hasFocus(): Promise<boolean>;
  enable(value?: boolean): Promise<void>;
  update(): Promise<void>;

  /** The people beside a mention that is typed, by address: the arrow keys choose there, and Enter takes the chosen one. */
  offerPeople(addresses: string[]): Promise<void>;
  writeMention(address: string, typed: TextSpan): Promise<void>;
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
  /** Comes back with the answer. */
  key: number;
}

export type EditorMessage =
  | { type: 'answer'; key: number; data: unknown }
  | { [Name in EditorEventName]: { type: Name; data: EditorEvents[Name] } }[EditorEventName];
