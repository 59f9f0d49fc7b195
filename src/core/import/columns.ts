/** The names that a column may have at its head, in any case and in both languages. */
export type ColumnNames<Field extends string> = Record<Field, readonly string[]>

const plainName = (name: string) => name.toLowerCase().trim().replaceAll('ё', 'е').replace(/\s+/g, ' ')

/** Where each field stands; of several columns with its names the first from the left. */
export function findColumns<Field extends string>(header: readonly string[], names: ColumnNames<Field>) {
  const found = header.map(plainName)
  const fields = Object.entries(names) as [Field, readonly string[]][]
  return Object.fromEntries(
    fields.flatMap(([field, known]) => {
      const wanted = new Set(known.map(plainName))
      const column = found.findIndex((name) => wanted.has(name))
      return column < 0 ? [] : [[field, column]]
    }),
  ) as Partial<Record<Field, number>>
}
