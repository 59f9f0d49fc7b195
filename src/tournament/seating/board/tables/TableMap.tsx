/*
 * Lays out all tables as a list with a strip of number buttons above it when there are several. A
 * button only scrolls the list; the list's scroll handler then works out which table is in front
 * and marks its button, so swiping and tapping end in the same state. Cards are drawn for the
 * first `drawn` tables, and the others get an empty list item.
 */
import { UnstyledButton } from '@mantine/core'
import { useRef, useState } from 'react'
import type { SeatingTable } from '../../seats/seats.ts'
import { TableCard, type TableCardProps } from './TableCard.tsx'
import classes from './TableMap.module.css'

/**
 * `table` and `breakInfo` differ for each card and are filled in here; the remaining card props
 * are handed to all cards unchanged.
 */
interface TableMapProps extends Omit<TableCardProps, 'table' | 'breakInfo'> {
  tables: SeatingTable[]
  /** Of how many the seats are drawn; the others are only room. */
  drawn: number
  /**
   * Keyed by table number, not by place in the list.
   */
  breaks: Record<number, TableCardProps['breakInfo']>
}

/** Of so many only those in sight are laid out. */
const MANY = 24

/** All tables at one glance, the broken ones last; on a phone one at a time, to be swiped through. */
export function TableMap({ tables: listed, drawn, breaks, ...card }: TableMapProps) {
  // Copied first, because `sort` would reorder the caller's array. The sort is stable, so player
  // counts of 5, 0, 3 become 5, 3, 0 with the order otherwise kept.
  const tables = [...listed].sort((a, b) => Number(!a.active_players) - Number(!b.active_players))
  const list = useRef<HTMLUListElement>(null)
  const [shown, setShown] = useState(0)
  // One table takes one width of the list: index 2 at 390 pixels scrolls to 780, and the scroll
  // handler rounds 780 / 390 back to 2.
  const show = (index: number) =>
    list.current?.scrollTo({ left: index * list.current.clientWidth, behavior: 'smooth' })
  const hasArrivals = ({ seats }: SeatingTable) =>
    seats.some((seat) => seat.player_id !== undefined && card.moved.has(seat.player_id))

  return (
    <>
      {tables.length > 1 && (
        <nav className={classes.strip} aria-label="Столы">
          {tables.map((table, index) => (
            <UnstyledButton
              key={table.table_number}
              aria-label={`Стол ${table.table_number}, игроков ${table.active_players}`}
              aria-current={index === shown || undefined}
              data-arrivals={hasArrivals(table) || undefined}
              data-advice={breaks[table.table_number]?.shouldHighlight || undefined}
              onClick={() => show(index)}
            >
              {table.table_number}
              <small>
                {table.active_players}/{table.max_seats}
              </small>
            </UnstyledButton>
          ))}
        </nav>
      )}
      <ul
        ref={list}
        className={classes.tables}
        data-many={tables.length >= MANY || undefined}
        onScroll={({ currentTarget }) =>
          setShown(Math.round(currentTarget.scrollLeft / currentTarget.clientWidth))
        }
      >
        {tables.map((table, index) => (
          <li key={table.table_number} data-empty={!table.active_players || undefined}>
            {index < drawn && <TableCard table={table} breakInfo={breaks[table.table_number]} {...card} />}
          </li>
        ))}
      </ul>
    </>
  )
}
