import { RouteStack } from './RouteStack';
import { HomeRoute } from './routes';

/** What the Documents tab holds: its screens keep the tab bar. */
export const HomeStack = () => <RouteStack routes={HomeRoute} />;
