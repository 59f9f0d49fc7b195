/**
 * Lets askers take turns at what keeps the whole process busy: one piece of work each time round, and between two pieces
 * whatever else has arrived is looked at. However much somebody sends at once, others wait for one piece of his.
 */
export function createRounds() {
  const lines = new Map<string, (() => void)[]>()
  let isGoing = false

  function next() {
    const [first] = lines
    if (!first) {
      isGoing = false
      return
    }
    const [asker, line] = first
    lines.delete(asker)
    line.shift()?.()
    // Behind the others.
    if (line.length) lines.set(asker, line)
    setImmediate(next)
  }

  return async (asker: string): Promise<void> => {
    if (!isGoing) {
      isGoing = true
      setImmediate(next)
      return
    }
    const line = lines.get(asker) ?? []
    lines.set(asker, line)
    await new Promise<void>((called) => line.push(called))
  }
}
