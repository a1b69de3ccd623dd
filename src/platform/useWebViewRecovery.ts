import { useState } from 'react';

/**
 * The system ends pages in the background when memory is short, and their web view stays empty. Given the key, and told of
 * the end, it makes way for a new one.
 */
export function useWebViewRecovery() {
  const [life, setLife] = useState(0);
  const revive = () => setLife((count) => count + 1);
  return { life, endings: { onContentProcessDidTerminate: revive, onRenderProcessGone: revive } };
}
