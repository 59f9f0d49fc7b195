/**
 * The clock of the device, which people and time servers set, and which may be wrong by years. What happens to a
 * tournament, and what people read, goes by `backendNow` instead.
 */
export const deviceNow = () => Date.now()

/** Both clocks of the device at one moment, in milliseconds. Nobody can set the steady one, but it may stand still in sleep. */
export interface Clocks {
  steady: number
  device: number
}

export const readClocks = (): Clocks => ({ steady: performance.now(), device: deviceNow() })

/** Tells how long ago it was started, whatever has become of one of the clocks: sleep counts, and no time is negative. */
export function startStopwatch(): () => number {
  const start = readClocks()
  return () => {
    const { steady, device } = readClocks()
    return Math.max(steady - start.steady, device - start.device)
  }
}
