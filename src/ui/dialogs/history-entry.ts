/**
 * What the browser's history and the router keep with each of its entries, here and nowhere else by the names that they
 * have there.
 */
interface Kept {
  /** The router numbers the entries. */
  idx?: number
  /** Each has a key, except the first one of a page load. */
  key?: string
  /** What was passed on to the page that the entry leads to. */
  usr?: { opened?: string; depth?: number }
  isSecond?: boolean
}

const read = (state: unknown) => (state as Kept | null) ?? {}

/** The number of an entry: of the open one, if no other is given. */
export const entryOf = (state: unknown = history.state) => read(state).idx ?? 0

export const keyOfEntry = (state: unknown = history.state) => read(state).key ?? 'default'

/** What is kept with the open entry, for the page that it leads to. */
export const readEntryState = () => read(history.state).usr

/** Ends with the last step back, which takes the browser a moment. */
let arrival: Promise<unknown> = Promise.resolve()

/** Firefox forgets a step when an entry is added before it has arrived. */
export const afterStep = () => arrival

export function stepBack(go: (by: number) => void) {
  arrival = new Promise((arrive) => {
    // Once everybody has heard of it.
    window.addEventListener('popstate', () => setTimeout(arrive), { once: true, capture: true })
  })
  go(isSecondEntry() ? -2 : -1)
}

/**
 * A page over which something was opened has a second entry in the history: the step from there to the first one closes
 * what is open. Once nothing is, it leads on.
 */
const secondEntries = new Set<number>()
// Loaded anew, a page still has it.
if (globalThis.history?.state?.isSecond) secondEntries.add(entryOf())

export const isSecondEntry = (entry = entryOf()) => secondEntries.has(entry)

/** Another page has taken its place. */
export const forgetSecondEntry = (entry: number) => secondEntries.delete(entry)

/** Gives the open page its second entry, and answers which it is. */
export function addSecondEntry(): number {
  const second = entryOf() + 1
  history.pushState({ ...history.state, idx: second, isSecond: true } satisfies Kept, '')
  secondEntries.add(second)
  return second
}
