/*
 * Runs a trial of one tournament from a single screen: players are made, registered, the
 * tournament is started, and bots are connected to play it. `useBots` holds the connections and
 * the log, and `useTestMode` adds the tournament, its entries, its tables and the actions on them.
 * The cards take that shared `mode` and enable their buttons by the tournament's status, which
 * gives the steps their order. Elimination can be asked for from a table row or from the list of
 * active players, and both go through one function that decides whether to ask first.
 */
import { ActionIcon, Button } from '@mantine/core'
import { CircleOff, Grid2x2, Play, Trash2, UserPlus, Users, X } from 'lucide-react'
import { useState } from 'react'
import { confirm } from '@/ui/dialogs/confirm.tsx'
import { EmptyState, FailedState, WaitingRows } from '@/ui/feedback/States.tsx'
import { Facts } from '@/ui/figures/Facts.tsx'
import { WholeNumberInput } from '@/ui/inputs/WholeNumberInput.tsx'
import { Row } from '@/ui/lists/Row.tsx'
import { RowList } from '@/ui/lists/RowList.tsx'
import { Card } from '@/ui/surfaces/Card.tsx'
import { CardGrid } from '@/ui/surfaces/CardGrid.tsx'
import { SectionHeading } from '@/ui/surfaces/SectionHeading.tsx'
import { formatNumber } from '@/ui/text/format.ts'
import { OnlineStatusBadge } from '../../tournaments/OnlineStatusBadge.tsx'
import { isInPlay } from '../../tournaments/online-entry.ts'
import { BotScreen } from './BotScreen.tsx'
import { BotSwitch } from './BotSwitch.tsx'
import { BotTable, Connected } from './BotTable.tsx'
import { TOURNAMENT_BOTS } from './bot-texts.ts'
import classes from './Controls.module.css'
import { type TestMode, useTestMode } from './test-mode.ts'
import { type Bots, useBots } from './use-bots.ts'

interface TournamentTestModeProps {
  tournamentId: string
  tournamentName: string
  onClose: () => void
}

/** Tries out an online tournament: players are made for it, and bots play them to the end. */
export default function TournamentTestMode(props: TournamentTestModeProps) {
  const { tournamentId, tournamentName, onClose } = props
  const bots = useBots(TOURNAMENT_BOTS, `=== Тестовый режим "${tournamentName}" ===`)
  const mode = useTestMode(tournamentId, bots)
  const { tournament, tables } = mode
  // Undefined while the tournament loads, and also once it is deleted, when `data` is `null`. In
  // both cases there is no badge and bots can't be connected.
  const status = tournament.data?.status

  /** Test players are there to be used up; a person is asked about. */
  async function eliminate(playerId: string, name: string) {
    const seats = tables?.flatMap((table) => table.seats) ?? []
    // Whether somebody is a bot is read from the seats of the loaded tables. A player found at
    // none of them, for instance while the tables still load, counts as a person, so doubt leads
    // to a question and not to a silent elimination.
    const isBot = seats.some((seat) => seat.player_id === playerId && seat.player.bot_kind)
    // For a bot the right side of `||` isn't evaluated, so no dialog opens.
    const isSure =
      isBot ||
      (await confirm({
        title: `Выбить игрока ${name}?`,
        text: 'Он займёт следующее место и больше не сможет играть в этом турнире.',
        action: 'Выбить',
        danger: true,
      }))
    if (isSure) await mode.eliminate(playerId, name)
  }

  // Connecting needs a status that `isInPlay` accepts, so it stays disabled while the status is
  // unknown. The cards follow the order of the work: players, start, then who is left.
  const controls = (
    <>
      <BotSwitch
        title="Режим ботов (WebSocket)"
        caption="Подключение к покерному движку"
        bots={bots}
        label="Подключить ботов"
        isDisabled={!status || !isInPlay(status)}
        onConnect={mode.connect}
        figures={['Подключено', 'Сыграно рук']}
      />
      <TestPlayers mode={mode} />
      <Tournament mode={mode} />
      <ActivePlayers mode={mode} bots={bots} onEliminate={eliminate} />
    </>
  )
  // A `null` tournament is one that is gone, so it is checked before errors and before waiting;
  // `undefined` falls through to those. An error is checked before the tables and so takes their
  // place even when some are loaded. An empty list comes last, and its words depend on whether the
  // tournament is over or has yet to start. Each seated player can be removed here, people
  // included, which is why `eliminate` asks.
  return (
    <BotScreen
      title="Тестовый режим + Покерный движок"
      caption={tournamentName}
      badge={status && <OnlineStatusBadge status={status} />}
      bots={bots}
      logName={`tournament_test_${tournamentId}`}
      isLive={mode.isLive}
      onLive={mode.setIsLive}
      isBusy={mode.isBusy}
      onReload={mode.reload}
      onClose={onClose}
      controls={controls}
    >
      <SectionHeading title={`Столы (${tables?.length ?? 0})`} />
      {tournament.data === null ? (
        <EmptyState icon={CircleOff} title="Турнир удалён" />
      ) : tournament.isError ? (
        <FailedState title="Ошибка загрузки турнира" onRetry={tournament.refetch} />
      ) : !tables ? (
        <WaitingRows count={2} height="12rem" />
      ) : tables.length ? (
        <CardGrid items={tables}>
          {(table) => (
            <BotTable
              table={table}
              view={bots.view}
              stack={['Фишки', '']}
              removal="Выбить"
              isRemovable={() => true}
              onRemove={({ player_id, player }) => eliminate(player_id, player.name)}
            />
          )}
        </CardGrid>
      ) : (
        <EmptyState
          icon={Grid2x2}
          title={mode.isOver ? 'Турнир завершён, столы закрыты' : 'Столы создаются при запуске турнира'}
        />
      )}
    </BotScreen>
  )
}

