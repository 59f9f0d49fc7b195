/** A row of the file, as the room that imports it understands it: somebody, and what is said about him. */
export interface ImportRow {
  /** The number of its line. */
  id: string
  /** Why it can't be stored; the others can. */
  problem?: string
  /** The player whom he was taken for. */
  known: { id: string } | null
  /** Players whom he has been told apart from. */
  others?: string[]
}

/** The rows, of which only one can be about a player. */
export function markRepeated<Row extends ImportRow>(rows: readonly Row[]): Row[] {
  const lineOf = new Map<string, string>()
  return rows.map((row) => {
    if (!row.known) return row
    const other = lineOf.get(row.known.id)
    if (!other) lineOf.set(row.known.id, row.id)
    return { ...row, problem: other && `Тот же игрок, что в строке ${other}` }
  })
}

/** The rows once one of them turned out to be about somebody else. */
export const tellApart = <Row extends ImportRow>(rows: readonly Row[], told: Row): Row[] =>
  markRepeated(
    rows.map((row) =>
      row.id === told.id && row.known
        ? { ...row, known: null, problem: undefined, others: [...(row.others ?? []), row.known.id] }
        : row,
    ),
  )
