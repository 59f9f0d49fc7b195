import type { ReactNode } from 'react'
import type { Selection } from '../lists/selection.ts'

type Value = string | number | boolean | null | undefined

export interface Column<Row> {
  id: string
  heading: string
  /** What the column is sorted by, and what it shows where there is no `cell`. Without it nobody can sort by it. */
  value?: (row: Row) => Value
  cell?: (row: Row) => ReactNode
  /** Stands before the column that names the row: a place or another short mark. */
  isMark?: boolean
  /** Figures stand at the right, so that their digits line up. */
  isFigure?: boolean
  /** What rows are compared by: a card shows it large at its right, without the heading. */
  isMain?: boolean
  /** Clear without its heading, such as a date: where columns become cards only screen readers get that. */
  saysItself?: boolean
  /** Little enough to be left out where columns become cards. */
  isHiddenOnPhone?: boolean
}

export interface Order {
  /** The column's id. */
  by: string
  isDescending?: boolean
}

/** What a table's rows show, and what can be done with them. */
export interface RowSettings<Row> {
  /** Names the table for screen readers: «Участники клуба». */
  label: string
  /** The first one that is no mark names the row. Write them outside the component: rows are drawn anew when they change. */
  columns: readonly Column<Row>[]
  /** The picture beside the name. */
  leading?: (row: Row) => ReactNode
  /** A press on the row does this … */
  onOpen?: (row: Row) => void
  /** … or leads to this address. */
  linkTo?: (row: Row) => string
  /** Buttons at the end of each row. */
  actions?: (row: Row) => ReactNode
  /** They carry words: on a phone they take a line of their own. */
  hasLongActions?: boolean
  /** Lets rows be ticked, with the state that keeps which; what is done to them stands in the page. */
  selection?: Selection
  /** Which of them; without it all. */
  isTickable?: (row: Row) => boolean
  /** The last row, which sums the others up and stays where it is. */
  total?: Row
}

/** What both arrangements, columns and cards, are given. */
export interface Arrangement<Row> extends RowSettings<Row> {
  rows: readonly Row[]
  /** Who is still shown, though he has gone. */
  left: ReadonlySet<string>
  order: Order | undefined
  onOrder: (order: Order) => void
  /** Where there are pages; a phone scrolls. */
  page: number
  onPage: (page: number) => void
}

/** What one row is drawn from: as long as it stays the same, the row isn't drawn anew. */
export interface SingleRow<Row>
  extends Pick<RowSettings<Row>, 'columns' | 'leading' | 'onOpen' | 'linkTo' | 'actions' | 'hasLongActions'> {
  row: Row
  hasLeft?: boolean
  isTicked?: boolean
  onTick?: Selection[1]
}

/** What a row is called by; on a phone it is the title of the card. */
export const nameColumn = <Row>(columns: readonly Column<Row>[]) => columns.find(({ isMark }) => !isMark)

const collator = new Intl.Collator('ru', { numeric: true, sensitivity: 'base' })

const isNothing = (value: Value) => value === null || value === undefined || value === ''

function compare(a: Value, b: Value): number {
  if (typeof a === 'string' || typeof b === 'string') return collator.compare(String(a), String(b))
  return Number(a) - Number(b)
}

/** Equal rows keep their order, and rows without a value come last either way. */
export function sortRows<Row>(rows: readonly Row[], columns: readonly Column<Row>[], order?: Order): Row[] {
  const value = columns.find(({ id }) => id === order?.by)?.value
  if (!value) return [...rows]
  const direction = order?.isDescending ? -1 : 1
  return rows
    .map((row) => ({ row, key: value(row) }))
    .sort((a, b) => {
      if (isNothing(a.key) || isNothing(b.key)) return Number(isNothing(a.key)) - Number(isNothing(b.key))
      return direction * compare(a.key, b.key)
    })
    .map(({ row }) => row)
}

/** Figures are read from the largest, words from the first letter; a second press turns the order round. */
export function nextOrder<Row>({ id, isFigure = false }: Column<Row>, order?: Order): Order {
  return { by: id, isDescending: order?.by === id ? !order.isDescending : isFigure }
}
