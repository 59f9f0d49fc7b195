/*
 * Shows the prize places as a table with a share, points and a remove button per row, and a footer
 * with the totals. It keeps no state: changes leave through the two callbacks and come back as new
 * places.
 */
import { ActionIcon } from '@mantine/core'
import { Trash2 } from 'lucide-react'
import { PlaceBadge } from '@/ui/marks/PlaceBadge.tsx'
import { PlainTable } from '@/ui/tables/PlainTable.tsx'
import { formatRps } from '../../record/money.ts'
import { PrizeShare, TotalShare } from '../../structures/prizes/PrizeShare.tsx'
import { type PrizePlace, totalPrizes } from '../../structures/prizes/prize-structure.ts'

interface ClubPrizeTableProps {
  /**
   * Place numbers must be unique here, since they serve as the row keys.
   */
  places: PrizePlace[]
  /** Makes the percentages editable. */
  onPercentage: ((place: number, percentage: number) => void) | undefined
  /** Pays one place fewer. */
  onRemove: () => void
}

/**
 * The remove button in every row calls the same onRemove without saying which place it belongs to,
 * so the caller decides what goes. It is disabled when one row is left, which keeps this table
 * from being emptied.
 */
export function ClubPrizeTable({ places, onPercentage, onRemove }: ClubPrizeTableProps) {
  // Summed on each render, so the footer follows a percentage as soon as the edited places arrive.
  const total = totalPrizes(places)
  return (
    <PlainTable aria-label="Распределение RPS баллов">
      <thead>
        <tr>
          <th>Место</th>
          <th>%</th>
          <th data-figure>RPS баллы</th>
          <th data-figure>Действия</th>
        </tr>
      </thead>
      <tbody>
        {places.map((row) => (
          <tr key={row.place}>
            <td>
              <PlaceBadge place={row.place} />
            </td>
            <td>
              <PrizeShare row={row} onChange={onPercentage} />
            </td>
            <td data-figure>{formatRps(row.rps_points)}</td>
            <td data-figure>
              <ActionIcon
                title="Удалить призовое место"
                aria-label={`Удалить призовое место ${row.place}`}
                disabled={places.length === 1}
                onClick={onRemove}
              >
                <Trash2 size={18} />
              </ActionIcon>
            </td>
          </tr>
        ))}
      </tbody>
      <tfoot>
        <tr>
          <td>ИТОГО</td>
          <td>
            <TotalShare total={total} />
          </td>
          <td data-figure>{formatRps(total.points)}</td>
          <td />
        </tr>
      </tfoot>
    </PlainTable>
  )
}
