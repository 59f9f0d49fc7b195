export type Row = Record<string, unknown>

/** One column's condition on the rows of a feed. */
export interface Filter {
  column: string
  operator: string
  /** Several for `in`, of which one must fit. */
  operands: string[]
}

const fits: Record<string, (order: number) => boolean> = {
  eq: (order) => order === 0,
  in: (order) => order === 0,
  neq: (order) => order !== 0,
  lt: (order) => order < 0,
  lte: (order) => order <= 0,
  gt: (order) => order > 0,
  gte: (order) => order >= 0,
}

/** Reads `column=operator.value` or `column=in.(a,b)`; null when it says neither. */
export function parseFilter(text: string): Filter | null {
  const [, column, operator, value] = /^([^=]+)=([a-z]+)\.(.*)$/s.exec(text) ?? []
  if (!column || !operator || value === undefined || !Object.hasOwn(fits, operator)) return null
  if (operator !== 'in') return { column, operator, operands: [value] }
  const list = /^\((.*)\)$/s.exec(value)?.[1]
  return list === undefined ? null : { column, operator, operands: list.split(',').map((one) => one.trim()) }
}

/** As in the database, a column without a value fits no condition. */
export function passes({ column, operator, operands }: Filter, row: Row): boolean {
  const value = row[column]
  if (value === null || value === undefined) return false
  return operands.some((operand) => fits[operator]?.(compare(value, operand)))
}

const INSTANT = /^\d{4}-\d\d-\d\dT/

function compare(value: unknown, operand: string): number {
  if (typeof value === 'number') return value - Number(operand)
  const text = String(value)
  if (INSTANT.test(text)) return Date.parse(text) - Date.parse(operand)
  return text === operand ? 0 : text < operand ? -1 : 1
}
