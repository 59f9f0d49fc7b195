import { type CSSProperties, type ReactNode, useMemo } from 'react'
import type { SeatingSeat } from '../../seats/seats.ts'
import { CARD_COLUMNS, placeSeats } from './seat-places.ts'
import classes from './TableDrawing.module.css'

interface TableDrawingProps {
  seats: SeatingSeat[]
  /** Stands out from the other tables. */
  tone?: 'final' | 'advice'
  /** What is written on the felt. */
  centre: ReactNode
  /** Figures below it. */
  foot?: string
  /** Keep it the same function while the same seats look the same. */
  children: (seat: SeatingSeat) => ReactNode
}

/** An oval table seen from above, with a card for each seat around it. */
export function TableDrawing({ seats, tone, centre, foot, children }: TableDrawingProps) {
  const { columns, places } = useMemo(() => placeSeats(seats.length), [seats.length])
  const cards = useMemo(
    () =>
      seats.map((seat, index) => (
        <div
          key={seat.seat_number}
          className={classes.place}
          style={{
            gridRow: places[index]?.row,
            gridColumn: `${places[index]?.column} / span ${CARD_COLUMNS}`,
          }}
        >
          {children(seat)}
        </div>
      )),
    [seats, places, children],
  )
  return (
    <div className={classes.table} style={{ '--columns': columns } as CSSProperties}>
      <div className={classes.felt} data-tone={tone} />
      <div className={classes.centre}>{centre}</div>
      {cards}
      {foot && <p className={classes.foot}>{foot}</p>}
    </div>
  )
}
