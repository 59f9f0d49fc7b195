/*
 * Draws the rows as a table, cut into pages on the screen and whole on paper. The page and the
 * order belong to the caller: headings and page buttons only report what was pressed, and the new
 * values come back as props. Ticking everything is offered for the tickable rows of all pages, not
 * just those drawn. Each row is memoised and gets its own state as plain values beside the shared
 * settings.
 */
import { UnstyledButton } from '@mantine/core'
import { useMergedRef, useResizeObserver } from '@mantine/hooks'
import { ArrowDown, ArrowUp } from 'lucide-react'
import { memo, useRef } from 'react'
import { Pages } from '../lists/Pages.tsx'
import { RowTick } from '../lists/RowTick.tsx'
import { SelectAll } from '../lists/SelectAll.tsx'
import { PressArea } from '../surfaces/PressArea.tsx'
import { useIsPrinted } from '../theme/use-screen.ts'
import classes from './DataTableColumns.module.css'
import {
  type Arrangement,
  type Column,
  nameColumn,
  nextOrder,
  type Order,
  type SingleRow,
} from './data-table.ts'

const LONGEST_PAGE = 100

/** A `DataTable` where there is room for columns; a long one is read in pages. */
export function DataTableColumns<Row extends { id: string }>(props: Arrangement<Row>) {
  const { label, rows, left, order, onOrder, selection, isTickable, total, onPage, ...settings } = props
  // On paper there are no pages to turn, so one page takes in all the rows.
  const length = useIsPrinted() ? rows.length : LONGEST_PAGE
  const pages = Math.ceil(rows.length / length)
  // The list may have become shorter than the page asked for: with 250 rows there are 3 pages, so
  // page 5 becomes 3, `start` is 200 and the last 50 rows are drawn. Without rows on the screen
  // the page is 0 and the slice is empty.
  const page = Math.min(props.page, pages)
  const start = (page - 1) * length
  const top = useRef<HTMLDivElement>(null)
  const [frame, frameSize] = useResizeObserver<HTMLDivElement>()
  const [table, tableSize] = useResizeObserver<HTMLTableElement>()
  // Up to one pixel more doesn't count: a table of 800.5 in a frame of 800 isn't too wide, one of
  // 802 is.
  const isTooWide = tableSize.width > frameSize.width + 1
  // The next page would otherwise be met at the height where the last one was left, since the
  // buttons stand below the table.
  const turnTo = (next: number) => {
    onPage(next)
    top.current?.scrollIntoView()
  }
  // Two refs share the frame, one to measure it and one to scroll to it. `|| undefined` leaves the
  // data attribute out, where React would write a plain `false` as text and a selector for the
  // bare attribute would still match.
  return (
    <>
      <div ref={useMergedRef(frame, top)} className={classes.frame} data-too-wide={isTooWide || undefined}>
        <table ref={table} className={classes.table} aria-label={label}>
          <thead>
            <tr>
              {selection && (
                <th className={classes.tick}>
                  <SelectAll rows={isTickable ? rows.filter(isTickable) : rows} selection={selection} />
                </th>
              )}
              {settings.columns.map((column) => (
                <Heading key={column.id} column={column} order={order} onOrder={onOrder} />
              ))}
              {settings.actions && (
                <th scope="col" className={classes.deeds} data-figure>
                  Действия
                </th>
              )}
            </tr>
          </thead>
          <tbody>
            {rows.slice(start, start + length).map((row) => (
              <TableRow
                key={row.id}
                {...settings}
                row={row}
                hasLeft={left.has(row.id)}
                isTicked={selection?.[0].has(row.id)}
                onTick={selection?.[1]}
                isTickable={isTickable?.(row) !== false}
              />
            ))}
          </tbody>
          {total && (
            <tfoot>
              <TableRow columns={settings.columns} row={total} />
            </tfoot>
          )}
        </table>
      </div>
      <Pages total={pages} page={page} onPage={turnTo} />
    </>
  )
}

interface HeadingProps<Row> {
  column: Column<Row>
  order: Order | undefined
  onOrder: (order: Order) => void
}

function Heading<Row>({ column, order, onOrder }: HeadingProps<Row>) {
  // False when the table is sorted by another column or by none.
  const direction = order?.by === column.id && (order.isDescending ? 'descending' : 'ascending')
  // An unsorted column gets the downward arrow too, marked by `data-shown` as false.
  const Arrow = direction === 'ascending' ? ArrowUp : ArrowDown
  // `aria-sort` is missing where a column has no `value`, and `none` where it could be sorted by
  // but isn't.
  return (
    <th
      scope="col"
      data-figure={column.isFigure}
      data-mark={column.isMark}
      aria-sort={column.value && (direction || 'none')}
    >
      {column.value ? (
        <UnstyledButton onClick={() => onOrder(nextOrder(column, order))}>
          {column.heading}
          <Arrow size={14} aria-hidden data-shown={Boolean(direction)} />
        </UnstyledButton>
      ) : (
        column.heading
      )}
    </th>
  )
}

/**
 * `onTick` decides whether the row has a cell for the tick, `isTickable` whether a tick stands in
 * it. A row that can't be ticked thus keeps an empty cell, and its other cells stay under their
 * headings.
 */
function DrawnRow<Row extends { id: string }>(props: SingleRow<Row> & { isTickable?: boolean }) {
  const { row, hasLeft, columns, leading, onOpen, linkTo, actions, isTicked, isTickable, onTick } = props
  const name = nameColumn(columns)
  // `inert` takes a row that has left out of reach of pointer, keyboard and screen reader while it
  // is still shown.
  return (
    <tr
      className={classes.row}
      data-pressable={Boolean(onOpen || linkTo) || undefined}
      data-ticked={isTicked || undefined}
      data-left={hasLeft || undefined}
      inert={hasLeft}
    >
      {onTick && (
        <td className={classes.tick}>
          {isTickable && <RowTick id={row.id} isTicked={isTicked} onTick={onTick} />}
        </td>
      )}
      {columns.map((column) => {
        const content = column.cell ? column.cell(row) : column.value?.(row)
        // Compared by identity, which holds because `nameColumn` returns an object out of this
        // same array. If all columns are marks, there is no name, and neither `leading` nor the
        // press area is drawn.
        return column === name ? (
          <th key={column.id} scope="row">
            <div className={classes.first}>
              {leading?.(row)}
              <PressArea to={linkTo?.(row)} onClick={onOpen && (() => onOpen(row))}>
                {content}
              </PressArea>
            </div>
          </th>
        ) : (
          <td key={column.id} data-figure={column.isFigure} data-mark={column.isMark}>
            {content}
          </td>
        )
      })}
      {actions && (
        <td className={classes.deeds}>
          <div className={classes.actions}>{actions(row)}</div>
        </td>
      )}
    </tr>
  )
}

/**
 * The cast keeps the type parameter that `memo` drops. The caller turns `isTickable` into a
 * boolean for each row, so a new function for it doesn't redraw rows by itself.
 */
const TableRow = memo(DrawnRow) as typeof DrawnRow
