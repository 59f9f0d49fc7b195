/** Whose time counts. The application sets it to the backend's; on a server, and in tests, it is the machine's own. */
export const clock: { now?: () => number } = {}
