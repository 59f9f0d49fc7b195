/*
 * Lays out one tournament in play: controls, figures, tables, players, and the dialogs for moving
 * somebody or changing a stack. Which dialog is open, and for whom, is kept in the address under
 * 'move' and 'stack'. The tables and the player list merely pass a player's id to open; the id is
 * then looked up here among those still playing, and the matching form gets the entry as it was
 * last loaded.
 */
import { useState } from 'react'
import { useInAddress } from '@/core/site/in-address.ts'
import { EditorDialog } from '@/ui/dialogs/EditorDialog.tsx'
import { useLast } from '@/ui/dialogs/use-dialog.ts'
import { EmptyState } from '@/ui/feedback/States.tsx'
import { Figures } from '@/ui/figures/Figures.tsx'
import { SectionHeading } from '@/ui/surfaces/SectionHeading.tsx'
import { CHIPS, counted, formatDuration, formatNumber } from '@/ui/text/format.ts'
import { OnlineStatusBadge } from '../../tournaments/OnlineStatusBadge.tsx'
import { useLevelTime } from '../../tournaments/play/use-level-time.ts'
import { prizesFigure } from '../../tournaments/prizes.ts'
import type { OnlineEntry, OnlineTournament } from '../../tournaments/queries.ts'
import type { ConsoleTableRow } from '../queries.ts'
import { ChangeStack, type Operation } from './ChangeStack.tsx'
import { MovePlayer } from './MovePlayer.tsx'
import type { SeatOrder } from './seat-orders.ts'
import { TournamentControls } from './TournamentControls.tsx'
import { TournamentPlayers } from './TournamentPlayers.tsx'
import { TournamentTables } from './TournamentTables.tsx'

interface RunningTournamentProps {
  tournament: OnlineTournament
  /**
   * Everybody who entered, those already out included. The player figure needs both counts: 12
   * still playing out of 40 reads 12/40.
   */
  entries: OnlineEntry[]
  /** Its own. */
  tables: ConsoleTableRow[]
  orders: SeatOrder[]
  onRefresh: () => unknown
}

/**
 * A component of its own, so that a change of state inside useLevelTime redraws this one figure
 * and not the tables, lists and dialogs around it.
 */
function LevelTime({ tournament }: { tournament: OnlineTournament }) {
  const seconds = useLevelTime(tournament)
  // Compared with null and not merely tested for truth, so that zero seconds are still shown. For
  // null the result is false, which React draws as nothing.
  return seconds !== null && `ещё ${formatDuration(seconds)}`
}

/** Its tables and players, and what is done to them by hand. */
export function RunningTournament(props: RunningTournamentProps) {
  const { tournament, entries, tables, orders, onRefresh } = props
  // Holds a player's id, or null while the dialog is closed. Opening the same address again opens
  // the same dialog.
  const moved = useInAddress('move')
  const changed = useInAddress('stack')
  // Kept above the dialog, so the operation picked last is still selected when the next player's
  // stack is changed.
  const [operation, setOperation] = useState<Operation>('add')
  // filter makes a new array, so sorting leaves the loaded entries as they were. The order matters
  // further down, where TournamentPlayers turns the position in this list into the rank.
  const playing = entries
    .filter(({ status }) => status === 'playing')
    .sort((one, other) => other.chips - one.chips)
  // One player serves both dialogs. Whether a dialog is open depends on its own address value and
  // not on this.
  const chosen = useLast(moved.value ?? changed.value)
  // Searched only among those playing, so it becomes undefined as soon as the player is out, even
  // with the dialog open.
  const player = playing.find(({ player_id }) => player_id === chosen)
  // The address may still name a player of the tournament that was open before.
  const isOwn = (id: string | null) => entries.some(({ player_id }) => player_id === id)
  // Takes the place of the form when the player drops out meanwhile. The dialog itself stays open
  // then, because isOwn looks through all entries and not just those still playing.
  const gone = <EmptyState title="Игрок уже выбыл из турнира" />
  return (
    <>
      <SectionHeading
        title={
          <>
            {tournament.name}{' '}
            <OnlineStatusBadge
              status={tournament.status}
              label={tournament.is_ending ? 'Завершится после раздачи' : undefined}
            />
          </>
        }
      >
        <TournamentControls
          tournament={tournament}
          tables={tables}
          playing={playing.length}
          onRefresh={onRefresh}
        />
      </SectionHeading>
      <Figures
        items={[
          ['Уровень', tournament.current_level ?? 1, <LevelTime key="time" tournament={tournament} />],
          prizesFigure(tournament, entries.length),
          ['Игроков', `${playing.length}/${entries.length}`],
        ]}
      />
      <SectionHeading level={3} title={`Столы (${tables.length})`} />
      <TournamentTables tables={tables} playing={playing} onMove={moved.open} />
      <SectionHeading level={3} title={`Игроки (${playing.length} активных)`} />
      <TournamentPlayers
        tournamentId={tournament.id}
        playing={playing}
        out={entries.filter(({ status }) => status === 'eliminated')}
        orders={orders}
        onStack={changed.open}
        onMove={moved.open}
      />
      <EditorDialog
        opened={isOwn(moved.value)}
        onClose={moved.close}
        size="md"
        title="Переместить игрока"
        text={player && `${player.player.name} (${counted(player.chips, CHIPS)})`}
      >
        {player ? <MovePlayer player={player} tables={tables} onClose={moved.close} /> : gone}
      </EditorDialog>
      <EditorDialog
        opened={isOwn(changed.value)}
        onClose={changed.close}
        size="md"
        title="Изменение стека"
        text={player && `${player.player.name} - текущий стек: ${formatNumber(player.chips)}`}
      >
        {player ? (
          <ChangeStack
            player={player}
            operation={operation}
            onOperation={setOperation}
            onClose={changed.close}
          />
        ) : (
          gone
        )}
      </EditorDialog>
    </>
  )
}
