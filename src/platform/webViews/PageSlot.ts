import { createContext } from 'react';
import type { ViewStyle } from 'react-native';
import { ObservableValue } from '../basics/observableValue';
import type { PageFrameProps } from './PageFrame.types';

type Receiver = PageFrameProps['onMessage'];

/**
 * Connects a page that runs before its document is known with the `PageFrame` that uses it later. Each page serves only
 * one `PageFrame`, so that it never keeps anything of the previous document.
 */
export class PageSlot {
  /** `page` counts the pages of this slot. */
  readonly state = new ObservableValue<{ page: number; receiver?: Receiver }>({ page: 0 });
  private bufferedMessages: Parameters<Receiver>[] = [];

  /** Ignores what a page still sends while it is being removed. */
  receive(page: number, ...message: Parameters<Receiver>) {
    const current = this.state.get();
    if (page !== current.page) return;
    if (current.receiver) current.receiver(...message);
    else this.bufferedMessages.push(message);
  }

  /** Returns the function that removes the page. */
  claim(receiver: Receiver) {
    const { page } = this.state.get();
    this.state.set({ page, receiver });
    for (const message of this.bufferedMessages.splice(0)) receiver(...message);
    return () => this.state.set({ page: page + 1 });
  }
}

export interface PreparedPageProps {
  slot: PageSlot;
  style: ViewStyle;
  isCovered: boolean;
}

/** Without a slot, a `PageFrame` starts its own page. */
export const PageSlotContext = createContext<PageSlot | undefined>(undefined);
