/*
 * Draws one club tournament's seating, with its players, as a single section. useSeatingBoard
 * turns the tournament, its entries and the ending into one board object under
 * CLUB_PANEL_SETTINGS, and the parts below read their state and actions from that object instead
 * of from the entries. Once the board reports that the tournament is over, the final standings
 * replace the whole section. The control panel moves with the screen width, and the lower lists
 * are held back for the first render.
 */
import { Badge } from '@mantine/core'
import { useDeferredValue, useMemo } from 'react'
import type { Tables } from '@/core/backend/database.types.ts'
import { counted } from '@/ui/text/format.ts'
import { useScreen } from '@/ui/theme/use-screen.ts'
import { useLostPrizes } from '../ending/lost-prizes.ts'
import { getStackExtremes } from '../entries/entry-lists.ts'
import { ActivePlayers } from '../panels/ActivePlayers.tsx'
import type { Entry } from '../queries.ts'
import { Requests } from '../Requests.tsx'
import classes from './Board.module.css'
import { BoardMenu, ControlPanel, FirstSteps } from './BoardControls.tsx'
import { BoardHeading } from './BoardHeading.tsx'
import { TABLES } from './board-texts.ts'
import { CLUB_PANEL_SETTINGS } from './club-panel.ts'
import { FinalStandings } from './FinalStandings.tsx'
import { FoldedEliminated } from './FoldedEliminated.tsx'
import { PlanPanel } from './PlanPanel.tsx'
import { TablesView } from './tables/TablesView.tsx'
import { type Ending, useSeatingBoard } from './use-seating-board.ts'

interface SeatingPlayersPanelProps {
  tournament: Tables<'tournaments'>
  entries: Entry[]
  ending: Ending
  onOpenPlayers: () => void
}

/** Seating and players of a club's tournament in one panel, under the clock. */
export function SeatingPlayersPanel(props: SeatingPlayersPanelProps) {
  const { tournament, entries, ending, onOpenPlayers } = props
  const board = useSeatingBoard(tournament, entries, CLUB_PANEL_SETTINGS, ending)
  // Must stay above the early return for a finished tournament: hooks have to run in the same
  // order on every render.
  useLostPrizes(board)
  const { tables, unseated, isSeated, bigBlind } = board
  const { leader, shortest } = getStackExtremes(entries)
  // Keeps the same object while the big blind and both ids are unchanged, so new entries with the
  // same leader and shortest stack do not hand ActivePlayers a new prop. These are entry ids,
  // whereas TablesView below is given the leader's player_id.
  const stacks = useMemo(
    () => ({ bigBlind, leaderId: leader?.id, shortestId: shortest?.id }),
    [bigBlind, leader?.id, shortest?.id],
  )
  // Decides between two places for one ControlPanel: inside the heading on a desktop, under it
  // otherwise. The two conditions exclude each other, so it is never drawn twice.
  const isWide = useScreen('desktop')
  // What stands below the first screen follows as soon as that can be seen.
  const isSeen = useDeferredValue(true, false)
  const { title } = CLUB_PANEL_SETTINGS.texts
  // Comes after the last hook, so a tournament that ends while the panel is open does not change
  // the number of hooks called.
  if (board.isOver) return <FinalStandings panel={board} />
  return (
    <section className={classes.board} aria-label={title}>
      <BoardHeading
        title={title}
        badges={
          <>
            <Badge variant="default" size="lg">
              {isSeated ? counted(tables.length, TABLES) : 'Рассадка не начата'}
            </Badge>
            {isSeated && unseated.length > 0 && (
              <Badge color="warning" size="lg">
                {unseated.length} без места
              </Badge>
            )}
          </>
        }
      >
        {isWide && <ControlPanel board={board} />}
        <Requests panel={board} />
        <BoardMenu board={board} />
      </BoardHeading>
      {!isWide && <ControlPanel board={board} />}
      <FirstSteps board={board} settings={CLUB_PANEL_SETTINGS} onOpenPlayers={onOpenPlayers} />
      <TablesView board={board} leaderId={leader?.player_id} />
      {isSeen && (
        <>
          {board.playing.length > 0 && <ActivePlayers panel={board} filtersTables stacks={stacks} />}
          <FoldedEliminated panel={board} />
        </>
      )}
      <PlanPanel board={board} />
      {board.dialog}
    </section>
  )
}
