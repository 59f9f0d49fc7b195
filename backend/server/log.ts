/**
 * Whoever presses Ctrl-S in our terminal would halt this process with its next line. Each process that is started to write
 * there as well undoes this.
 */
export function logWithoutWaiting() {
  for (const output of [process.stdout, process.stderr] as { _handle?: Partial<Handle> }[])
    output._handle?.setBlocking?.(false)
}

/** Node has no other way to write to a terminal without waiting for it. */
interface Handle {
  setBlocking(isBlocking: boolean): void
}
