export const pause = (ms: number) => new Promise<void>((resolve) => setTimeout(resolve, ms))

const AGAIN_MS = 5000

/** Asks for something until it comes: the page can't do without. */
export const insist = <T>(fetch: () => Promise<T>): Promise<T> =>
  fetch().catch(() => pause(AGAIN_MS).then(() => insist(fetch)))

/** Ends when the page has nothing else to do: what nobody sees yet waits for that. Safari doesn't tell. */
export const idle = () =>
  new Promise<unknown>((resolve) =>
    'requestIdleCallback' in globalThis
      ? requestIdleCallback(resolve, { timeout: 2000 })
      : setTimeout(resolve, 500),
  )
