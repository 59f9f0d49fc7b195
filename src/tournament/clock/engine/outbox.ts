import type { ClockAnswer, ClockWrite } from './clock-state.ts'

/**
 * Sends one change of the clock at a time, in the order of the taps. Each holds all of the clock: of those that had to wait for an answer
 * the last one goes for all, on the clock on which the first was made. So a slow line isn't behind for long.
 */
export function openOutbox(
  send: (write: ClockWrite, answered: (answer: ClockAnswer) => void) => void,
  tell: (write: ClockWrite, answer: ClockAnswer) => void,
) {
  let waiting: ClockWrite[] = []
  let isBusy = false

  function sendWaiting() {
    const [first, last] = [waiting[0], waiting.at(-1)]
    if (!first || !last) return
    const together = waiting
    waiting = []
    isBusy = true
    send({ ...last, seen: first.seen }, (answer) => {
      isBusy = false
      // One refusal is enough for all.
      for (const write of answer.outcome === 'refused' ? [last] : together) tell(write, answer)
      sendWaiting()
    })
  }

  return {
    store(write: ClockWrite) {
      waiting.push(write)
      if (!isBusy) sendWaiting()
    },
    /** The page goes, and no answer will reach it. */
    leave: sendWaiting,
  }
}
