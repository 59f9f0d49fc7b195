/** The router numbers the entries of the browser's history. */
export const entryOf = (state: unknown) => (state as { idx?: number } | null)?.idx ?? 0

/** What the router keeps with the open entry, for the page that it leads to. */
export const readEntryState = () => history.state?.usr
