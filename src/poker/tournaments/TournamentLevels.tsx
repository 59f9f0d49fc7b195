/*
 * Draws a tournament's blind levels as a table that starts folded to its first rows and opens with
 * a button. Breaks are rows of the same list, drawn as one cell across all five columns.
 */
import { Button } from '@mantine/core'
import { Coffee } from 'lucide-react'
import { useState } from 'react'
import { countedLevels } from '@/tournament/structures/levels/level-texts.ts'
import { EmptyState } from '@/ui/feedback/States.tsx'
import { PlainTable } from '@/ui/tables/PlainTable.tsx'
import { formatNumber } from '@/ui/text/format.ts'
import { useIsPrinted } from '@/ui/theme/use-screen.ts'
import { formatMinutes, toMinutes } from './facts.ts'
import type { OnlineTournament } from './queries.ts'
import classes from './Tables.module.css'

/**
 * Used three times below: for the rows shown while folded, for whether the list starts open, and
 * for the number on the button.
 */
const SHOWN_FIRST = 6

interface TournamentLevelsProps {
  levels: OnlineTournament['levels']
  currentLevel: number | null
}

/** The blinds of an online tournament, the level in play marked. */
export function TournamentLevels({ levels, currentLevel }: TournamentLevelsProps) {
  // Decided at the first render only: at level 7 the list starts open, at level 6 folded, and null
  // counts as 0. A level reached later doesn't open it, so what the reader has chosen stays.
  const [showsAll, setShowsAll] = useState((currentLevel ?? 0) > SHOWN_FIRST)
  // Paper has no button to press, so a printed page gets all rows whatever the state says.
  const isPrinted = useIsPrinted()
  // Has to stay below the hooks, which React needs in the same order at each render.
  if (!levels.length) return <EmptyState title="Структура блайндов не задана" />
  // Ten rows give 4 for the button; six or fewer give 0 or less, and the button is left out.
  const more = levels.length - SHOWN_FIRST
  return (
    <>
      <PlainTable>
        <thead>
          <tr>
            <th>Ур.</th>
            <th>SB</th>
            <th>BB</th>
            <th>Ante</th>
            <th>Мин.</th>
          </tr>
        </thead>
        <tbody>
          {(showsAll || isPrinted ? levels : levels.slice(0, SHOWN_FIRST)).map((row) => (
            <tr
              key={row.level}
              className={classes.row}
              aria-current={row.level === currentLevel || undefined}
              data-break={row.is_break || undefined}
            >
              {row.is_break ? (
                <td colSpan={5}>
                  <Coffee size={16} aria-hidden /> ПЕРЕРЫВ • {formatMinutes(row.duration)}
                </td>
              ) : (
                <>
                  <td>{row.level}</td>
                  <td>{formatNumber(row.small_blind)}</td>
                  <td>{formatNumber(row.big_blind)}</td>
                  <td>{row.ante ? formatNumber(row.ante) : '—'}</td>
                  <td>{toMinutes(row.duration)}</td>
                </>
              )}
            </tr>
          ))}
        </tbody>
      </PlainTable>
      {more > 0 && (
        <Button variant="subtle" color="gray" fullWidth onClick={() => setShowsAll(!showsAll)}>
          {showsAll ? 'Свернуть' : `Ещё ${countedLevels(more)}`}
        </Button>
      )}
    </>
  )
}
