/*
 * Renders prize places as a table with a totals row. It is read-only unless onPercentage is
 * passed, which turns the percentages into number fields. Edits go to the parent along with the
 * place number, and the new shares and points come back through "places".
 */
import { Badge, NumberInput } from '@mantine/core'
import { formatNumber } from '@/ui/format.ts'
import { PlainTable } from '@/ui/PlainTable.tsx'
import classes from './PrizeTable.module.css'
import { type PrizePlace, totalPrizes } from './prize-structure.ts'

interface PrizeTableProps {
  places: PrizePlace[]
  /**
   * Turns a place into a finishing position counted from the bottom: with 20 entrants the first
   * row shows position 20 and the winner's badge, the second row 19.
   */
  entrants: number
  /** Makes the percentages editable. */
  onPercentage?: (place: number, typed: string | number) => void
}

/**
 * Rounds to one decimal for display, while the editable field allows two: 12.34 is shown as 12.3%
 * when read-only.
 */
const percent = (value: number) => `${value.toFixed(1)}%`

export function PrizeTable({ places, entrants, onPercentage }: PrizeTableProps) {
  // Summed from the rows given, so during editing the footer follows the draft. Its isComplete is
  // handed to the stylesheet through data-complete.
  const total = totalPrizes(places)
  return (
    <PlainTable>
      <thead>
        <tr>
          <th>Призовое место</th>
          <th className={classes.position}>Позиция в турнире</th>
          <th>Процент</th>
          <th data-figure>RPS баллы</th>
        </tr>
      </thead>
      <tbody>
        {places.map(({ place, percentage, rps_points }, index) => (
          <tr key={place}>
            <td className={classes.place} data-place={place}>
              {place} место
            </td>
            <td className={classes.position}>
              Позиция&nbsp;{entrants - index} {index === 0 && <Badge variant="light">Победитель</Badge>}
            </td>
            <td>
              {onPercentage ? (
                <NumberInput
                  className={classes.percentage}
                  aria-label={`Процент, ${place} место`}
                  step={0.1}
                  min={0}
                  decimalScale={2}
                  suffix="%"
                  value={percentage}
                  onChange={(typed) => onPercentage(place, typed)}
                />
              ) : (
                percent(percentage)
              )}
            </td>
            <td data-figure>{formatNumber(rps_points)}</td>
          </tr>
        ))}
      </tbody>
      <tfoot>
        <tr>
          <td>Итого:</td>
          <td className={classes.position} />
          <td className={classes.total} data-complete={total.isComplete}>
            {percent(total.percentage)}
          </td>
          <td data-figure>{formatNumber(total.points)} RPS</td>
        </tr>
      </tfoot>
    </PlainTable>
  )
}
