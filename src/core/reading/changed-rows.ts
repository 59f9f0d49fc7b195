export interface RowWithId {
  id: string
}

/**
 * Which rows of a list have changed since it was last read; at first, all of them. A reading takes what there is
 * and reports when it has succeeded: what changed meanwhile, or could not be read, stays for the next one.
 */
export class ChangedRows {
  #changes = 1
  #lastOfAll = 1
  #wholeReadAt = 0
  #ids = new Map<string, number>()

  add(ids: readonly string[] | null) {
    this.#changes++
    if (ids) for (const id of ids) this.#ids.set(id, this.#changes)
    else this.#lastOfAll = this.#changes
  }

  /** Whether there is something that the next reading has to look at. */
  get isWaiting() {
    return this.#ids.size > 0 || this.#lastOfAll > this.#wholeReadAt
  }

  /** `ids` is null when the whole list has to be read. */
  take(): { ids: string[] | null; done(): void } {
    const until = this.#changes
    const readsWhole = this.#lastOfAll > this.#wholeReadAt || !this.#ids.size
    return {
      ids: readsWhole ? null : [...this.#ids.keys()],
      done: () => {
        if (readsWhole) this.#wholeReadAt = Math.max(this.#wholeReadAt, until)
        for (const [id, at] of this.#ids) if (at <= until) this.#ids.delete(id)
      },
    }
  }
}

/** At one end, or wherever the order of the list puts them. */
export type NewRows<Row> = 'first' | 'last' | ((one: Row, other: Row) => number)

/** The list with the rows that were read again: changed ones in place, gone ones left out, new ones where they belong. */
export function mergeRows<Row extends RowWithId>(
  list: Row[],
  ids: readonly string[],
  fresh: Row[],
  newRows: NewRows<Row> = 'last',
): Row[] {
  const read = new Map(fresh.map((row) => [row.id, row]))
  const asked = new Set(ids)
  const kept = list.flatMap((row) => {
    const now = read.get(row.id)
    read.delete(row.id)
    return now ?? (asked.has(row.id) ? [] : row)
  })
  if (newRows === 'first') return [...read.values(), ...kept]
  const merged = [...kept, ...read.values()]
  return newRows === 'last' ? merged : merged.sort(newRows)
}
