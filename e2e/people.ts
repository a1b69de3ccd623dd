// Email addresses of the seeded users.
export const maya = 'maya.lindqvist@fernhill.example';
/**
 * Tests sign in with these addresses and compare them with the service's log, so they must match
 * the seed exactly.
 */
export const clara = 'clara.jensen@harborpine.example';
export const tomas = 'tomas.herrera@harborpine.example';
export const ingrid = 'ingrid.solberg@harborpine.example';
export const daniel = 'daniel.okafor@harborpine.example';
/**
 * Must start without a Zurava, because the onboarding tests have this user join one.
 */
export const priya = 'priya.nair@harborpine.example';
export const sofia = 'sofia.castell@castell.example';
export const henrik = 'henrik.aalto@northquay.example';
export const walter = 'walter.brandt@mailbox.example';
export const leo = 'leo.marchetti@mailbox.example';
export const nora = 'nora.whitlock@brindlemoss.example';
