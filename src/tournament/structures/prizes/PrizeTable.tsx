/*
 * Lays out the paid places as a table with their percentages and points, and adds a money column
 * when revenue is given. It keeps no state: a typed percentage goes out through `onPercentage`,
 * and the new figures come back in `places`. The footer is summed from the same rows, so it shows
 * what is really given out.
 */
import { Badge } from '@mantine/core'
import { sum } from '@/core/sum.ts'
import { PlainTable } from '@/ui/tables/PlainTable.tsx'
import { formatNumber, formatRubles } from '@/ui/text/format.ts'
import { formatRps, sharePool } from '../../record/money.ts'
import { PrizeShare, TotalShare } from './PrizeShare.tsx'
import classes from './PrizeTable.module.css'
import { type PrizePlace, totalPrizes } from './prize-structure.ts'

interface PrizeTableProps {
  places: PrizePlace[]
  /** Positions count them as they go out: the winner has the last one. */
  entrants: number
  /** Roubles that the places share too. */
  revenue?: number
  /** Makes the percentages editable. */
  onPercentage?: (place: number, percentage: number) => void
}

/**
 * Positions count down from the number of entrants: with 8 entrants the first three rows say 8, 7
 * and 6. A row beyond the number of entrants gets no position, but the first row keeps its
 * winner's badge.
 */
export function PrizeTable({ places, entrants, revenue, onPercentage }: PrizeTableProps) {
  const total = totalPrizes(places)
  // False without revenue, which hides the column. Compared with undefined because a revenue of 0
  // must still show it.
  const money =
    revenue !== undefined &&
    sharePool(
      revenue,
      places.map((row) => row.percentage),
    )
  return (
    <PlainTable>
      <thead>
        <tr>
          <th>Призовое место</th>
          <th className={classes.position}>Позиция в турнире</th>
          <th>Процент</th>
          {money && <th data-figure>Сумма</th>}
          <th data-figure>RPS баллы</th>
        </tr>
      </thead>
      <tbody>
        {places.map((row, index) => (
          <tr key={row.place}>
            <td className={classes.place} data-place={row.place}>
              {row.place} место
            </td>
            <td className={classes.position}>
              {entrants > index && <>Позиция&nbsp;{entrants - index} </>}
              {index === 0 && <Badge color="warning">Победитель</Badge>}
            </td>
            <td>
              <PrizeShare row={row} onChange={onPercentage} />
            </td>
            {money && <td data-figure>{formatRubles(money[index] ?? 0)}</td>}
            <td data-figure>{formatNumber(row.rps_points)}</td>
          </tr>
        ))}
      </tbody>
      <tfoot>
        <tr>
          <td>Итого:</td>
          <td className={classes.position} />
          <td>
            <TotalShare total={total} />
          </td>
          {money && <td data-figure>{formatRubles(sum(money))}</td>}
          <td data-figure>{formatRps(total.points)}</td>
        </tr>
      </tfoot>
    </PlainTable>
  )
}
