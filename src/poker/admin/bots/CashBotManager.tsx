/*
 * Puts together the screen from which bots are made, seated at cash tables and set to play.
 * `useBots` gives the connections and their log, `useCashBots` builds on it with the tables, the
 * chosen table and the actions, and the cards below receive that one `cash` object. Choosing a
 * table steers the rest: the switch counts its bots, and the seating card takes its limits and
 * seats bots there. Buy-in and counts are local to their cards until a button passes them to an
 * action.
 */
import { ActionIcon, Alert, Badge, Button } from '@mantine/core'
import { Armchair, Bot, Grid2x2, Plus, RefreshCw, Trash2, TriangleAlert, UserPlus } from 'lucide-react'
import { useState } from 'react'
import { EmptyState, FailedState, WaitingRows } from '@/ui/feedback/States.tsx'
import { Facts } from '@/ui/figures/Facts.tsx'
import { PlainSelect } from '@/ui/inputs/PlainSelect.tsx'
import { WholeNumberInput } from '@/ui/inputs/WholeNumberInput.tsx'
import { Row } from '@/ui/lists/Row.tsx'
import { RowList } from '@/ui/lists/RowList.tsx'
import { Card } from '@/ui/surfaces/Card.tsx'
import { CardGrid } from '@/ui/surfaces/CardGrid.tsx'
import { SectionHeading } from '@/ui/surfaces/SectionHeading.tsx'
import { formatNumber } from '@/ui/text/format.ts'
import { BotScreen } from './BotScreen.tsx'
import { BotSwitch } from './BotSwitch.tsx'
import { BotTable, Connected } from './BotTable.tsx'
import type { BotView } from './bot-runtime.ts'
import { CASH_BOTS } from './bot-texts.ts'
import classes from './Controls.module.css'
import { type CashBots, isCashBot, useCashBots } from './cash-bots.ts'
import { StepField } from './StepField.tsx'
import { useBots } from './use-bots.ts'

/** Fills cash tables with bots that play for diamonds of their own. */
export default function CashBotManager({ onClose }: { onClose: () => void }) {
  // One set of bots serves the whole screen. `useCashBots`, the switch, the tables and the seating
  // list get the same one, so a bot that connects is marked in each of those places alike.
  const bots = useBots(CASH_BOTS, '=== Менеджер ботов для кэш-столов ===')
  const cash = useCashBots(bots)
  // `tables` is undefined until there is something to show, which is not the same as an empty
  // list; the branches further down rely on the difference.
  const { tables, selected } = cash
  // Bots of the chosen table alone. With no table chosen the list is empty, which also keeps the
  // connect button disabled.
  const seated = selected?.seats.filter(isCashBot) ?? []

  // The key on `Seating` mounts it anew when another table is chosen, so its buy-in starts from
  // that table's minimum; without it the former table's buy-in would stay, perhaps outside the new
  // range. The warning waits for a chosen table, since before that there is nowhere to seat bots.
  const controls = (
    <>
      <ChosenTable cash={cash} />
      <BotSwitch
        title="🎮 Управление ботами"
        caption={`Ботов за столом: ${seated.length}${seated.length ? ` (${seated.map(({ player }) => player.name).join(', ')})` : ''}`}
        bots={bots}
        label={`Подключить ботов (${seated.length})`}
        isDisabled={!seated.length}
        onConnect={cash.connect}
        figures={['✅ Подключено', '🃏 Сыграно рук']}
      >
        {selected && !seated.length && (
          <Alert color="warning" icon={<TriangleAlert />}>
            Сначала посадите ботов за стол
          </Alert>
        )}
      </BotSwitch>
      <NewBots cash={cash} />
      <Seating key={selected?.id} cash={cash} connected={bots.view.connected} />
    </>
  )
  // The order of the branches matters: tables to show, then an empty list, then a failed load,
  // then waiting. As tables come first, an error doesn't push them off the screen while `tables`
  // still holds them. `isCashBot` decides who gets a cross, so people at a table have none.
  return (
    <BotScreen
      title="Боты для кэш-столов"
      caption="Управление AI-ботами с алмазами"
      bots={bots}
      logName="cash_bots"
      isLive={cash.isLive}
      onLive={cash.setIsLive}
      isBusy={cash.isBusy}
      onReload={cash.reload}
      onClose={onClose}
      controls={controls}
    >
      <SectionHeading title={`Кэш-столы (${tables?.length ?? 0})`} />
      {tables?.length ? (
        <CardGrid items={tables}>
          {(table) => (
            <BotTable
              table={table}
              view={bots.view}
              caption={`${table.small_blind}/${table.big_blind}`}
              stack={['Стек', '💎']}
              removal="Снять со стола"
              isRemovable={isCashBot}
              onRemove={(seat) => cash.unseat(table, seat)}
              isSelected={table.id === selected?.id}
              onClick={() => cash.choose(table.id)}
            />
          )}
        </CardGrid>
      ) : tables ? (
        <EmptyState icon={Grid2x2} title="Нет доступных кэш-столов" />
      ) : cash.allTables.isError ? (
        <FailedState title="Ошибка загрузки столов" onRetry={cash.allTables.refetch} />
      ) : (
        <WaitingRows count={2} height="12rem" />
      )}
    </BotScreen>
  )
}

/**
 * Chooses a table from a list and shows its terms. Pressing a card in the grid calls the same
 * `choose`, so the list and the marked card agree. With nothing chosen it draws nothing.
 */
