/** The router numbers the entries of the browser's history. */
export const entryOf = (state: unknown) => (state as { idx?: number } | null)?.idx ?? 0

/**
 * A page over which something was opened has a second entry in the history: the step from there to the first one closes
 * what is open. Once nothing is, it leads on.
 */
export const secondEntries = new Set<number>()

/** What the router keeps with the open entry, for the page that it leads to. */
export const readEntryState = () => history.state?.usr
