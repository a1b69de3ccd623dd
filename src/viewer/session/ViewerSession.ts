import { ObservableValue } from '@/platform/basics/observableValue';
import { dispatch } from '@/services/storeAccess';
import type { ScreenKey } from '@/state/navigation/navigationService';
import { addSocketsOn, removeSockets, type SocketRegistration } from '@/state/websocket/websocketSlice';
import { CommentDialogs } from './CommentDialogs';
import type { RenderDialog } from './OpenDialog';
import { OpenViewer } from './OpenViewer';
import type { ViewerParams } from './openingParams';
import { SharedAnnotations } from './SharedAnnotations';
import { SharedPages } from './SharedPages';
import { SignInDialogs } from './SignInDialogs';

/**
 * What the features of an open document share. Ends when the viewer closes.
 *
 * Most functions take only the part that they touch: `viewer`, `pages`, which includes the viewer, or `annotations`,
 * which includes both.
 */
export class ViewerSession {
  readonly viewer: OpenViewer;
  readonly pages: SharedPages;
  readonly annotations: SharedAnnotations;
  readonly comments = new CommentDialogs();
  readonly signIn: SignInDialogs;
  /** A dialog that belongs to the document, such as its menu. Closes together with the viewer. */
  readonly dialog = new ObservableValue<RenderDialog | undefined>(undefined);
  /** State of the file in a cloud drive. If it is out of date, closing the document may lose changes there. */
  driveCopy = { isBehind: false, isFinishing: false, finish: async () => true };
  /** True once the user's permissions have changed. Only reopening the document shows what they are now. */
  readonly hasAccessChanged = new ObservableValue(false);

  private onLeavingDecided?: (isLeaving: boolean) => void;
  private readonly listeners: SocketRegistration[] = [];
  private endWaiting = () => {};
  /** Resolves when the session ends. */
  readonly hasEnded = new Promise<void>((resolve) => {
    this.endWaiting = resolve;
  });

  constructor(
    readonly params: ViewerParams,
    screen?: ScreenKey,
  ) {
    this.viewer = new OpenViewer(params.viewerId, params.passwordProps, screen);
    this.pages = new SharedPages(this.viewer);
    this.annotations = new SharedAnnotations(this.pages);
    this.signIn = new SignInDialogs(params.fromShareExtension);
  }

  /** Subscribes to socket events until the session ends. Returns the function that unsubscribes earlier. */
  readonly listen = (listeners: Omit<SocketRegistration, 'owner'>[]) => {
    // With an owner, closing this session late doesn't remove the listeners of the next one.
    const owned = listeners.map((listener) => ({ ...listener, owner: this.viewer.id }));
    this.listeners.push(...owned);
    dispatch(addSocketsOn(owned));
    return () => {
      dispatch(removeSockets(owned));
    };
  };

  /**
   * Waits for the user's decision to leave, before something from outside opens. Resolves to true once the viewer may
   * be closed, which is then up to the caller.
   */
  waitForLeaving(): Promise<boolean> {
    this.decideLeaving(false);
    void this.hasEnded.then(() => this.decideLeaving(true));
    return new Promise((resolve) => {
      this.onLeavingDecided = resolve;
    });
  }

  /** Returns false if nothing waits for the decision. */
  decideLeaving(isLeaving: boolean): boolean {
    const decide = this.onLeavingDecided;
    this.onLeavingDecided = undefined;
    decide?.(isLeaving);
    return !!decide;
  }

  end() {
    dispatch(removeSockets(this.listeners.splice(0)));
    this.endWaiting();
    this.viewer.end();
  }
}
