import { useState } from 'react';

/**
 * Recreates a web view whose process the operating system has killed, which happens in the background when memory is
 * low. Otherwise it would stay blank. Pass `reloadKey` as its `key`, and spread `crashHandlers`. If `mayReload` returns
 * false, it does stay blank.
 */
export function useWebViewRecovery(mayReload = () => true) {
  const [reloadKey, setReloadKey] = useState(0);
  const reload = () => {
    if (mayReload()) setReloadKey((count) => count + 1);
  };
  return { reloadKey, crashHandlers: { onContentProcessDidTerminate: reload, onRenderProcessGone: reload } };
}
