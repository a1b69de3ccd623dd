import { RouteStack } from './RouteStack';
import { HomeRoute } from './routes';

/** Screens inside the Documents tab, which keep the tab bar visible. */
export const HomeStack = () => <RouteStack routes={HomeRoute} />;
