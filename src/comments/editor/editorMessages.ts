/** One step of a change: moves on, puts in or takes away. */
export interface ChangeStep {
  retain?: number;
  insert?: unknown;
  delete?: number;
  attributes?: TextFormats;
}
interface TextChange {
  ops: ChangeStep[];
}
interface TextRange {
  index: number;
  length: number;
}
export type TextFormats = Record<string, unknown>;

/** What the page tells by itself. */
export interface EditorEvents {
  /** `source` is "user" for what was typed; `text` is the whole text after the change. */
  'text-change': { delta: TextChange; source: string; text: string };
  'html-change': { html: string };
  /** Those in force where the cursor stands. */
  'format-change': { formats: TextFormats };
  'selection-change': { range: TextRange | null };
  focus: undefined;
  blur: undefined;
  /** The key was pressed while nothing is offered. */
  escape: undefined;
  /** Was pressed to choose or to take something of what is offered, or to leave it. */
  'choice-key': { key: string };
}
export type EditorEventName = keyof EditorEvents;

/** What the page does when asked, each with the editor's own operation of that name. */
export interface EditorOperations {
  focus(): Promise<void>;
  blur(): Promise<void>;
  hasFocus(): Promise<boolean>;
  enable(value?: boolean): Promise<void>;
  update(): Promise<void>;

  /** Something is offered beside the text: the arrow keys choose there, and Enter then takes what they chose. */
  offerChoice(isOffered: boolean): Promise<void>;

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
