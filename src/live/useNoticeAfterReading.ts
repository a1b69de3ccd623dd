import { useEffect, useState } from 'react';
import { getCurrentScreenState } from '@/state/app/appSelectors';
import { RouteName } from '@/state/navigation/routeName';
import { useAppSelector } from '@/state/storeHooks';

const readingScreens: string[] = [RouteName.VIEWER, RouteName.DOCUMENT_LOADING];

/**
 * Returns a function that tells the user about lost access. An open document shows a notice of its own, so that one
 * comes first.
 */
export function useNoticeAfterReading() {
  const [notice, setNotice] = useState<{ show: () => unknown }>();
  const isReading = readingScreens.includes(useAppSelector(getCurrentScreenState));
  useEffect(() => {
    if (!notice || isReading) return;
    setNotice(undefined);
    notice.show();
  }, [notice, isReading]);
  return (show: () => unknown) => setNotice({ show });
}
