/** One timer that is on time also in a hidden tab, whose own timers the browser holds back. */
export function createPunctualTimer(due: () => void) {
  const worker = new Worker(new URL('./punctual-timer.worker.ts', import.meta.url), { type: 'module' })
  worker.onmessage = due
  return {
    /** Replaces what was set before. */
    set: (wait: number) => worker.postMessage(wait),
    stop: () => worker.terminate(),
  }
}
