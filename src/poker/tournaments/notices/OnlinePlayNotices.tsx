import { Fragment, useEffect } from 'react'
import { useLocation, useNavigate } from 'react-router'
import { backendClient } from '@/core/backend/backend-client.ts'
import { backendNow } from '@/core/backend/backend-time.ts'
import { loadDeviceSettings, saveDeviceSettings, useDeviceSettings } from '@/core/device/settings.ts'
import { knownOnPlatform } from '@/core/site/own-address.ts'
import { useSite } from '@/core/site/site.ts'
import { useOwnPlayer } from '@/player/own-player.ts'
import { type TournamentTicket, useTournamentTickets } from '@/profile/tickets/queries.ts'
import { countTicketEntries } from '@/profile/tickets/tickets.ts'
import { mayGo } from '@/ui/dialogs/unsaved-work.ts'
import { formatNumber } from '@/ui/text/format.ts'
import { useScreen } from '@/ui/theme/use-screen.ts'
import { isTableWindow, useOpenTable } from '../open-table.ts'
import {
  type OnlineCancellation,
  type OwnOnlineEntry,
  useOnlineCancellations,
  useOwnOnlineEntries,
} from '../queries.ts'
import { findNews, type Known, type News } from './news.ts'
import { tellAnywhere } from './tell-anywhere.tsx'
import { describeNews } from './words.ts'

type AllKnown = Record<string, Known>

const NOTHING: AllKnown = {}
const NOWHERE: Known = { table: null, isOut: false }

/** How a tournament has ended is no news after that. */
const DAY_MS = 24 * 3600_000

const LOBBY = '/online-poker'

const keyOf = (playerId: string) => `online_play_${playerId}`

function learn(playerId: string, tournamentId: string, known: Known) {
  try {
    saveDeviceSettings(keyOf(playerId), NOTHING, { [tournamentId]: known })
  } catch {
    // Then it holds until the page is left.
  }
}

/**
 * Tells a player, whatever he looks at, that a tournament of his has begun, moved him, ended for him or won't take place, with
 * the way on.
 */
export default function OnlinePlayNotices() {
  const { data: player } = useOwnPlayer()
  return (
    player && (
      <Fragment key={player.id}>
        <Notices playerId={player.id} />
        <Cancellations playerId={player.id} />
      </Fragment>
    )
  )
}

function Cancellations({ playerId }: { playerId: string }) {
  const { data = [] } = useOnlineCancellations(playerId)
  return data.map((one) => <Cancellation key={one.id} {...one} />)
}

function Cancellation({ id, name, buy_in, reason }: OnlineCancellation) {
  const goTo = useWay()
  // biome-ignore lint/correctness/useExhaustiveDependencies: once
  useEffect(
    () =>
      tellAnywhere({
        id,
        title: reason ? 'Ваша запись отменена' : 'Турнир отменён',
        text: [`«${name}»`, reason, buy_in > 0 && `Взнос ${formatNumber(buy_in)} 💎 вернулся в кошелёк`]
          .filter(Boolean)
          .join('. '),
        way: 'В лобби',
        address: LOBBY,
        onWay: () => goTo(LOBBY),
        // Where that doesn't arrive, he is told again.
        onRead: () => backendClient.from('online_cancellations').delete().eq('id', id).then(),
        isPassing: false,
      }),
    [id],
  )
  return null
}

function Notices({ playerId }: { playerId: string }) {
  const { data = [] } = useOwnOnlineEntries(playerId)
  const { data: tickets } = useTournamentTickets(playerId)
  const known = useDeviceSettings(() => loadDeviceSettings(keyOf(playerId), NOTHING))
  const shownTable = useLocation().pathname.match(/\/table\/([^/]+)/)?.[1]
  return data.map((entry) => {
    const ticket = tickets?.find((one) => one.won_from_tournament_id === entry.tournament_id)
    const endedAt = ticket?.issued_at ?? entry.eliminated_at
    return (
      (!endedAt || backendNow() - Date.parse(endedAt) < DAY_MS) && (
        <Notice
          key={entry.tournament_id}
          playerId={playerId}
          entry={entry}
          ticket={ticket}
          known={known[entry.tournament_id]}
          shownTable={shownTable}
        />
      )
    )
  })
}

interface NoticeProps {
  playerId: string
  entry: OwnOnlineEntry
  /** Won there. */
  ticket: TournamentTicket | undefined
  known: Known | undefined
  shownTable: string | undefined
}

function Notice({ playerId, entry, ticket, known, shownTable }: NoticeProps) {
  const { tournament_id: id, table_id } = entry
  const tickets = ticket ? countTicketEntries([ticket], backendNow()) : 0
  const { news, next } = findNews({ ...entry, hasTicket: tickets > 0 }, known, shownTable)
  const goTo = useWay()

  // Until he has answered, the device remembers only what he knew before. What was over when it first looked needs no note.
  const learnt = news ? (known ?? NOWHERE) : !known && next.isOut ? undefined : next
  const isLearnt = JSON.stringify(learnt) === JSON.stringify(known)
  // biome-ignore lint/correctness/useExhaustiveDependencies: once for each change
  useEffect(() => {
    if (learnt && !isLearnt) learn(playerId, id, learnt)
  }, [isLearnt, news, table_id])

  // biome-ignore lint/correctness/useExhaustiveDependencies: once for each of them
  useEffect(() => {
    if (!news) return
    return tellAnywhere({
      id: `online play ${id}`,
      ...describeNews(news, entry, tickets),
      address: addressOf(news, entry),
      onWay: () => goTo(addressOf(news, entry), table_id ? entry : undefined),
      onRead: () => learn(playerId, id, next),
      // What he has won waits in his profile, and a director's phone needs the place.
      isPassing: news === 'out' || news === 'ticket',
    })
  }, [news, table_id])
  return null
}

const addressOf = (news: News, { table_id, tournament_id }: OwnOnlineEntry) =>
  news === 'ticket'
    ? `${LOBBY}?part=tickets`
    : news === 'out'
      ? `${LOBBY}?tournament=${tournament_id}`
      : `/table/${table_id}`

function useWay() {
  const { hasScreen } = useSite()
  const navigate = useNavigate()
  // Another table's window stays where it is.
  const openTable = useOpenTable(useScreen('desktop') || isTableWindow())
  return async (address: string, seat?: OwnOnlineEntry) => {
    const isHere = hasScreen(LOBBY)
    if (isHere && seat?.table_id) return openTable(seat.table_id, seat.tournament_id)
    if (!(await mayGo())) return false
    if (isHere) navigate(address)
    else location.assign(knownOnPlatform(address))
    return true
  }
}
