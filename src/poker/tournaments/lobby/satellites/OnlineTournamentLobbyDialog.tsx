/*
 * Shows one online tournament in a modal, with its figures, options, tabs and the step open to the
 * player. The tournament and its entries are two separate queries, and only the first holds up the
 * content, so Details can be drawn before the entries are there. Details takes the number of
 * players from the entries and passes it on to the seats bar, the prizes and the tabs. What the
 * player may do is decided by the steps object, which is handed through to the action button.
 */
import { Badge, Group, Stack, Text } from '@mantine/core'
import { useState } from 'react'
import { PlayerAvatar } from '@/player/PlayerAvatar.tsx'
import { maskBotNameById } from '@/poker/bots/nicknames.ts'
import { formatStack } from '@/tournament/schedule/facts.ts'
import { Modal } from '@/ui/dialogs/Modal.tsx'
import { QueryState } from '@/ui/feedback/QueryState.tsx'
import { EmptyState, WaitingRows } from '@/ui/feedback/States.tsx'
import { Facts } from '@/ui/figures/Facts.tsx'
import { Figures } from '@/ui/figures/Figures.tsx'
import { Row } from '@/ui/lists/Row.tsx'
import { RowList } from '@/ui/lists/RowList.tsx'
import { PlaceBadge } from '@/ui/marks/PlaceBadge.tsx'
import { ActionBar } from '@/ui/surfaces/ActionBar.tsx'
import { PanelTabs } from '@/ui/surfaces/PanelTabs.tsx'
import { SectionHeading } from '@/ui/surfaces/SectionHeading.tsx'
import { CHIPS, counted, formatNumber, formatRubles } from '@/ui/text/format.ts'
import { useScreen } from '@/ui/theme/use-screen.ts'
import { formatFormat, formatLevel, formatMinutes, formatPrice } from '../../facts.ts'
import { OnlineStatusBadge } from '../../OnlineStatusBadge.tsx'
import { isInPlay, isOver } from '../../online-entry.ts'
import { findPrizes, formatBounty, formatWon, prizesFigure } from '../../prizes.ts'
import {
  type OnlineEntry,
  type OnlineTournament,
  useOnlineEntries,
  useOnlineTournament,
} from '../../queries.ts'
import { TournamentLevels } from '../../TournamentLevels.tsx'
import { TournamentPayouts } from '../../TournamentPayouts.tsx'
import { named } from '../use-lobby-tab.ts'
import { SatelliteActionButton } from './SatelliteActionButton.tsx'
import { SeatsBar } from './SeatsBar.tsx'
import { StartDelay } from './StartDelay.tsx'
import type { SatelliteSteps } from './use-satellites.ts'

interface OnlineTournamentLobbyDialogProps {
  tournamentId: string
  playerId: string
  steps: SatelliteSteps
  open: boolean
  onClose: () => void
}

/** All about one tournament, as it changes, with the player's step. */
export function OnlineTournamentLobbyDialog(props: OnlineTournamentLobbyDialogProps) {
  const { tournamentId, playerId, steps, open, onClose } = props
  const tournament = useOnlineTournament(tournamentId)
  const entries = useOnlineEntries(tournamentId)
  const isPhone = useScreen('phone')
  // The empty state covers a read that found no tournament. The second test, inside the child,
  // also narrows the type, so Details can rely on a record.
  return (
    <Modal opened={open} onClose={onClose} size="lg" fullScreen={isPhone} title={tournament.data?.name}>
      <QueryState
        query={tournament}
        waiting={<WaitingRows />}
        isEmpty={(found) => !found}
        empty={<EmptyState title="Этого турнира больше нет" />}
      >
        {(found) =>
          found && <Details tournament={found} entries={entries.data} playerId={playerId} steps={steps} />
        }
      </QueryState>
    </Modal>
  )
}

/**
 * From this many free seats down to one, the dialog says how many are left.
 */
