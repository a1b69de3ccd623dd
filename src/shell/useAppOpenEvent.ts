import { useEffect } from 'react';
import { TrackingEvent, useAws } from '@/services/trackingEvent';
import { AppOpenSource } from '@/services/trackingVocabulary';

/** One event for each run, as soon as product analytics takes it. */
export function useAppOpenEvent() {
  const isTracking = useAws();
  useEffect(() => {
    if (isTracking) TrackingEvent.logAppOpen(AppOpenSource.ALL);
  }, [isTracking]);
}
