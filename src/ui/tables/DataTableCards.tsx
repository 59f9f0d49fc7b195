import { Button, VisuallyHidden } from '@mantine/core'
import { ArrowDown, ArrowUp, ArrowUpDown } from 'lucide-react'
import { Fragment } from 'react'
import { Menu } from '../dialogs/Menu.tsx'
import { Row } from '../lists/Row.tsx'
import { RowList } from '../lists/RowList.tsx'
import { RowTick } from '../lists/RowTick.tsx'
import { SelectAll } from '../lists/SelectAll.tsx'
import classes from './DataTableCards.module.css'
import { type Arrangement, nameColumn, nextOrder } from './data-table.ts'

/** A `DataTable` on a phone: a column names the card, marks stand before it, the others below with their headings. */
export function DataTableCards<Entry extends { id: string }>(props: Arrangement<Entry>) {
  const { rows, columns, order, onOrder, leading, onOpen, linkTo, selection, isTickable, total } = props
  const { actions, hasLongActions } = props
  const name = nameColumn(columns)
  const marks = columns.filter(({ isMark }) => isMark)
  const main = columns.find(({ isMain }) => isMain)
  const shown = columns.filter(
    (column) => column !== name && column !== main && !column.isMark && !column.isHiddenOnPhone,
  )
  const sortable = columns.filter(({ value }) => value)
  const sorted = sortable.find(({ id }) => id === order?.by)
  const Arrow = !sorted ? ArrowUpDown : order?.isDescending ? ArrowDown : ArrowUp
  const content = ({ cell, value }: (typeof columns)[number], row: Entry) => (cell ? cell(row) : value?.(row))
  const figures = (row: Entry) => ({
    title: name && content(name, row),
    caption: shown.length > 0 && (
      <dl className={classes.facts}>
        {shown.map((column) => {
          const told = content(column, row)
          // A heading alone would only take room, and so would a dash without one.
          if (told === false || told == null || told === '' || told === '-') return null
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
    ),
    figure: main && content(main, row),
  })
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
          <Row
            key={row.id}
            to={linkTo?.(row)}
            onClick={onOpen && (() => onOpen(row))}
            leading={
              <>
                {selection && isTickable?.(row) !== false && (
                  <RowTick id={row.id} isTicked={selection[0].has(row.id)} onTick={selection[1]} />
                )}
                {marks.map((column) => (
                  <Fragment key={column.id}>{content(column, row)}</Fragment>
                ))}
                {leading?.(row)}
              </>
            }
            {...figures(row)}
            actions={actions?.(row)}
            hasLongActions={hasLongActions}
          />
        )}
      </RowList>
      {total && <RowList rows={[total]}>{(row) => <Row key={row.id} {...figures(row)} />}</RowList>}
    </>
  )
}