/**
 * How many players one press can make: 1 becomes 2, and 40 becomes 27.
 */
const COUNT = { least: 2, usual: 6, most: 27 }

/**
 * Makes, registers and deletes test players. Registering compares two counts: with 6 found and 4
 * registered it is enabled, with 6 and 6 there is nobody left to add. It also needs the status
 * `registration`, while making players doesn't.
 */
function TestPlayers({ mode }: { mode: TestMode }) {
  const { tournament, found, registered, isBusy } = mode
  const [count, setCount] = useState(COUNT.usual)
  return (
    <Card title="Тестовые игроки" caption={`Найдено: ${found} | Зарег: ${registered}`}>
      <div className={classes.pair}>
        <WholeNumberInput
          aria-label="Сколько создать"
          min={COUNT.least}
          max={COUNT.most}
          value={count}
          onChange={(next) => setCount(Math.min(COUNT.most, Math.max(COUNT.least, next)))}
        />
        <Button
          variant="default"
          leftSection={<UserPlus size={18} aria-hidden />}
          disabled={isBusy}
          onClick={() => mode.create(count)}
        >
          Создать
        </Button>
      </div>
      <Button
        variant="default"
        leftSection={<Users size={18} aria-hidden />}
        disabled={isBusy || found === registered || tournament.data?.status !== 'registration'}
        onClick={mode.register}
      >
        Зарегистрировать всех
      </Button>
      <Button
        variant="subtle"
        color="danger"
        leftSection={<Trash2 size={18} aria-hidden />}
        disabled={isBusy || !found}
        onClick={mode.removeAll}
      >
        Удалить всех
      </Button>
    </Card>
  )
}

function Tournament({ mode }: { mode: TestMode }) {
  // Tables that haven't loaded count as none, so the card shows 0 instead of waiting.
  const { tournament, entries, tables = [], isBusy } = mode
  // The empty object covers both a tournament still loading and a deleted one. The status is then
  // undefined, which keeps the start button disabled.
  const { status, min_players, current_level } = tournament.data ?? {}
  // Counts entries of whatever status, unlike the list of active players.
  const entrants = entries.data?.length ?? 0
  // `||` and not `??`, so a minimum of 0 gives 2 just as a missing one does. The start button then
  // needs at least two entrants.
  const least = min_players || 2
  return (
    <Card title="Турнир">
      <Facts
        items={[
          ['Участников', entrants],
          ['Мин', least],
          ['Столов', tables.length],
          ['Уровень', current_level ?? 1],
        ]}
      />
      <Button
        leftSection={<Play size={18} aria-hidden />}
        disabled={isBusy || status !== 'registration' || entrants < least}
        onClick={mode.start}
      >
        Запустить
      </Button>
    </Card>
  )
}

interface ActivePlayersProps {
  mode: TestMode
  bots: Bots
  /**
   * Takes the name beside the id, because the name goes into the question asked about a person.
   */
  onEliminate: (playerId: string, name: string) => void
}

function ActivePlayers({ mode, bots, onEliminate }: ActivePlayersProps) {
  // Keeps those still in the tournament or waiting for it; other statuses drop out of the list.
  // Entries that haven't loaded give an empty list.
  const active =
    mode.entries.data?.filter(({ status }) => status === 'playing' || status === 'registered') ?? []
  // The heading counts those who play, not the rows: with six registered before the start it says
  // 0 above six names. The cross to eliminate follows the same status.
  const playing = active.filter(({ status }) => status === 'playing').length
  // Seat 0 is a real seat, so the number is compared with `null` and not tested for truth; it is
  // shown as #1. A player without a seat has just the chips in the caption.
  return (
    <section className={classes.people}>
      <SectionHeading level={3} title={`Активные (${playing})`} />
      <RowList rows={active}>
        {({ id, player_id, player, status, chips, seat_number }) => (
          <Row
            key={id}
            title={
              <>
                {player.name} {bots.view.connected.has(player_id) && <Connected />}
              </>
            }
            caption={`${formatNumber(chips)}${seat_number === null ? '' : ` • #${seat_number + 1}`}`}
            actions={
              status === 'playing' && (
                <ActionIcon
                  title="Выбить"
                  aria-label={`Выбить: ${player.name}`}
                  onClick={() => onEliminate(player_id, player.name)}
                >
                  <X size={18} />
                </ActionIcon>
              )
            }
          />
        )}
      </RowList>
    </section>
  )
}
