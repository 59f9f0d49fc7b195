export const pause = (ms: number) => new Promise<void>((resolve) => setTimeout(resolve, ms))

/** Ends when the page has nothing else to do: what nobody sees yet waits for that. Safari doesn't tell. */
export const idle = () =>
  new Promise<unknown>((resolve) =>
    'requestIdleCallback' in globalThis
      ? requestIdleCallback(resolve, { timeout: 2000 })
      : setTimeout(resolve, 500),
  )
