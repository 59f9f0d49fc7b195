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

/** Stands in line behind what was pressed before. Whoever has had his answer calls `end`, and the next one begins. */
export function takeTurn(line: string, isShared = false) {
  const last = lines.get(line)
  const turn = isShared && last?.isShared && !last.hasBegun ? last : addTurn(line, isShared)
  turn.deeds++
  return {
    begun: turn.begun,
    end() {
      if (--turn.deeds) return
      turn.end()
      if (lines.get(line) === turn) lines.delete(line)
    },
  }
}

/** When all that was pressed in a line by now has been answered. */
export const untilAnswered = (line: string) => lines.get(line)?.ended ?? Promise.resolve()
