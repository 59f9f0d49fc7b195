/** What people do, in the words of the table that is printed, with how long each time took. */
export type Deeds = ReturnType<typeof createDeeds>

/**
 * Of an even number it takes the upper middle, so 4, 1, 3, 2 give 3; an empty list gives 0.
 */
export const middleOf = (times: number[]) =>
  times.toSorted((one, other) => one - other)[Math.floor(times.length / 2)] ?? 0

const FIGURES = ['times', 'median, ms', 'slowest, ms']
const NAME_WIDTH = 50

export const printLine = (name: string, figures: unknown[], width = 13) =>
  console.log(name.padEnd(NAME_WIDTH) + figures.map((figure) => `${figure}`.padStart(width)).join(''))

export function createDeeds() {
  const deeds = new Map<string, number[]>()
  return {
    // A deed that fails leaves no time behind, and its error goes on to the caller. Reading and
    // storing the list happen without a pause between, so deeds running together lose nothing.
    async time<T>(name: string, deed: () => Promise<T>): Promise<T> {
      const since = performance.now()
      const answer = await deed()
      deeds.set(name, [...(deeds.get(name) ?? []), performance.now() - since])
      return answer
    },
    print() {
      printLine('', FIGURES)
      for (const [name, times] of deeds)
        printLine(name, [times.length, Math.round(middleOf(times)), Math.round(Math.max(...times))])
    },
  }
}
