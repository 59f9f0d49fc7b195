/*
 * Draws the table with its seats and bets on one scale, percent of the box, so that marks, grid
 * and rail outline line up. It keeps no state: a click on a mark reports the seat number and
 * whether it was a bet through `onSelect`, and the parent answers with new `selected` and
 * `isEditingBets` props. The line layers use a 100 by 100 `viewBox` stretched without keeping
 * proportions, which makes one unit one percent in either direction.
 */
import { UnstyledButton } from '@mantine/core'
import type { CSSProperties } from 'react'
import { TableFelt } from '../felt/TableFelt.tsx'
import type { LayoutMode, SeatPosition } from '../places.ts'
import classes from './Calibration.module.css'

/** Where the felt ends, in percent of the box. */
export const RAIL_BOUNDS = {
  desktop: { left: 24, right: 76, top: 10, bottom: 90 },
  telegram: { left: 14, right: 86, top: 10, bottom: 90 },
}

const FELT = '#0d5c2e'
/**
 * The edges at 0 and 100 are left out. Each number draws one vertical and one horizontal line.
 */
const TENTHS = [10, 20, 30, 40, 50, 60, 70, 80, 90]

const at = ({ x, y }: SeatPosition): CSSProperties => ({ left: `${x}%`, top: `${y}%` })

export interface Shown {
  grid: boolean
  rail: boolean
  /**
   * Hides the bet marks as well as the lines that join them to their seats.
   */
  bets: boolean
}

interface CalibrationPreviewProps {
  mode: LayoutMode
  seats: readonly SeatPosition[]
  /**
   * Distances from the seat with the same index, not places on the table; a missing one counts as
   * no distance.
   */
  offsets: readonly SeatPosition[]
  selected: number
  isEditingBets: boolean
  shown: Shown
  onSelect: (seat: number, isBet: boolean) => void
}

/** The table with a mark for every seat and every bet, as large as what will stand there. */
export function CalibrationPreview(props: CalibrationPreviewProps) {
  const { mode, seats, offsets, selected, isEditingBets, shown, onSelect } = props
  // `right` and `bottom` are measured from the left and top edges, while CSS `inset` counts from
  // the opposite ones, hence `100 - right` below. On desktop the inset is 10% 24% 10% 24%.
  const { left, right, top, bottom } = RAIL_BOUNDS[mode]
  // Undefined when the layout has no seat of that number; the caption then leaves its figures
  // empty.
  const seat = seats[selected]
  const offset = offsets[selected] ?? { x: 0, y: 0 }
  // A bet hangs on its seat, so moving the seat takes the bet along: a seat at (50, 80) with
  // offset (0, -12) puts the bet at (50, 68).
  const bets = seats.map(({ x, y }, index) => ({
    x: x + (offsets[index]?.x ?? 0),
    y: y + (offsets[index]?.y ?? 0),
  }))
  return (
    <div className={classes.preview} data-mode={mode}>
      <div className={classes.table}>
        <TableFelt themeColor={FELT} wideMode={mode === 'telegram'} />
        {shown.grid && (
          <svg className={classes.lines} viewBox="0 0 100 100" preserveAspectRatio="none" aria-hidden>
            {TENTHS.map((place) => (
              <path key={place} d={`M${place} 0V100M0 ${place}H100`} />
            ))}
          </svg>
        )}
        {shown.rail && (
          <div
            className={classes.rail}
            style={{ inset: `${top}% ${100 - right}% ${100 - bottom}% ${left}%` }}
          >
            Бортик (rail) - размещайте аватары здесь
          </div>
        )}
        <i className={classes.centre} aria-hidden />
        {shown.bets && (
          <svg className={classes.lines} viewBox="0 0 100 100" preserveAspectRatio="none" aria-hidden>
            {seats.map(({ x, y }, index) => (
              <path
                // biome-ignore lint/suspicious/noArrayIndexKey: a seat is its number
                key={index}
                data-bet={index === selected ? 'selected' : true}
                d={`M${x} ${y}L${bets[index]?.x} ${bets[index]?.y}`}
              />
            ))}
          </svg>
        )}
        {seats.map((position, index) => (
          <UnstyledButton
            // biome-ignore lint/suspicious/noArrayIndexKey: a seat is its number
            key={index}
            className={classes.seat}
            style={at(position)}
            data-hero={index === 0 || undefined}
            data-selected={(index === selected && !isEditingBets) || undefined}
            aria-label={`Seat ${index}`}
            onClick={() => onSelect(index, false)}
          >
            {index || 'H'}
          </UnstyledButton>
        ))}
        {shown.bets &&
          bets.map((position, index) => (
            <UnstyledButton
              // biome-ignore lint/suspicious/noArrayIndexKey: a seat is its number
              key={index}
              className={classes.bet}
              style={at(position)}
              data-selected={(index === selected && isEditingBets) || undefined}
              title={`Bet offset: (${(offsets[index]?.x ?? 0).toFixed(1)}, ${(offsets[index]?.y ?? 0).toFixed(1)})`}
              aria-label={`Bet ${index}`}
              onClick={() => onSelect(index, true)}
            >
              $
            </UnstyledButton>
          ))}
      </div>
      <span className={classes.place}>
        {isEditingBets
          ? `Bet ${selected}: offset (${offset.x.toFixed(1)}, ${offset.y.toFixed(1)})`
          : `Seat ${selected}: (${seat?.x.toFixed(0) ?? ''}%, ${seat?.y.toFixed(0) ?? ''}%)`}
      </span>
      <span className={classes.mode}>{mode.toUpperCase()} MODE</span>
    </div>
  )
}