function ChosenTable({ cash }: { cash: CashBots }) {
  const { tables = [], selected, choose } = cash
  if (!selected) return null
  const { small_blind, big_blind, min_buy_in, max_buy_in, seats, max_players } = selected
  return (
    <Card title="Выбор стола">
      <PlainSelect
        label="Выберите стол"
        options={tables.map((table) => ({
          value: table.id,
          label: `${table.name} (${table.small_blind}/${table.big_blind}) - ${table.seats.length}/${table.max_players}`,
        }))}
        value={selected.id}
        onChange={choose}
      />
      <Facts
        items={[
          ['Блайнды', `${small_blind}/${big_blind}`],
          ['Бай-ин', `${formatNumber(min_buy_in)} - ${formatNumber(max_buy_in)} 💎`],
          ['Игроков', `${seats.length}/${max_players}`],
        ]}
      />
    </Card>
  )
}

/**
 * Bounds both how many bots are made in one go and how many are seated by number. «Всех» passes no
 * number, so this bound doesn't touch it.
 */
const MOST_AT_ONCE = 9
/**
 * Brings a whole number into 1 to 9: 12 becomes 9, and 0 becomes 1.
 */
const atMostNine = (count: number) => Math.min(MOST_AT_ONCE, Math.max(1, count))

/**
 * Makes bots and deletes them. «Удалить всех» looks at `available`: with that list empty it is
 * disabled, whoever sits at the chosen table. Both buttons wait while another action runs.
 */
function NewBots({ cash }: { cash: CashBots }) {
  const { available, isBusy } = cash
  const [count, setCount] = useState(3)
  return (
    <Card title="Создать ботов" caption={`Доступно ботов: ${available.length}`}>
      <div className={classes.pair}>
        <WholeNumberInput
          aria-label="Сколько создать"
          min={1}
          max={MOST_AT_ONCE}
          value={count}
          onChange={(next) => setCount(atMostNine(next))}
        />
        <Button
          variant="default"
          leftSection={<UserPlus size={18} aria-hidden />}
          disabled={isBusy}
          onClick={() => cash.create(count)}
        >
          Создать
        </Button>
      </div>
      <Button
        variant="subtle"
        color="danger"
        leftSection={<Trash2 size={18} aria-hidden />}
        disabled={isBusy || !available.length}
        onClick={cash.removeAll}
      >
        Удалить всех
      </Button>
    </Card>
  )
}

/** Begins anew with each table, whose buy-in is another. */
function Seating({ cash, connected }: { cash: CashBots; connected: BotView['connected'] }) {
  const { selected, available, isBusy } = cash
  // Read once, when the card mounts; the parent's key is what makes it be read again for another
  // table. 1000 fills the field while no table is chosen, and the buttons that would send it are
  // disabled then.
  const [buyIn, setBuyIn] = useState(selected?.min_buy_in ?? 1000)
  const [count, setCount] = useState(1)
  const seated = selected?.seats.filter(isCashBot) ?? []
  // Locks seating and reloading the table while an action runs or no table is chosen. «Посадить»
  // and «Всех» also need at least one bot in `available`.
  const isIdle = isBusy || !selected
  // Joins two shapes into one list, those at the table first. A seat has an id of its own, so the
  // player's id is taken from it: `connected` is looked up by player, and the seat's id would find
  // nobody. `isSeated` then chooses between a badge and a button to seat the bot.
  const people = [
    ...seated.map(({ player_id, player }) => ({ id: player_id, name: player.name, isSeated: true })),
    ...available.map((bot) => ({ ...bot, isSeated: false })),
  ]
  // Leaving out the second argument of `seatSeveral` is how «Всех» differs from seating a given
  // number. Both use the buy-in from the field above, and so does the plus beside a single bot.
  return (
    <>
      <Card title="Посадка за стол">
        <StepField
          label="Бай-ин (💎)"
          min={selected?.min_buy_in ?? 100}
          max={selected?.max_buy_in ?? 10_000}
          step={100}
          value={buyIn}
          onChange={setBuyIn}
        />
        <StepField
          label="Количество ботов"
          min={1}
          max={MOST_AT_ONCE}
          step={1}
          value={count}
          onChange={(next) => setCount(atMostNine(next))}
        />
        <div className={classes.pair}>
          <Button
            leftSection={<Armchair size={18} aria-hidden />}
            disabled={isIdle || !available.length}
            onClick={() => cash.seatSeveral(buyIn, count)}
          >
            Посадить {count}
          </Button>
          <Button
            variant="default"
            disabled={isIdle || !available.length}
            onClick={() => cash.seatSeveral(buyIn)}
          >
            Всех
          </Button>
        </div>
        <Button
          variant="default"
          leftSection={<RefreshCw size={18} aria-hidden />}
          disabled={isIdle}
          onClick={cash.reloadSeats}
        >
          Обновить стол
        </Button>
      </Card>
      <section className={classes.people}>
        <SectionHeading level={3} title={`Доступные боты (${available.length})`} />
        <RowList rows={people}>
          {({ id, name, isSeated }) => (
            <Row
              key={id}
              leading={<Bot size={18} aria-hidden />}
              title={
                <>
                  {name} {connected.has(id) && <Connected />}
                </>
              }
              figure={isSeated && <Badge>За столом</Badge>}
              actions={
                !isSeated && (
                  <ActionIcon
                    title="Посадить"
                    aria-label={`Посадить: ${name}`}
                    disabled={isIdle}
                    onClick={() => cash.seatOne({ id, name }, buyIn)}
                  >
                    <Plus size={18} />
                  </ActionIcon>
                )
              }
            />
          )}
        </RowList>
      </section>
    </>
  )
}