const FEW_SEATS = 5
/**
 * One constant array stands in until the entries are read, so the default is the same object on
 * each render. It must not be changed in place; byPlace sorts a copy for that reason, which also
 * leaves the query's data in its own order.
 */
const NO_ENTRIES: OnlineEntry[] = []

/** Players still in come first, then the eliminated ones by their places. */
const byPlace = (entries: OnlineEntry[]) =>
  [...entries].sort((one, other) => (one.finish_position ?? 0) - (other.finish_position ?? 0))

/**
 * The two props are picked from the dialog's own, so their types can't drift apart.
 */
interface DetailsProps extends Pick<OnlineTournamentLobbyDialogProps, 'playerId' | 'steps'> {
  tournament: OnlineTournament
  /** Undefined while they are being read. */
  entries: OnlineEntry[] | undefined
}

/**
 * Builds the content of the dialog from the record and the entries. The first tab is chosen once,
 * on mount: players for a tournament that is over, the structure otherwise. One that ends while
 * the dialog is open therefore doesn't move the reader to another tab.
 */
function Details({ tournament: record, entries = NO_ENTRIES, playerId, steps }: DetailsProps) {
  // The count comes from the entries that were read, so the seats bar, which uses entry_count,
  // agrees with the number of participants above it.
  const tournament = { ...record, entry_count: entries.length }
  const { levels, max_players, status } = tournament
  // A tournament that is over counts as having no free seats, which silences the notice below.
  // With 50 places and 46 entries 4 are left and the notice shows; with 40 entries 10 are left and
  // it doesn't. A full field gives 0 and stays silent too.
  const left = isOver(status) ? 0 : max_players - entries.length
  // How it ended is what somebody wants to know afterwards.
  const [tab, setTab] = useState(isOver(status) ? 'players' : 'info')
  // The last of the plain figures depends on the status: the current level while the tournament is
  // in play, the minimum of players otherwise. The bar at the bottom is drawn only when there is a
  // step, because the action button renders nothing without one and would leave the bar empty.
  return (
    <Stack gap="lg">
      <Stack gap="sm">
        <Group gap="sm">
          <OnlineStatusBadge status={status} />
          <Badge variant="default">{formatFormat(tournament)}</Badge>
          {tournament.buy_in === 0 && <Badge variant="default">FREE</Badge>}
        </Group>
        {tournament.description && <Text c="dimmed">{tournament.description}</Text>}
      </Stack>
      <Figures
        items={[
          ['Участники', `${formatNumber(entries.length)}/${formatNumber(max_players)}`],
          prizesFigure(tournament, entries.length),
        ]}
      />
      {tournament.ticket_value > 0 && tournament.tickets_for_top > 0 && (
        <Text size="sm">
          🎟️ Топ-{tournament.tickets_for_top} получают билет на {formatRubles(tournament.ticket_value)}
        </Text>
      )}
      <SeatsBar tournament={tournament} />
      <StartDelay tournament={tournament} />
      {left > 0 && left <= FEW_SEATS && (
        <Text size="sm" fw={700} c="danger.3">
          Осталось {counted(left, ['место', 'места', 'мест'])}
        </Text>
      )}
      <Figures
        isPlain
        items={[
          ['Бай-ин', formatPrice(tournament)],
          ['Стек', formatStack(tournament.starting_chips)],
          ['Уровень', formatMinutes(tournament.level_duration)],
          isInPlay(status) ? ['Текущий', formatLevel(tournament)] : ['Мин.', tournament.min_players],
        ]}
      />
      <Options tournament={tournament} />
      <PanelTabs
        label="О турнире"
        value={tab}
        onChange={setTab}
        tabs={[
          {
            id: 'info',
            label: named('Структура', levels.length),
            content: <TournamentLevels levels={levels} currentLevel={tournament.current_level} />,
          },
          {
            id: 'players',
            label: named('Игроки', entries.length),
            content: <Entries tournament={tournament} entries={byPlace(entries)} playerId={playerId} />,
          },
          {
            id: 'payouts',
            label: named('Выплаты', findPrizes(tournament, entries.length).length),
            content: <TournamentPayouts tournament={tournament} entries={entries} playerId={playerId} />,
          },
        ]}
      />
      {steps.findStep(tournament) && (
        <ActionBar>
          <SatelliteActionButton tournament={tournament} steps={steps} isFeatured />
        </ActionBar>
      )}
    </Stack>
  )
}

