/**
 * The oldest ones for which the build writes scripts and styles; `e2e/platform/browsers.spec.ts` names what they don't know.
 * Chromium and Firefox are three years old. Safari is promised from 16.4, but until 16.2 it lacks nothing that matters.
 */
export const BROWSERS = { safari: '16.2', ios: '16.2', chrome: '120', firefox: '121' }
