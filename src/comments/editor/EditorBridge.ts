import type { EditorCommand, EditorEventName, EditorEvents, EditorMessage, EditorOperations } from './editorMessages';

type Handler<Name extends EditorEventName> = (data: EditorEvents[Name]) => void;

/** Sends commands to the editor's web page, and passes on its responses and events. */
export class EditorBridge {
  private send?: (text: string) => void;
  private lastKey = 0;
  private readonly waiting = new Map<number, { text: string; answer: (data: unknown) => void }>();
  private readonly handlers: { event: EditorEventName; handler: Handler<never> }[] = [];

  /** Called when the page has loaded or reloaded. Sends the content, then all commands without a response. */
  connect(send: (text: string) => void, html?: string) {
    this.send = send;
    // Not sent with `call`: while unanswered, it would be repeated after a reload and duplicate the text.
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

  /** Returns the unsubscribe function. */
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
