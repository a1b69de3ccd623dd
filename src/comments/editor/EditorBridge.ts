import type { EditorCommand, EditorEventName, EditorEvents, EditorMessage, EditorOperations } from './editorMessages';

type Handler<Name extends EditorEventName> = (data: EditorEvents[Name]) => void;

/** Speaks with the editor's page: hands commands in, answers to whoever asked, and events to whoever listens. */
export class EditorBridge {
  private send?: (text: string) => void;
  private unsent: string[] = [];
  private lastKey = 0;
  private readonly waiting = new Map<number, (answer: unknown) => void>();
  private readonly handlers: { event: EditorEventName; handler: Handler<never> }[] = [];

  /** The page is loaded: what was asked before goes first. */
  connect(send: (text: string) => void) {
    this.send = send;
    for (const text of this.unsent.splice(0)) send(text);
  }

  call<Name extends keyof EditorOperations>(command: Name, ...given: Parameters<EditorOperations[Name]>) {
    this.lastKey += 1;
    const key = this.lastKey;
    const text = JSON.stringify({ command, given, key } satisfies EditorCommand);
    const answer = new Promise((resolve) => this.waiting.set(key, resolve));
    if (this.send) this.send(text);
    else this.unsent.push(text);
    return answer as ReturnType<EditorOperations[Name]>;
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
      this.waiting.get(message.key)?.(message.data);
      this.waiting.delete(message.key);
      return;
    }
    for (const { event, handler } of [...this.handlers]) {
      if (event === message.type) handler(message.data as never);
    }
  }
}
