interface Turn {
  begun: Promise<unknown>
  ended: Promise<void>
  end: () => void
  /** Deeds that can go out together share one, as long as it hasn't begun. */
  isShared: boolean
  hasBegun: boolean
  deeds: number
}

/** By line: the last one. */
const lines = new Map<string, Turn>()

function addTurn(line: string, isShared: boolean) {
  const begun = lines.get(line)?.ended ?? Promise.resolve()
  let end = () => {}
  const left = new Promise<void>((resolve) => {
    end = resolve
  })
  const turn: Turn = { begun, ended: begun.then(() => left), end, isShared, hasBegun: false, deeds: 0 }
  begun.then(() => {
    turn.hasBegun = true
  })
  lines.set(line, turn)
  return turn
}

function leave(line: string, turn: Turn) {
  if (--turn.deeds) return
  turn.end()
  if (lines.get(line) === turn) lines.delete(line)
}

/** The place of what is being begun right now. */
let kept: { line: string; turn: Turn } | undefined

/**
 * Stands in line for something that can only be begun once an answer is there, such as the way back from a deed that is on its
 * way. The result begins it, in this place.
 */
export function keepPlace(line: string) {
  const place = { line, turn: addTurn(line, false) }
  place.turn.deeds++
  return (begin: () => void) => {
    kept = place
    begin()
    kept = undefined
    leave(line, place.turn)
  }
}

/** Stands in line behind what was pressed before. Whoever has had his answer calls `end`, and the next one begins. */
export function takeTurn(line: string, isShared = false) {
  const last = kept?.line === line ? kept.turn : lines.get(line)
  const isOpen = last && (last === kept?.turn || (isShared && last.isShared && !last.hasBegun))
  const turn = isOpen ? last : addTurn(line, isShared)
  turn.deeds++
  return { begun: turn.begun, end: () => leave(line, turn) }
}

/** When all that was pressed in a line by now has been answered. */
export const untilAnswered = (line: string) => lines.get(line)?.ended ?? Promise.resolve()
