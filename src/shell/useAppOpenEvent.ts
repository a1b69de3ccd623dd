import { useEffect } from 'react';
import { AppOpenSource } from '@/services/trackingConstants';
import { TrackingEvent, useAws } from '@/services/trackingEvent';

/** One event for each run, as soon as product analytics takes it. */
export function useAppOpenEvent() {
  const isTracking = useAws();
  useEffect(() => {
    if (isTracking) TrackingEvent.logAppOpen(AppOpenSource.ALL);
  }, [isTracking]);
}