/**
 * Collects a line for each extra that the tournament has and draws the section only if there is at
 * least one, so a plain tournament shows no lonely heading.
 */
function Options({ tournament }: { tournament: OnlineTournament }) {
  const { rebuy_enabled, addon_enabled, late_registration_enabled, late_registration_level } = tournament
  // Rebuys and add-ons share this form: the price first, then the chips it buys.
  const chips = (cost: number, stack: number) => `${formatNumber(cost)} 💎 / ${formatStack(stack)}`
  const items: [string, string][] = []
  // Without a bounty the result is falsy and the line is left out.
  const bounty = formatBounty(tournament)
  if (bounty) items.push(['Баунти', bounty])
  // A rebuy takes two lines, its price with the chips and the last level at which it can be
  // bought.
  if (rebuy_enabled)
    items.push(
      ['Rebuy', chips(tournament.rebuy_cost, tournament.rebuy_chips)],
      ['Rebuy до', `Ур. ${tournament.rebuy_end_level}`],
    )
  if (addon_enabled) items.push(['Add-on', chips(tournament.addon_cost, tournament.addon_chips)])
  if (late_registration_enabled) items.push(['Поздняя рег.', `до Ур. ${late_registration_level}`])
  return (
    items.length > 0 && (
      <Stack gap="sm">
        <SectionHeading level={3} title="Дополнительные опции" />
        <Facts items={items} />
      </Stack>
    )
  )
}

interface EntriesProps {
  tournament: OnlineTournament
  /**
   * Must already be in the order of display, since a player without a place is numbered by his
   * position in this list.
   */
  entries: OnlineEntry[]
  playerId: string
}

/**
 * Draws a row for each entry, with the player's own row marked, or an empty state for an empty
 * list. Places come from the entry itself; only players without one are numbered here.
 */
const Entries = ({ tournament, entries, playerId }: EntriesProps) =>
  entries.length ? (
    <RowList rows={entries}>
      {(entry) => {
        const { id, player_id, player, status, chips, finish_position } = entry
        // An entry may come without its player, so a general word replaces the name. The masked
        // result goes to both the title and the avatar, and the two can't disagree.
        const name = maskBotNameById(player_id, player?.name ?? 'Игрок')
        const isOwn = player_id === playerId
        // A missing place, or 0, gives the running number instead of a badge. As byPlace puts such
        // entries first, three players still in read 1, 2, 3 and the badges follow. The caption
        // goes by status, not by place: an eliminated entry with place 1 is the winner, one with
        // place 7 reads as out in seventh, and the others show their chips.
        return (
          <Row
            key={id}
            isSelected={isOwn}
            leading={
              <>
                {finish_position ? (
                  <PlaceBadge place={finish_position} />
                ) : (
                  <Text span c="dimmed" w="2.75rem" ta="center">
                    {entries.indexOf(entry) + 1}
                  </Text>
                )}
                <PlayerAvatar
                  player={{ id: player_id, name, avatar_url: player?.avatar_url ?? null }}
                  size={36}
                />
              </>
            }
            title={
              <>
                {name}{' '}
                {isOwn && (
                  <Badge variant="filled" size="sm">
                    Вы
                  </Badge>
                )}
              </>
            }
            caption={
              status === 'eliminated'
                ? finish_position === 1
                  ? 'Победитель'
                  : `Выбыл, место ${finish_position}`
                : counted(chips, CHIPS)
            }
            figure={formatWon(tournament, entry)}
          />
        )
      }}
    </RowList>
  ) : (
    <EmptyState title="Пока нет участников" />
  )
