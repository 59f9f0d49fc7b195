/*
 * Draws the rows as a list of cards, with the tools for ticking and sorting above it and a total,
 * if there is one, in a list of its own below. Nothing is sorted here: the rows are drawn as they
 * arrive, and a choice in the menu only hands the next order to `onOrder`. What all cards share
 * travels in `settings`, while what differs between them is worked out per row, so that the
 * memoised card can compare plain values.
 */
import { Button, VisuallyHidden } from '@mantine/core'
import { ArrowDown, ArrowUp, ArrowUpDown } from 'lucide-react'
import { Fragment, memo } from 'react'
import { Menu } from '../dialogs/Menu.tsx'
import { Row } from '../lists/Row.tsx'
import { RowList } from '../lists/RowList.tsx'
import { RowTick } from '../lists/RowTick.tsx'
import { SelectAll } from '../lists/SelectAll.tsx'
import classes from './DataTableCards.module.css'
import { type Arrangement, nameColumn, nextOrder, type SingleRow } from './data-table.ts'

/** A `DataTable` on a phone: a column names the card, marks stand before it, the others below with their headings. */
export function DataTableCards<Entry extends { id: string }>(props: Arrangement<Entry>) {
  // Whatever isn't named here stays in `settings` and reaches each card, `page` and `onPage`
  // included. A function among them that is made anew on each render would redraw all the cards.
  const { rows, left, order, onOrder, selection, isTickable, total, ...settings } = props
  const sortable = settings.columns.filter(({ value }) => value)
  // Undefined without an order, and also when the order names a column without a `value`; the
  // button then shows its general word and the double arrow.
  const sorted = sortable.find(({ id }) => id === order?.by)
  const Arrow = !sorted ? ArrowUpDown : order?.isDescending ? ArrowDown : ArrowUp
  return (
    <>
      <div className={classes.tools}>
        {selection && (
          <SelectAll rows={isTickable ? rows.filter(isTickable) : rows} selection={selection} showsLabel />
        )}
        {sortable.length > 1 && (
          <Menu position="bottom-end">
            <Menu.Target>
              <Button variant="subtle" color="gray" leftSection={<Arrow size={16} />}>
                {sorted?.heading ?? 'Сортировка'}
              </Button>
            </Menu.Target>
            <Menu.Dropdown>
              {sortable.map((column) => (
                <Menu.Item key={column.id} onClick={() => onOrder(nextOrder(column, order))}>
                  {column.heading}
                </Menu.Item>
              ))}
            </Menu.Dropdown>
          </Menu>
        )}
      </div>
      <RowList rows={rows}>
        {(row) => (
          <Card
            key={row.id}
            {...settings}
            row={row}
            hasLeft={left.has(row.id)}
            isTicked={selection?.[0].has(row.id)}
            onTick={isTickable?.(row) === false ? undefined : selection?.[1]}
          />
        )}
      </RowList>
      {total && (
        <RowList rows={[total]}>
          {(row) => <Card key={row.id} columns={settings.columns} row={row} />}
        </RowList>
      )}
    </>
  )
}

/**
 * Deals the columns out to the places of a `Row`: marks lead, the name is the title, the main one
 * the figure, the rest the caption. A column that is both name and main is drawn in both places.
 */
function DrawnCard<Entry extends { id: string }>(props: SingleRow<Entry>) {
  const { row, hasLeft, columns, leading, onOpen, linkTo, actions, hasLongActions, isTicked, onTick } = props
  const name = nameColumn(columns)
  const main = columns.find(({ isMain }) => isMain)
  // `isHiddenOnPhone` counts only here: a mark, the name or the main column is drawn in spite of
  // it.
  const shown = columns.filter(
    (column) => column !== name && column !== main && !column.isMark && !column.isHiddenOnPhone,
  )
  const content = ({ cell, value }: (typeof columns)[number]) => (cell ? cell(row) : value?.(row))
  return (
    <Row
      to={linkTo?.(row)}
      onClick={onOpen && (() => onOpen(row))}
      leading={
        <>
          {onTick && <RowTick id={row.id} isTicked={isTicked} onTick={onTick} />}
          {columns.map((column) => column.isMark && <Fragment key={column.id}>{content(column)}</Fragment>)}
          {leading?.(row)}
        </>
      }
      title={name && content(name)}
      caption={
        shown.length > 0 && (
          <dl className={classes.facts}>
            {shown.map((column) => {
              // Only plain values are recognised as empty below. A 0 is kept with its heading, and
              // an element that draws nothing still counts as content.
              const told = content(column)
              // A heading alone would only take room, and so would a dash without one.
              if (told === false || told == null || told === '' || told === '-') return null
              // A long dash, such as `formatKnown(null)` gives, stays under a visible heading,
              // where it tells that the value is unknown.
              if (told === '—' && column.saysItself) return null
              return (
                <div key={column.id}>
                  {column.saysItself ? (
                    <VisuallyHidden component="dt">{column.heading}</VisuallyHidden>
                  ) : (
                    <dt>{column.heading}</dt>
                  )}
                  <dd>{told}</dd>
                </div>
              )
            })}
          </dl>
        )
      }
      figure={main && content(main)}
      actions={actions?.(row)}
      hasLongActions={hasLongActions}
      hasLeft={hasLeft}
    />
  )
}

/**
 * `memo` loses the type parameter, and the cast brings it back. Props are compared one by one, so
 * a card gets `isTicked` as a boolean and not the whole set: a tick then changes the props of its
 * own card alone.
 */
const Card = memo(DrawnCard) as typeof DrawnCard
