import { lazy } from 'react'
import { useInAddress } from '@/core/site/in-address.ts'
import { OnceOpen } from '@/ui/dialogs/OnceOpen.tsx'
import type { GameServerTable } from '../../client/use-game-table.ts'
import { useOwnOnlineEntries } from '../queries.ts'
import { BountyTracker } from './BountyTracker.tsx'
import { EliminationOverlay } from './EliminationOverlay.tsx'
import { KnockoutBanner } from './KnockoutBanner.tsx'
import { TournamentHUD } from './TournamentHUD.tsx'
import classes from './TournamentPlay.module.css'
import { TournamentRebuyDialog } from './TournamentRebuyDialog.tsx'
import { useKnockouts } from './use-knockouts.ts'
import { useReturnToPlay } from './use-return-to-play.ts'

const TournamentLobby = lazy(async () => ({
  default: (await import('./lobby/TournamentLobby.tsx')).TournamentLobby,
}))

const LOBBY = 'tournament'

interface TournamentPlayProps {
  game: GameServerTable
  tableId: string
  tournamentId: string
  /** Null for a visitor. */
  playerId: string | null
  /** Gives up the place at the table. */
  onLeave: () => void
}

/** What a tournament adds to its table. */
export function TournamentPlay({ game, tableId, tournamentId, playerId, onLeave }: TournamentPlayProps) {
  const [knockout, forgetKnockout] = useKnockouts(tournamentId, tableId, playerId)
  useReturnToPlay(game)
  // The table's own dialogs stand there, too: one at a time.
  const dialog = useInAddress('open')
  const openLobby = () => dialog.open(LOBBY)
  const isLobbyOpen = dialog.value === LOBBY
  return (
    <>
      <TournamentHUD tournamentId={tournamentId} currentPlayerId={playerId} onOpenLobby={openLobby} />
      <OnceOpen isOpen={isLobbyOpen}>
        <TournamentLobby
          tournamentId={tournamentId}
          playerId={playerId}
          open={isLobbyOpen}
          onClose={dialog.close}
        />
      </OnceOpen>
      {knockout && (
        <KnockoutBanner
          key={knockout.eliminatedPlayerId}
          event={knockout}
          currentPlayerId={playerId}
          onComplete={forgetKnockout}
        />
      )}
      {playerId && (
        <>
          <div className={classes.bounty}>
            <BountyTracker tournamentId={tournamentId} playerId={playerId} />
          </div>
          <Rebuy game={game} tournamentId={tournamentId} playerId={playerId} onLeave={onLeave} />
          <EliminationOverlay
            key={tournamentId}
            tournamentId={tournamentId}
            playerId={playerId}
            onResults={openLobby}
          />
        </>
      )}
    </>
  )
}

type RebuyProps = Pick<TournamentPlayProps, 'game' | 'tournamentId' | 'onLeave'> & { playerId: string }

function Rebuy({ game, tournamentId, playerId, onLeave }: RebuyProps) {
  const { data: entries } = useOwnOnlineEntries(playerId)
  const entry = entries?.find((one) => one.tournament_id === tournamentId)
  // The offer is stored with the entry, so every device shows it, also after a reload.
  if (entry?.status !== 'playing' || !entry.rebuy_until) return null
  return (
    <TournamentRebuyDialog
      tournamentId={tournamentId}
      playerId={playerId}
      until={Date.parse(entry.rebuy_until)}
      onRebuySuccess={game.tournamentRebuy}
      onLeave={onLeave}
    />
  )
}
