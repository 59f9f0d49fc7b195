/*
 * Opens a full-screen dialog with one tournament as one player sees it. The outer component keeps
 * the dialog and its close button, Lobby reads the entry and the tournament and chooses between
 * content, absence, waiting and failure, and Evening lays out the sections once both are there.
 * The sections share the tournament that useAsPlayed returns, so they agree on its status and
 * level.
 */
import { ActionIcon, Button } from '@mantine/core'
import { CircleOff, X } from 'lucide-react'
import { useAsPlayed } from '@/tournament/clock/use-followed-clock.ts'
import { type Tournament, useTournament } from '@/tournament/record/queries.ts'
import { isLive, isOver } from '@/tournament/record/statuses.ts'
import { TournamentStatusBadge } from '@/tournament/record/TournamentStatusBadge.tsx'
import { useCancelEntry } from '@/tournament/schedule/actions.ts'
import { BlindStructure } from '@/tournament/schedule/details/BlindStructure.tsx'
import { isInPlay } from '@/tournament/seating/entries/entries.ts'
import { useBlindLevels } from '@/tournament/structures/queries.ts'
import { Modal } from '@/ui/dialogs/Modal.tsx'
import { useLast } from '@/ui/dialogs/use-dialog.ts'
import { EmptyState, FailedState, WaitingState } from '@/ui/feedback/States.tsx'
import { EntryRequests } from './EntryRequests.tsx'
import { FieldFigures } from './FieldFigures.tsx'
import { LobbyClock } from './LobbyClock.tsx'
import { OwnEntries } from './OwnEntries.tsx'
import { OwnPlace } from './OwnPlace.tsx'
import classes from './PlayerTournamentLobby.module.css'
import { type OwnEntry, useOwnEntry } from './queries.ts'

interface PlayerTournamentLobbyProps {
  playerId: string
  /** Null while the lobby is closed. */
  tournamentId: string | null
  onClose: () => void
}

/** A live tournament from a player's chair: the clock, his seat, the field, and what he can ask the director for. */
export function PlayerTournamentLobby({ playerId, tournamentId, onClose }: PlayerTournamentLobbyProps) {
  // Keeps the last id after the prop has turned null, so the content does not vanish while the
  // dialog fades out. As the key of Lobby it also makes another tournament start with fresh state.
  const shown = useLast(tournamentId)
  return (
    <Modal
      opened={Boolean(tournamentId)}
      onClose={onClose}
      fullScreen
      withCloseButton={false}
      transitionProps={{ transition: 'fade' }}
      padding={0}
      attributes={{ content: { 'aria-label': 'Лобби турнира' } }}
    >
      <ActionIcon className={classes.close} aria-label="Закрыть" onClick={onClose}>
        <X size={22} />
      </ActionIcon>
      {shown && <Lobby key={shown} playerId={playerId} tournamentId={shown} onClose={onClose} />}
    </Modal>
  )
}

/**
 * In both queries undefined means not read yet and null means read but not there. Data is checked
 * before errors, so a failed refetch does not take away a lobby that is already on screen.
 */
function Lobby({ playerId, tournamentId, onClose }: PlayerTournamentLobbyProps & { tournamentId: string }) {
  const entry = useOwnEntry({ tournament_id: tournamentId, player_id: playerId })
  const tournament = useTournament(tournamentId)
  const queries = [entry, tournament]
  if (entry.data && tournament.data) return <Evening entry={entry.data} tournament={tournament.data} />
  // Strictly null, or a tournament that is still loading would be told as gone.
  const isGone = tournament.data === null
  // A missing entry is reported only once the tournament itself is there; until then the player
  // waits.
  if (isGone || (tournament.data && entry.data === null)) {
    return (
      <EmptyState
        full
        level={2}
        icon={CircleOff}
        title={isGone ? 'Турнир не найден' : 'Вы не записаны на этот турнир'}
        text={isGone && 'Его удалили, или он скрыт'}
      >
        <Button onClick={onClose}>Закрыть</Button>
      </EmptyState>
    )
  }
  // One failed query is enough to show the failure, and the retry reads both again.
  if (!queries.some(({ isError }) => isError)) return <WaitingState full />
  return <FailedState full level={2} onRetry={() => queries.map((query) => query.refetch())} />
}

function Evening({ entry, tournament: record }: { entry: OwnEntry; tournament: Tournament }) {
  const tournament = useAsPlayed(record)
  // An empty list until the levels are read, which leaves the blind structure out for so long.
  const { data: levels = [] } = useBlindLevels(tournament.id)
  // The button for this shows only while the entry is not is_own, the player is not eliminated and
  // the tournament is not over.
  const [leave, isLeaving] = useCancelEntry(entry.player_id)
  return (
    <div className={classes.lobby}>
      <header className={classes.header}>
        <div className={classes.state}>
          <TournamentStatusBadge status={tournament.status} />
          {isLive(tournament.status) && tournament.current_level && `Уровень ${tournament.current_level}`}
        </div>
        <h2>{tournament.name}</h2>
      </header>
      {isLive(tournament.status) && <LobbyClock tournament={tournament} levels={levels} />}
      <OwnPlace entry={entry} tournament={tournament} />
      <EntryRequests entry={entry} tournament={tournament} />
      <FieldFigures tournament={tournament} />
      <OwnEntries entry={entry} tournament={tournament} />
      {levels.length > 0 && <BlindStructure levels={levels} current={tournament.current_level} />}
      {!entry.is_own && entry.status !== 'eliminated' && !isOver(tournament.status) && (
        <Button
          variant="subtle"
          color="gray"
          loading={isLeaving}
          onClick={() => leave({ id: entry.id, tournament, isInPlay: isInPlay(entry) })}
        >
          Меня записали, но я не играю
        </Button>
      )}
    </div>
  )
}
