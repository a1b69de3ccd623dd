import type { EditorCommand, EditorEventName, EditorEvents, EditorMessage, EditorOperations } from './editorMessages';

type Handler<Name extends EditorEventName> = (data: EditorEvents[Name]) => void;

/** Speaks with the editor's page: hands commands in, answers to whoever asked, and events to whoever listens. */
export class EditorBridge {
  private send?: (text: string) => void;
  private lastKey = 0;
  private readonly waiting = new Map<number, { text: string; answer: (data: unknown) => void }>();
  private readonly handlers: { event: EditorEventName; handler: Handler<never> }[] = [];

  /** The page is loaded, perhaps anew: it gets the text that it shall hold, then whatever has no answer yet. */
  connect(send: (text: string) => void, html?: string) {
    this.send = send;
    // Nobody waits for an answer: left open, this would go to the next page as well, beside the text of its own.
    if (html)
      send(JSON.stringify({ command: 'dangerouslyPasteHTML', given: [0, html], key: 0 } satisfies EditorCommand));
    for (const { text } of this.waiting.values()) send(text);
  }

  call<Name extends keyof EditorOperations>(command: Name, ...given: Parameters<EditorOperations[Name]>) {
    this.lastKey += 1;
    const key = this.lastKey;
    const text = JSON.stringify({ command, given, key } satisfies EditorCommand);
    const answered = new Promise((answer) => this.waiting.set(key, { text, answer }));
    this.send?.(text);
    return answered as ReturnType<EditorOperations[Name]>;
  }

  /** The returned function ends it. */
  on<Name extends EditorEventName>(event: Name, handler: Handler<Name>) {
    const entry = { event, handler };
    this.handlers.push(entry);
    return () => {
      this.handlers.splice(this.handlers.indexOf(entry), 1);
    };
  }

  receive(text: string) {
    const message = JSON.parse(text) as EditorMessage;
    if (message.type === 'answer') {
      this.waiting.get(message.key)?.answer(message.data);
      this.waiting.delete(message.key);
      return;
    }
    for (const { event, handler } of [...this.handlers]) {
      if (event === message.type) handler(message.data as never);
    }
  }
}
