import { useEffect } from 'react';
import { AppOpenSource } from '@/services/tracking/trackingConstants';
import { TrackingEvent, useAws } from '@/services/tracking/trackingEvent';

/** Sends one event per app start, as soon as analytics is ready. */
export function useAppOpenEvent() {
  const isTracking = useAws();
  useEffect(() => {
    if (isTracking) TrackingEvent.logAppOpen(AppOpenSource.ALL);
  }, [isTracking]);
}
