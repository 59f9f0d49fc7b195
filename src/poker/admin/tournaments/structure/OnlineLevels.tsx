/*
 * Lays out tournament levels as table rows, one per entry, with a badge in place of the number for
 * a break. The caller supplies the wording of durations and, if wanted, a last column of controls,
 * so nothing here holds state or changes a level.
 */
import { Badge } from '@mantine/core'
import { Coffee } from 'lucide-react'
import type { ReactNode } from 'react'
import type { StructureLevel } from '@/tournament/structures/levels/levels.ts'
import { PlainTable } from '@/ui/tables/PlainTable.tsx'
import { formatNumber } from '@/ui/text/format.ts'
import classes from './OnlineLevels.module.css'

interface OnlineLevelsProps {
  levels: readonly StructureLevel[]
  /**
   * Matched against row.level; null or a missing value marks no row, since aria-current is then
   * left off.
   */
  currentLevel?: number | null
  /** How long a level lasts, in words. */
  time: (seconds: number) => string
  /**
   * The header and the cells both test this, so the column is there in full or not at all.
   */
  actions?: (row: StructureLevel) => ReactNode
}

/**
 * Zero becomes a dash, so a level without an ante shows no 0.
 */
const chips = (value: number) => (value ? formatNumber(value) : '-')

/** The levels and breaks of an online tournament. */
export const OnlineLevels = ({ levels, currentLevel, time, actions }: OnlineLevelsProps) => (
  <PlainTable>
    <thead>
      <tr>
        <th>Ур.</th>
        <th>SB</th>
        <th>BB</th>
        <th>Ante</th>
        <th>Время</th>
        {actions && <th data-figure>Действия</th>}
      </tr>
    </thead>
    <tbody>
      {levels.map((row) => (
        <tr
          key={row.level}
          className={classes.row}
          data-break={row.is_break || undefined}
          aria-current={row.level === currentLevel || undefined}
        >
          <td>
            {row.is_break ? (
              <Badge color="warning" leftSection={<Coffee size={14} aria-hidden />}>
                Перерыв
              </Badge>
            ) : (
              row.level
            )}
          </td>
          <td>{chips(row.small_blind)}</td>
          <td>{chips(row.big_blind)}</td>
          <td>{chips(row.ante)}</td>
          <td>{time(row.duration)}</td>
          {actions && <td data-figure>{actions(row)}</td>}
        </tr>
      ))}
    </tbody>
  </PlainTable>
)
