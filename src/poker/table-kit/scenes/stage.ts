interface Timing {
  delay?: number
  duration: number
  easing?: string
}

/**
 * Moves things on a table that already shows how everything ends: each comes from where it was, so that whatever is
 * broken off leaves nothing behind. Only places and strengths change, which the browser moves by itself.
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
    /** Something that is only there while it flies; its way begins at the upper left corner. */
    fly(element: HTMLElement, keyframes: Keyframe[], timing: Timing) {
      flights.append(element)
      follow(element.animate(keyframes, { fill: 'both', ...timing }), () => element.remove())
    },
    /** Much at once is spread over the next frames, so that none of them comes late. */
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
