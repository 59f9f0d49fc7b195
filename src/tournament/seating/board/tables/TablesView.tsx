/*
 * Puts together the view of the tables: the list of players without a seat, the map of tables, the
 * full-screen viewer on phones and the sheet for one entry. The board supplies data and actions;
 * this view holds only which entry is open and which table is enlarged. Much of it is about
 * keeping props the same between renders, because the seat cards below are memoized on them. Seats
 * and the unseated list lead to the same sheet by setting the open entry's id.
 */
import { UnstyledButton } from '@mantine/core'
import { useCallback, useDeferredValue, useEffect, useMemo, useRef, useState } from 'react'
import { PlayerAvatar } from '@/player/PlayerAvatar.tsx'
import { OnceOpen } from '@/ui/dialogs/OnceOpen.tsx'
import { optional } from '@/ui/feedback/optional.tsx'
import { DrawnAfter } from '@/ui/lists/DrawnAfter.tsx'
import { useEqualParts } from '@/ui/lists/use-equal-parts.ts'
import { Card } from '@/ui/surfaces/Card.tsx'
import { useScreen } from '@/ui/theme/use-screen.ts'
import { EntrySheet } from '../../entries/EntrySheet.tsx'
import { CONFIRM, type EntryAction, MOVE, type RowAction } from '../../entries/row-actions.ts'
import { useNamesakes } from '../../entries/use-namesakes.ts'
import type { TakenSeat } from '../../seats/seats.ts'
import type { Board } from '../use-seating-board.ts'
import { isForAll } from '../use-seating-plan.ts'
import { TableMap } from './TableMap.tsx'
import classes from './TablesView.module.css'
import { useMoveAnimation } from './use-move-animation.ts'

/**
 * The dynamic import lets a bundler load the viewer apart from the tables; the loader unpacks
 * `default` because the viewer is a default export.
 */
const TableSwipeViewer = optional(async () => (await import('./TableSwipeViewer.tsx')).default)

interface TablesViewProps {
  board: Board
  leaderId?: string
}

/** A seat can be kept for somebody who hasn't come yet. */
const EXPECTED: RowAction[] = [CONFIRM, MOVE]

/** As many tables as can be seen at first; the others follow at once. */
const FIRST = { phone: 2, wide: 6 }

/** The tables with everybody at them, and those who have no seat yet. */
export const TablesView = (props: TablesViewProps) => (
  <DrawnAfter>
    <AllTables {...props} />
  </DrawnAfter>
)

function AllTables({ board, leaderId }: TablesViewProps) {
  const { entries, rowActions, unseated, plan } = board
  const apart = useNamesakes(board.tournament.clan_id, entries)
  // A new array here counts as a new seating for `useMoveAnimation`, so it should change only when
  // the tables do.
  const tables = useEqualParts(board.shownTables)
  const [openId, setOpenId] = useState<string | null>(null)
  const [enlarged, setEnlarged] = useState<number | null>(null)
  const isPhone = useScreen('phone')
  // Looked up at each render from the id, so the sheet shows the entry as it is now, and gets
  // undefined once the entry is gone.
  const open = entries.find((entry) => entry.id === openId)
  const view = useRef<HTMLDivElement>(null)
  // The first render gets 2 or 6, then React renders again in the background with no limit. The
  // second argument counts only at mounting, so turning the screen later doesn't hide tables.
  const drawn = useDeferredValue(Number.POSITIVE_INFINITY, FIRST[isPhone ? 'phone' : 'wide'])
  // `drawn` is passed too, so that cards which appear in the second pass are measured as well and
  // have a place to start from when they move.
  useMoveAnimation(view, tables, drawn)

  const hasPlan = plan !== null
  useEffect(() => {
    // The plan lies over the lower half of the screen, and the tables tell the rest of it.
    const top = view.current?.getBoundingClientRect().top ?? 0
    // On a screen 800 pixels high, tables that begin at 500 are scrolled up and those at 300 stay.
    // The effect depends on whether there is a plan, not on which, so replacing one plan by
    // another doesn't scroll again.
    if (hasPlan && top > innerHeight / 2) view.current?.scrollIntoView({ behavior: 'smooth' })
  }, [hasPlan])

  // Empty for a plan that seats everybody, where marking each player would tell nothing. The set
  // is memoized because `drawSeat` in each card depends on it.
  const moved = useMemo(
    () =>
      new Set(
        plan && !isForAll(plan)
          ? plan.moves.filter(({ from, to }) => from !== to).map((move) => move.playerId)
          : [],
      ),
    [plan],
  )
  const openPlayer = useCallback((seat: TakenSeat) => setOpenId(seat.reg_id), [])
  // Lets `act` find the current entries without depending on them. Otherwise each change of
  // entries would make a new callback and redraw all seats.
  const latest = useRef(entries)
  latest.current = entries
  const act = useCallback(
    (id: string, action: EntryAction) => {
      // The entry may have gone since the card was drawn; then nothing is done.
      const entry = latest.current.find((one) => one.id === id)
      if (entry) board.act(entry, action)
    },
    [board.act],
  )
  // While a plan is only proposed, the map gets no break information and so no break buttons:
  // `board.breaks` is worked out from the stored seating, not from the tables on show.
  return (
    <div ref={view} className={classes.view}>
      {unseated.length > 0 && (
        <div className={board.isSeated ? classes.late : undefined}>
          <Card
            level={4}
            title={`Без места: ${unseated.length}`}
            tone={board.isSeated ? 'warning' : undefined}
          >
            <ul className={classes.unseated}>
              {unseated.map((entry) => (
                <li key={entry.id}>
                  <UnstyledButton data-player={entry.player_id} onClick={() => setOpenId(entry.id)}>
                    <PlayerAvatar player={entry.player} size={26} />
                    <span>
                      {entry.player?.name} <small>{apart.get(entry.id)}</small>
                    </span>
                  </UnstyledButton>
                </li>
              ))}
            </ul>
          </Card>
        </div>
      )}
      <TableMap
        tables={tables}
        drawn={drawn}
        texts={board.texts.table}
        breaks={plan && !plan.isStored ? {} : board.breaks}
        moved={moved}
        leaderId={leaderId}
        onOpenPlayer={openPlayer}
        onAct={act}
        onBreak={board.breakTable}
        onEnlarge={isPhone ? setEnlarged : undefined}
      />
      <OnceOpen isOpen={enlarged !== null} onClose={() => setEnlarged(null)}>
        {enlarged && (
          <TableSwipeViewer
            tables={tables}
            initialTableIndex={tables.findIndex((table) => table.table_number === enlarged)}
            onClose={() => setEnlarged(null)}
            chipsOf={new Map(entries.map(({ id, chips }) => [id, chips]))}
            onMovePlayer={(id) => act(id, 'move')}
            onEliminatePlayer={(id) => act(id, 'eliminate')}
          />
        )}
      </OnceOpen>
      <EntrySheet
        panel={board}
        entry={open}
        apart={apart}
        rowActions={open?.status === 'registered' ? EXPECTED : rowActions.playing}
        onClose={() => setOpenId(null)}
      />
    </div>
  )
}
