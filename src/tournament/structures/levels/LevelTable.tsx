/*
 * Shows a structure as a plain table, with an optional column for what the caller lets people do
 * with a row. It holds no state and changes nothing itself.
 */
import type { ReactNode } from 'react'
import { PlainTable } from '@/ui/tables/PlainTable.tsx'
import { formatNumber } from '@/ui/text/format.ts'
import classes from './LevelTable.module.css'
import { minutesText, type StructureLevel } from './levels.ts'

/**
 * `actions` is called once per row and decides on the column as a whole: without it both the
 * heading and the cells are left out, so the columns still line up.
 */
interface LevelTableProps {
  levels: readonly StructureLevel[]
  /** What can be done with a row. */
  actions?: (row: StructureLevel) => ReactNode
}

/** A structure to read. */
export function LevelTable({ levels, actions }: LevelTableProps) {
  // Breaks get dashes, because their blinds and ante are no real amounts. Level numbers serve as
  // keys and must therefore be unique, breaks included.
  return (
    <PlainTable>
      <thead>
        <tr>
          <th>Уровень</th>
          <th>SB</th>
          <th>BB</th>
          <th>Анте</th>
          <th>Время</th>
          <th className={classes.kind}>Тип</th>
          {actions && (
            <th className={classes.actions}>
              <span>Действия</span>
            </th>
          )}
        </tr>
      </thead>
      <tbody>
        {levels.map((row) => (
          <tr key={row.level} className={row.is_break ? classes.break : undefined}>
            <td>{row.level}</td>
            <td>{row.is_break ? '-' : formatNumber(row.small_blind)}</td>
            <td>{row.is_break ? '-' : formatNumber(row.big_blind)}</td>
            <td>{row.is_break ? '-' : formatNumber(row.ante)}</td>
            <td>
              {minutesText(row.duration)} <span className={classes.unit}>мин</span>
            </td>
            <td className={classes.kind}>{row.is_break ? 'Перерыв' : 'Игра'}</td>
            {actions && <td className={classes.actions}>{actions(row)}</td>}
          </tr>
        ))}
      </tbody>
    </PlainTable>
  )
}
