/*
 * Catches errors that its children throw while rendering, reports them and shows a fallback in
 * their place. The fallback receives a callback that clears the failure and renders the children
 * again.
 */
import { Component, type ReactNode } from 'react';
import { StyleSheet } from 'react-native';
import { Crashlog } from '@/services/errors/crashlog';
import { Text } from './Text';

interface ErrorBoundaryProps {
  children: ReactNode;
  renderFallback: (retry: () => void) => ReactNode;
}

export class ErrorBoundary extends Component<ErrorBoundaryProps, { hasFailed: boolean }> {
  static getDerivedStateFromError = () => ({ hasFailed: true });

  state = { hasFailed: false };

  componentDidCatch(error: unknown) {
    Crashlog.reportError(error);
  }

  /**
   * An arrow function keeps `this` bound when a fallback passes it on as a press handler. If the
   * children throw again, the boundary reports that error too and returns to the fallback.
   */
  private readonly retry = () => this.setState({ hasFailed: false });

  render() {
    return this.state.hasFailed ? this.props.renderFallback(this.retry) : this.props.children;
  }
}

const renderUnreadable = () => (
  <Text type="body2" gray style={styles.unreadable}>
    This entry can't be shown.
  </Text>
);

/** Wraps each entry of a list with other users' content, so that a broken one doesn't hide the rest. */
export const EntryBoundary = ({ children }: { children: ReactNode }) => (
  <ErrorBoundary renderFallback={renderUnreadable}>{children}</ErrorBoundary>
);

const styles = StyleSheet.create({ unreadable: { paddingVertical: 12, paddingHorizontal: 24 } });
