/*
 * Shows the tournament's lobby in a dialog: a header, tabs for players, levels, prizes and info,
 * and a footer with the actions open to this viewer. The tournament query drives the waiting and
 * empty states, and its result goes down with the entries to the details. The footer works out
 * from the rules and the viewer's own entry whether he may register late, must wait for a rebuy,
 * or may open the deal calculator. With none of these it renders nothing.
 */
import { Button, Stack, Text } from '@mantine/core'
import { useState } from 'react'
import { useWrite } from '@/core/writing/use-write.ts'
import { Modal } from '@/ui/dialogs/Modal.tsx'
import { QueryState } from '@/ui/feedback/QueryState.tsx'
import { EmptyState, WaitingRows } from '@/ui/feedback/States.tsx'
import { ActionBar } from '@/ui/surfaces/ActionBar.tsx'
import { PanelTabs } from '@/ui/surfaces/PanelTabs.tsx'
import { useScreen } from '@/ui/theme/use-screen.ts'
import { enterTournament } from '../../actions.ts'
import { IcmDealCalculator } from '../../deal/IcmDealCalculator.tsx'
import { formatPrice } from '../../facts.ts'
import { findEntryStep, isOver, WAITS_FOR_REBUY } from '../../online-entry.ts'
import { findPrizes, poolLeft, poolOf } from '../../prizes.ts'
import {
  findOwnStatus,
  type OnlineEntry,
  type OnlineTournament,
  ownEntriesKey,
  useOnlineEntries,
  useOnlineTournament,
  useOwnOnlineEntries,
} from '../../queries.ts'
import { isLeft } from './figures.ts'
import { TournamentLobbyHeader } from './TournamentLobbyHeader.tsx'
import { TournamentLobbyInfoTab } from './TournamentLobbyInfoTab.tsx'
import { TournamentLobbyLevelsTab } from './TournamentLobbyLevelsTab.tsx'
import { TournamentLobbyPlayersTab } from './TournamentLobbyPlayersTab.tsx'
import { TournamentLobbyPrizesTab } from './TournamentLobbyPrizesTab.tsx'

interface TournamentLobbyProps {
  tournamentId: string
  /** Null for a visitor. */
  playerId: string | null
  open: boolean
  onClose: () => void
}

/** All about the tournament whose table is open, as it goes on. */
export function TournamentLobby({ tournamentId, playerId, open, onClose }: TournamentLobbyProps) {
  // Kept as a whole query, since QueryState needs its state as well as its data. The entries below
  // fall back to an empty list, so the details can appear before they arrive.
  const tournament = useOnlineTournament(tournamentId)
  const { data: entries = [] } = useOnlineEntries(tournamentId)
  const isPhone = useScreen('phone')
  return (
    <Modal opened={open} onClose={onClose} size="xl" fullScreen={isPhone} title={tournament.data?.name}>
      <QueryState
        query={tournament}
        waiting={<WaitingRows />}
        isEmpty={(found) => !found}
        empty={<EmptyState title="Этого турнира больше нет" />}
      >
        {(found) => found && <Details tournament={found} entries={entries} playerId={playerId} />}
      </QueryState>
    </Modal>
  )
}

interface DetailsProps {
  tournament: OnlineTournament
  entries: OnlineEntry[]
  playerId: string | null
}

function Details(props: DetailsProps) {
  const { tournament, entries } = props
  // Used for the number on the tab: those still in while it is played, the whole field once it is
  // over. The tab itself gets all entries.
  const players = isOver(tournament.status) ? entries : entries.filter(isLeft)
  return (
    <Stack gap="lg">
      <TournamentLobbyHeader tournament={tournament} entries={entries} />
      <PanelTabs
        label="О турнире"
        tabs={[
          {
            id: 'players',
            label: `Игроки (${players.length})`,
            content: <TournamentLobbyPlayersTab {...props} />,
          },
          {
            id: 'levels',
            label: 'Структура',
            content: <TournamentLobbyLevelsTab tournament={tournament} />,
          },
          { id: 'prizes', label: 'Призы', content: <TournamentLobbyPrizesTab {...props} /> },
          {
            id: 'info',
            label: 'Инфо',
            content: <TournamentLobbyInfoTab tournament={tournament} entries={entries} />,
          },
        ]}
      />
      <Footer {...props} />
    </Stack>
  )
}

/**
 * The deal calculator is offered only in these statuses, so a break or a pause hides its button.
 */
const DEAL_STATUSES: readonly OnlineTournament['status'][] = ['running', 'final_table', 'hand_for_hand']
/**
 * Inclusive: with 2 to 10 players left a deal can be worked out, with 11 it cannot.
 */
const MOST_IN_DEAL = 10

function Footer({ tournament, entries, playerId }: DetailsProps) {
  // Hooks cannot be skipped for a visitor, so he gets an empty id here and in the reload key
  // below.
  const { data: own } = useOwnOnlineEntries(playerId ?? '')
  const [isDealing, setIsDealing] = useState(false)
  // The id comes in as an argument because the button has already checked that playerId is not
  // null. After success the player's own entries are reloaded, which updates the step below.
  const [enter, isEntering] = useWrite((id: string) => enterTournament(tournament, id), {
    done: (table) => `Поздняя регистрация успешна! Ваш стол: ${table ?? 'назначен'}`,
    failed: 'Не удалось зарегистрироваться',
    reloads: [ownEntriesKey(playerId ?? '')],
  })
  // The count is replaced by the length of the loaded list, so the entry rules judge by the same
  // entries that the lobby shows.
  const rules = { ...tournament, entry_count: entries.length }
  // Undefined until the player's own entries have loaded, so neither the register button nor the
  // waiting text shows too early.
  const step = own && findEntryStep(rules, findOwnStatus(own, tournament.id))
  const mayEnter = step === 'register late'
  const { status, payouts } = tournament
  // One list serves the deal check, the calculator's players and the remaining pool, so these
  // three always agree on who is still in.
  const left = entries.filter(isLeft)
  // A deal also needs something to divide: a payout structure and a pool above zero.
  const mayDeal =
    DEAL_STATUSES.includes(status) &&
    left.length > 1 &&
    left.length <= MOST_IN_DEAL &&
    payouts.length > 0 &&
    poolOf(tournament) > 0
  const isHeld = step === 'wait for a rebuy'
  // Stands after the last hook, as React requires. A player who waits for a rebuy gets past it
  // even without a button, because he has to see the text.
  if (!mayEnter && !mayDeal && !isHeld) return null
  return (
    <>
      {isHeld && <Text size="sm">{WAITS_FOR_REBUY}</Text>}
      <ActionBar>
        {mayDeal && (
          <Button variant="default" onClick={() => setIsDealing(true)}>
            ICM
          </Button>
        )}
        {mayEnter && playerId && (
          <Button loading={isEntering} onClick={() => enter(playerId)}>
            Поздняя регистрация ({formatPrice(tournament)})
          </Button>
        )}
      </ActionBar>
      <IcmDealCalculator
        isOpen={isDealing}
        onClose={() => setIsDealing(false)}
        players={left.map(({ player_id, player, chips }) => ({
          id: player_id,
          name: player?.name ?? 'Игрок',
          avatarUrl: player?.avatar_url,
          chips,
        }))}
        payoutStructure={findPrizes(tournament, entries.length)}
        prizePoolRemaining={poolLeft(tournament, left.length)}
        currentPlayerId={playerId ?? undefined}
      />
    </>
  )
}
