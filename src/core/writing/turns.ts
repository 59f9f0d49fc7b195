/** By line: when the last deed in it has been answered. */
const lines = new Map<string, Promise<void>>()

/** Stands in line behind what was pressed before. Whoever has had his answer calls `end`, and the next one begins. */
export function takeTurn(line: string) {
  const begun = lines.get(line) ?? Promise.resolve()
  let leave = () => {}
  const left = new Promise<void>((resolve) => {
    leave = resolve
  })
  const ended = begun.then(() => left)
  lines.set(line, ended)
  return {
    begun,
    end() {
      leave()
      if (lines.get(line) === ended) lines.delete(line)
    },
  }
}

/** When all that was pressed in a line by now has been answered. */
export const untilAnswered = (line: string) => lines.get(line) ?? Promise.resolve()
