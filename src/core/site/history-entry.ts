/** The router numbers the entries of the browser's history. */
export const entryOf = (state: unknown) => (state as { idx?: number } | null)?.idx ?? 0
