/*
 * Shows the blind levels as a table, at first just a window of `shown` rows, with a button that
 * unfolds the rest. Printing shows the whole list whatever the button's state.
 */
import { Button } from '@mantine/core'
import { useState } from 'react'
import { Card } from '@/ui/surfaces/Card.tsx'
import { PlainTable } from '@/ui/tables/PlainTable.tsx'
import { formatNumber } from '@/ui/text/format.ts'
import { useIsPrinted } from '@/ui/theme/use-screen.ts'
import type { ClockLevel } from '../../clock/clock.ts'
import { countedLevels } from '../../structures/levels/level-texts.ts'
import { minutesText } from '../../structures/levels/levels.ts'
import classes from './BlindStructure.module.css'

interface BlindStructureProps {
  levels: readonly ClockLevel[]
  current: number | null
  /** How many are in sight at first. */
  shown?: number
}

/** Folded at first around the level that is played. */
export function BlindStructure({ levels, current, shown = 8 }: BlindStructureProps) {
  const [isWhole, setIsWhole] = useState(false)
  const isPrinted = useIsPrinted()
  // One row before the current level, for context. If `current` is null or not in the list,
  // `findIndex` gives -1 and this becomes -2, which the next line lifts to 0.
  const before = levels.findIndex(({ level }) => level === current) - 1
  // Keeps the window full near the end. With 20 levels and 8 shown, current index 9 starts at 8,
  // but index 19 starts at 12, not 18, so eight rows remain. A list shorter than `shown` makes the
  // difference negative, and the outer `max` starts it at 0.
  const first = Math.max(0, Math.min(before, levels.length - shown))
  return (
    <Card title="Структура блайндов" caption={countedLevels(levels.length)}>
      <PlainTable>
        <thead>
          <tr>
            <th>Ур.</th>
            <th>SB</th>
            <th>BB</th>
            <th>Ante</th>
            <th data-figure>Мин.</th>
          </tr>
        </thead>
        <tbody>
          {(isWhole || isPrinted ? levels : levels.slice(first, first + shown)).map((row) => (
            <tr key={row.level} className={classes.row} aria-current={row.level === current || undefined}>
              <td>{row.level}</td>
              {row.is_break ? (
                <td colSpan={4}>☕ ПЕРЕРЫВ • {minutesText(row.duration ?? 0)}м</td>
              ) : (
                <>
                  <td>{formatNumber(row.small_blind)}</td>
                  <td>{formatNumber(row.big_blind)}</td>
                  <td>{row.ante ? formatNumber(row.ante) : '—'}</td>
                  <td data-figure>{minutesText(row.duration ?? 0)}</td>
                </>
              )}
            </tr>
          ))}
        </tbody>
      </PlainTable>
      {levels.length > shown && (
        <Button variant="subtle" color="gray" aria-expanded={isWhole} onClick={() => setIsWhole(!isWhole)}>
          {isWhole ? 'Свернуть' : `Ещё ${countedLevels(levels.length - shown)}`}
        </Button>
      )}
    </Card>
  )
}
