/*
 * Shows the online table named in the address and decides as whom the visitor sits there.
 * TablePage waits for the session and the table's record, then renders OwnTable for a signed-in
 * player, or Table directly for a visitor and for the practice table. OwnTable adds wallet and
 * tournament place; Table hands everything to the screen. When a game goes on at another table,
 * `lead` changes the address, and the new id comes back down through the same components.
 */
import { Button } from '@mantine/core'
import { useEffect, useState } from 'react'
import { Link, useLocation, useNavigate, useParams, useSearchParams } from 'react-router'
import { useAuth } from '@/core/session/session.tsx'
import { siteName } from '@/core/site/platform-name.ts'
import { useOwnPlayer } from '@/player/own-player.ts'
import { PurchaseInAddress } from '@/profile/wallet/PurchaseInAddress.tsx'
import { useWallet } from '@/profile/wallet/queries.ts'
import { entryOf } from '@/ui/dialogs/history-entry.ts'
import { QueryState } from '@/ui/feedback/QueryState.tsx'
import { EmptyState, WaitingState } from '@/ui/feedback/States.tsx'
import { OnlinePokerTableScreen } from '../client/OnlinePokerTableScreen.tsx'
import { useTableRecord } from '../client/queries.ts'
import { HandHistory } from '../hands/HandHistory.tsx'
import { PRACTICE_TABLE } from '../protocol.ts'
import { usePokerImmersive } from '../table-kit/use-poker-immersive.ts'
import { nameTableWindow } from './open-table.ts'
import { TournamentBadge } from './play/TournamentBadge.tsx'
import { TournamentPlay } from './play/TournamentPlay.tsx'
import { useTournamentPlace } from './play/use-tournament-place.ts'
import { WaysToDiamonds } from './WaysToDiamonds.tsx'

const NoTable = () => (
  <EmptyState
    title="Стол не найден"
    text="Если вы за ним играли, ваши фишки вернулись в кошелёк алмазами."
    full
  >
    <Button component={Link} to="/online-poker" variant="default">
      В лобби
    </Button>
  </EmptyState>
)

/** One online table over the whole window. Who isn't signed in watches, except at the practice table. */
export default function TablePage() {
  usePokerImmersive()
  const { tableId = '' } = useParams()
  /** The table where his game goes on. Any other that is opened is another game, and doesn't begin with what this one knows. */
  const [ledTo, setLedTo] = useState('')
  // The second argument is true only for a table reached through `lead`, not for one opened by its
  // address.
  const table = useTableRecord(tableId, tableId === ledTo)
  const { user, loading } = useAuth()
  const player = useOwnPlayer()
  // Here even a signed-in player gets Table without a playerId, and `isSpectator` is false, so he
  // plays and doesn't just watch.
  const isPractice = tableId === PRACTICE_TABLE
  const navigate = useNavigate()
  const { search, state } = useLocation()
  // Replaces the history entry, so one step back leaves the game and doesn't return to the table
  // he was moved from. The query goes along: whoever watches with `spectator=true` still watches
  // at the next table.
  function lead(next: string) {
    setLedTo(next)
    navigate(`/table/${next}${search}`, { replace: true, state })
  }
  const name = table.data?.name
  // All tables of one tournament give the same value, a table without a tournament its own id. A
  // move within a tournament therefore doesn't run the naming effect below again.
  const game = table.data?.tournament_id ?? table.data?.id

  useEffect(() => {
    if (name) document.title = `${name} - ${siteName()} Poker`
  }, [name])
  useEffect(() => {
    if (game) nameTableWindow(game)
  }, [game])

  // Until the session is known, a missing `user` says nothing yet; going on would show a player
  // his own table as a spectator first.
  if (loading) return <WaitingState full />
  return (
    <QueryState query={table} empty={<NoTable />} isEmpty={(data) => !data} waiting={<WaitingState full />}>
      {(shown) =>
        user && !isPractice ? (
          <QueryState query={player} waiting={<WaitingState full />}>
            {({ id, name }) => (
              <OwnTable
                // Through a tournament's tables he is led on one screen; what he leaves for another game begins anew.
                key={`${id} ${shown?.tournament_id ?? shown?.id}`}
                tableId={tableId}
                playerId={id}
                playerName={name}
                onLead={lead}
              />
            )}
          </QueryState>
        ) : (
          <Table tableId={tableId} playerId={null} isSpectator={!isPractice} onMoved={lead} />
        )
      }
    </QueryState>
  )
}

interface OwnTableProps {
  tableId: string
  playerId: string
  playerName: string
  onLead: (tableId: string) => void
}

/**
 * `player` is what remains of the props, playerId and playerName. It is spread after `place`
 * below, so these two win over anything of the same name in it.
 */
function OwnTable({ tableId, onLead, ...player }: OwnTableProps) {
  const { playerId } = player
  const wallet = useWallet(playerId)
  const [parameters] = useSearchParams()
  const isWatching = parameters.get('spectator') === 'true'
  // Null both while the record is loading and at a table without a tournament.
  const tournamentId = useTableRecord(tableId).data?.tournament_id ?? null
  // Table's tableId and onMoved come out of this, not straight from the props, since it is spread
  // into Table below.
  const place = useTournamentPlace({ tableId, tournamentId, playerId, isWatching, onLead })
  return (
    <>
      <Table {...place} {...player} playerBalance={wallet.data?.balance} />
      <PurchaseInAddress playerId={playerId} />
    </>
  )
}

interface TableProps {
  tableId: string
  playerId: string | null
  playerBalance?: number
  playerName?: string
  isSpectator?: boolean
  onMoved: (tableId: string) => void
}

function Table({ tableId, onMoved, ...props }: TableProps) {
  const { data } = useTableRecord(tableId)
  // Undefined until the record is there; until then the screen gets neither the tournament's part
  // nor its badge.
  const tournamentId = data?.tournament_id
  const navigate = useNavigate()
  function leave() {
    // A window that the lobby has opened closes; any other goes back to where it came from, or to the lobby.
    window.close()
    // Reached when the window stayed open, since browsers ignore `close` for a window that no
    // script has opened.
    if (entryOf()) navigate(-1)
    else navigate('/online-poker')
  }
  // The `leave` given to the `tournament` function comes from the screen and hides the one above,
  // which the screen itself gets as `onLeave`.
  return (
    <OnlinePokerTableScreen
      {...props}
      tableId={tableId}
      name={data?.name}
      minBuyIn={data?.min_buy_in}
      maxBuyIn={data?.max_buy_in}
      maxSeats={data?.max_players}
      isTournament={data?.table_type === 'tournament'}
      waysToDiamonds={<WaysToDiamonds />}
      history={props.playerId && <HandHistory playerId={props.playerId} tableId={tableId} />}
      tournament={
        tournamentId
          ? (game, leave) => (
              <TournamentPlay
                game={game}
                tableId={tableId}
                tournamentId={tournamentId}
                playerId={props.playerId}
                isSpectator={props.isSpectator}
                onMoved={onMoved}
                onLeave={leave}
              />
            )
          : undefined
      }
      badge={tournamentId && <TournamentBadge tournamentId={tournamentId} />}
      onLeave={leave}
    />
  )
}
