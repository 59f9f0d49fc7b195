/*
 * Puts the tournament's own layer over a game table: the bar, the lobby, knockout banners, the
 * bounty tracker, the rebuy offer and the final result. Hooks at the top listen to the game
 * connection and report through onMoved when another table should be opened. The address parameter
 * 'open' decides which dialog is up, and the elimination overlay stays hidden while it holds any
 * value. Visitors get the bar, lobby and banners, but nothing that needs a player id.
 */
import { useEffect } from 'react'
import { useInAddress } from '@/core/site/in-address.ts'
import { OnceOpen } from '@/ui/dialogs/OnceOpen.tsx'
import { optional } from '@/ui/feedback/optional.tsx'
import type { GameServerTable } from '../../client/use-game-table.ts'
import { useOwnOnlineEntries } from '../queries.ts'
import { BountyTracker } from './BountyTracker.tsx'
import { EliminationOverlay } from './EliminationOverlay.tsx'
import { KnockoutBanner } from './KnockoutBanner.tsx'
import { TournamentHUD } from './TournamentHUD.tsx'
import classes from './TournamentPlay.module.css'
import { TournamentRebuyDialog } from './TournamentRebuyDialog.tsx'
import { useHeard } from './use-heard.ts'
import { useKnockouts } from './use-knockouts.ts'
import { useNextTable } from './use-next-table.ts'
import { useReturnToPlay } from './use-return-to-play.ts'
import { useSeatRequest } from './use-seat-request.ts'

/**
 * Loaded by a dynamic import, so the lobby with its tabs is not among the static imports of the
 * table.
 */
const TournamentLobby = optional(async () => (await import('./lobby/TournamentLobby.tsx')).TournamentLobby)

/**
 * The value of 'open' in the address that stands for the lobby. Other values belong to other
 * dialogs.
 */
const LOBBY = 'tournament'

interface TournamentPlayProps {
  game: GameServerTable
  tableId: string
  tournamentId: string
  /** Null for a visitor. */
  playerId: string | null
  /**
   * False when left out. A spectator may have a player id, so the two are checked separately.
   */
  isSpectator?: boolean
  /** The player sits at another table now, or the one that somebody has watched is closed. */
  onMoved: (tableId: string) => void
  /** Gives up the place at the table. */
  onLeave: () => void
}

/** What a tournament adds to its table. */
export function TournamentPlay(props: TournamentPlayProps) {
  const { game, tableId, tournamentId, playerId, isSpectator = false, onMoved, onLeave } = props
  const [knockout, forgetKnockout] = useKnockouts(tournamentId, tableId, playerId)
  useReturnToPlay(game)
  // A spectator passes null here even when he is signed in, so that no seat is asked for in his
  // name.
  useSeatRequest(game, { tableId, tournamentId, playerId: isSpectator ? null : playerId })
  const movedTo = useHeard(game.movedTo, playerId)
  // Moving changes the parent, so it has to wait for an effect and not happen during render. Keep
  // onMoved stable: a new function while movedTo is still set would call it again.
  useEffect(() => {
    if (movedTo) onMoved(movedTo)
  }, [movedTo, onMoved])
  useNextTable(game, { tableId, tournamentId, isSpectator, onMoved })
  // The table's own dialogs stand there, too: one at a time.
  const dialog = useInAddress('open')
  // Shared by the bar and by the results button of the elimination overlay.
  const openLobby = () => dialog.open(LOBBY)
  const isLobbyOpen = dialog.value === LOBBY
  return (
    <>
      <TournamentHUD
        tournamentId={tournamentId}
        currentPlayerId={playerId}
        stack={game.myPlayer?.stack}
        onOpenLobby={openLobby}
      />
      <OnceOpen isOpen={isLobbyOpen} onClose={dialog.close}>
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
            isCovered={dialog.value !== null}
            onResults={openLobby}
          />
        </>
      )}
    </>
  )
}

/**
 * Narrows playerId to a string. The caller renders this part only for a signed-in player.
 */
type RebuyProps = Pick<TournamentPlayProps, 'game' | 'tournamentId' | 'onLeave'> & { playerId: string }

function Rebuy({ game, tournamentId, playerId, onLeave }: RebuyProps) {
  const { data: entries } = useOwnOnlineEntries(playerId)
  // The query covers all of the player's online entries, so the one for this tournament is picked
  // out here.
  const entry = entries?.find((one) => one.tournament_id === tournamentId)
  // The offer is stored with the entry, so every device shows it, also after a reload. Another game server may only say it.
  const said = useHeard(game.myPlayer?.stack ? null : game.rebuyOffer, playerId)
  // Milliseconds since the epoch from either source. The stored deadline wins, and the server's
  // message counts only when the entry has none.
  const until = entry?.rebuy_until ? Date.parse(entry.rebuy_until) : said?.endsAt
  // Also covers entries that are still loading, since an undefined status is not 'playing'. An
  // offer disappears as soon as the entry leaves that status.
  if (entry?.status !== 'playing' || !until) return null
  return (
    <TournamentRebuyDialog
      tournamentId={tournamentId}
      playerId={playerId}
      until={until}
      offeredMs={entry.rebuy_until ? undefined : said?.offeredMs}
      onRebuySuccess={(chips) => game.tournamentRebuy(tournamentId, chips)}
      onLeave={onLeave}
    />
  )
}
