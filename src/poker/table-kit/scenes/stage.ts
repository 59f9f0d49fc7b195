interface Timing {
  delay?: number
  duration: number
  easing?: string
}

/**
 * Animates a table that is already drawn in its new state: each thing moves from where it was to where it is, so an
 * animation can be broken off at any time. Only `transform` and `opacity` change: browsers animate those smoothly.
 */
export function createStage(flights: HTMLElement) {
  const running = new Set<Animation>()
  const waiting: (() => void)[] = []
  let frame = 0
  let pace = 1

  function follow(animation: Animation, onEnd?: () => void) {
    animation.playbackRate = pace
    running.add(animation)
    animation.onfinish = () => {
      running.delete(animation)
      onEnd?.()
    }
  }

  function work() {
    waiting.shift()?.()
    frame = waiting.length ? requestAnimationFrame(work) : 0
  }

  return {
    move(element: Element | null | undefined, keyframes: Keyframe[], timing: Timing) {
      if (element) follow(element.animate(keyframes, { fill: 'backwards', ...timing }))
    },
    /** Adds an element for the time of its flight; its transforms count from the table's upper left corner. */
    fly(element: HTMLElement, keyframes: Keyframe[], timing: Timing) {
      flights.append(element)
      follow(element.animate(keyframes, { fill: 'both', ...timing }), () => element.remove())
    },
    /** Spreads work over the next frames, one piece each, so that none of them takes too long. */
    inTurn(...tasks: (() => void)[]) {
      waiting.push(...tasks)
      frame ||= requestAnimationFrame(work)
    },
    setPace(times: number) {
      pace = times
    },
    stop() {
      cancelAnimationFrame(frame)
      frame = 0
      waiting.length = 0
      for (const animation of running) animation.cancel()
      running.clear()
      flights.replaceChildren()
    },
  }
}

export type Stage = ReturnType<typeof createStage>
