import { useState } from 'react';

/**
 * The system ends pages in the background when memory is short, and their web view stays empty. Given the key, and told of
 * the end, it makes way for a new one.
 */
export function useWebViewRecovery() {
  const [reloadKey, setReloadKey] = useState(0);
  const reload = () => setReloadKey((count) => count + 1);
  return { reloadKey, crashHandlers: { onContentProcessDidTerminate: reload, onRenderProcessGone: reload } };
}
