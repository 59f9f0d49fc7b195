/*
 * Lists a player's results in a card, with their number in the corner. FirstRows gets all the
 * results and calls back with the rows that GameHistory has to draw.
 */
import { EmptyState } from '@/ui/feedback/States.tsx'
import { FirstRows } from '@/ui/lists/FirstRows.tsx'
import { Card } from '@/ui/surfaces/Card.tsx'
import { counted, formatDateTime, formatNumber, GAMES } from '@/ui/text/format.ts'
import classes from '../Profile.module.css'
import type { ProfileResult } from '../queries.ts'
import { GameHistory } from './GameHistory.tsx'

interface WholeHistoryProps {
  /** The newest. */
  results: ProfileResult[]
  /**
   * May exceed results.length when only a part is at hand: 50 results with a total of 90 read as
   * "50 из 90". Otherwise the total is counted with the words of unit.
   */
  total: number
  /** What they are called when they are counted. */
  unit?: readonly [string, string, string]
  shownFirst?: number
  onOpen: (result: ProfileResult) => void
}

/** The player's games, of which the first few are shown until he wants more. */
export function WholeHistory({ results, total, unit = GAMES, shownFirst = 8, onOpen }: WholeHistoryProps) {
  return (
    <Card
      title="История игр"
      actions={
        <span className={classes.quiet}>
          {results.length < total ? `${results.length} из ${formatNumber(total)}` : counted(total, unit)}
        </span>
      }
    >
      {results.length ? (
        <FirstRows rows={results} shown={shownFirst}>
          {(rows) => <GameHistory results={rows} when={formatDateTime} onOpen={onOpen} />}
        </FirstRows>
      ) : (
        <EmptyState title="Сыграйте турниры для истории" />
      )}
    </Card>
  )
}
