/*
 * Joins cash tables, free bots and the bot runtime into one hook for a screen. Live queries give
 * the tables and the free bots, from which the selected table and the available bots are derived
 * at each render. Changes run through work under a heading for their failure, and tell the log
 * their steps. Seating buys chips through the backend first and then asks the table for the seat;
 * the runtime plays for seated bots once it is switched on.
 */
import { useEffect, useState } from 'react'
import { backendClient } from '@/core/backend/backend-client.ts'
import { useLiveQuery } from '@/core/reading/use-live-query.ts'
import { Refused, unwrap } from '@/core/writing/write.ts'
import { confirm } from '@/ui/dialogs/confirm.tsx'
import { counted, formatNumber } from '@/ui/text/format.ts'
import { generateUniqueNicknames } from '../../bots/nicknames.ts'
import { type ConsoleSeatRow, type ConsoleTableRow, GATHER_MS, useTables } from '../queries.ts'
import { askTable } from './ask-table.ts'
import { BOTS, type Bots, useBotWork, useToldFailure } from './use-bots.ts'

interface CashBot {
  id: string
  name: string
}

const FREE_BOTS = ['free cash bots']

/** Those who sit nowhere, the newest first. */
async function readFreeBots(): Promise<CashBot[]> {
  const bots = await unwrap(
    backendClient
      .from('players')
      .select('id, name, seats:poker_table_players(id)')
      .eq('bot_kind', 'cash')
      .order('created_at', { ascending: false })
      .order('id'),
  )
  // Each bot comes with its rows from the seats table; an empty list means that it sits nowhere.
  return bots.filter(({ seats }) => !seats.length)
}

/**
 * Used for the list and again after a fresh read, since a table may close in between.
 */
const isHere = ({ table_type, closed_at }: ConsoleTableRow) => table_type === 'cash' && !closed_at

const byName = (one: ConsoleTableRow, other: ConsoleTableRow) => one.name.localeCompare(other.name, 'ru')

/**
 * Gives the lowest free number, counted from 0: with three places and seats 0 and 2 taken it is 1.
 * On a full table it is undefined; compare with that, as seat 0 is falsy.
 */
const findFreeSeat = ({ max_players, seats }: ConsoleTableRow) =>
  Array.from({ length: max_players }, (_, seat) => seat).find(
    (seat) => !seats.some(({ seat_number }) => seat_number === seat),
  )

export const isCashBot = ({ player }: ConsoleSeatRow) => player.bot_kind === 'cash'

/** Cash tables and the bots for them: all that is read, and all that can be done. */
export function useCashBots({ log, runtime, view }: Bots) {
  const [isLive, setIsLive] = useState(true)
  // Holds an id and not the row, so the selected table is always the latest one read.
  const [chosen, choose] = useState<string | null>(null)
  const allTables = useTables(isLive)
  const free = useLiveQuery({
    queryKey: FREE_BOTS,
    queryFn: readFreeBots,
    follows: isLive ? 'online:tables' : [],
    gatherMs: GATHER_MS,
  })
  // filter makes a new array, so sorting in place doesn't disturb the query's data.
  const tables = allTables.data?.filter(isHere).sort(byName)
  // Falls back to the first table by name when nothing is chosen or the chosen table is gone. It
  // is undefined just when there are no tables.
  const selected = tables?.find(({ id }) => id === chosen) ?? tables?.[0]
  // The list of tables may already show a bot whom the list of free bots still has.
  const seated = new Set(tables?.flatMap(({ seats }) => seats.map(({ player_id }) => player_id)))
  const available = free.data?.filter(({ id }) => !seated.has(id)) ?? []
  const { addBotLogEntry: tell } = log
  const [work, isBusy] = useBotWork(log, [['poker tables'], FREE_BOTS])

  useToldFailure(log, 'Ошибка загрузки столов', allTables.error)
  useToldFailure(log, 'Ошибка загрузки ботов', free.error)
  const found = free.data?.length
  // Runs when the count changes, not at every render, so the log isn't flooded. Until the first
  // read there is no count and no line.
  useEffect(() => {
    if (found !== undefined) tell('info', `Найдено ${found} доступных ботов`)
  }, [found, tell])

  /** Reads the table again: people may have sat down meanwhile. */
  async function readAgain(tableId: string) {
    const table = (await allTables.refetch()).data?.find(({ id }) => id === tableId)
    if (!table || !isHere(table)) throw new Refused('Стол не найден')
    return table
  }

  const botSeat = (table: ConsoleTableRow, bot: CashBot, seatNumber: number) => ({
    playerId: bot.id,
    playerName: bot.name,
    tableId: table.id,
    seatNumber,
    players: table.seats.length,
  })

  /** As a person sits down: diamonds for chips, then a seat. */
  async function seat(bot: CashBot, table: ConsoleTableRow, amount: number) {
    const seatNumber = findFreeSeat(table)
    // This and the buy-in check come before the purchase, so a refusal here costs the bot nothing.
    if (seatNumber === undefined) throw new Refused('Стол заполнен')
    const { min_buy_in: least, max_buy_in: most } = table
    if (amount < least || amount > most) throw new Refused(`Бай-ин должен быть от ${least} до ${most}`)
    // Seats count from 0 in the data and from 1 in the log.
    tell('action', `Посадка ${bot.name} за стол ${table.name} (место ${seatNumber + 1})...`)
    const place = { p_table_id: table.id, p_player_id: bot.id }
    // A failed call throws in unwrap; a refusal by the function itself comes back as error in its
    // answer. The lack of diamonds gets the bot's name added, since several bots may be seated in
    // one go.
    const { error } = await unwrap(backendClient.rpc('buy_poker_chips', { ...place, p_amount: amount }))
    if (error) throw new Refused(error === 'Недостаточно алмазов' ? `${error} у ${bot.name}` : error)
    // The chips are already bought. If the table doesn't give the seat, the bot is taken off the
    // table again, and the first error goes on so that no success is logged.
    try {
      await askTable(
        { tableId: table.id, playerId: bot.id },
        { type: 'join_table', seatNumber, playerName: bot.name, buyIn: amount },
        'joined_table',
      )
    } catch (error) {
      await unwrap(backendClient.rpc('leave_poker_table', place))
      throw error
    }
    tell('success', `${bot.name} сел за ${table.name} с ${amount}💎 на место ${seatNumber + 1}`)
    // While the bots are off the new one just sits; connect picks it up later.
    if (view.isActive) runtime.connectBot(botSeat(table, bot, seatNumber))
  }

  return {
    isLive,
    setIsLive,
    allTables,
    tables,
    selected,
    choose,
    available,
    isBusy,
    reload: () => work('Ошибка загрузки столов', async () => undefined),

    create: (wanted: number) =>
      work('Ошибка создания', async () => {
        tell('action', `Создание ${wanted} кэш-ботов с алмазами...`)
        const names = generateUniqueNicknames(wanted)
        const made = await unwrap(backendClient.rpc('create_poker_bots', { p_kind: 'cash', p_names: names }))
        tell('success', `Создано ${made} кэш-ботов с алмазами`)
        return `Создано ${counted(made, BOTS)}`
      }),

    seatOne: (bot: CashBot, amount: number) =>
      work('Ошибка посадки', async () => {
        if (!selected) throw new Refused('Выберите стол')
        await seat(bot, await readAgain(selected.id), amount)
        return `${bot.name} за столом`
      }),

    /** Without a number it fills the table, as far as there are free bots. */
    seatSeveral: (amount: number, wanted = Number.POSITIVE_INFINITY) =>
      work('Ошибка посадки', async () => {
        if (!selected) throw new Refused('Выберите стол')
        let table = await readAgain(selected.id)
        const places = table.max_players - table.seats.length
        // The smallest of the three limits: with no number wanted, five free bots and six places
        // of which four are taken, it is 2. Zero is refused.
        const number = Math.min(wanted, available.length, places)
        if (!number) throw new Refused('Нет доступных ботов или свободных мест')
        tell('info', `Посадка ${number} ботов: ${available.length} доступно, ${places} мест свободно`)
        // The bots are picked once, from the list as it was rendered. An error with one ends the
        // loop, and those seated before it stay seated.
        for (const bot of available.slice(0, number)) {
          await seat(bot, table, amount)
          // seat picks the place from the table it is given, so it needs a fresh one after each
          // bot; people may have sat down too.
          table = await readAgain(table.id)
          if (findFreeSeat(table) !== undefined) continue
          tell('info', 'Стол заполнен, остановка посадки')
          break
        }
        tell('success', 'Посадка завершена')
        return undefined
      }),

    /** A bot that is in a hand folds, and gets its chips back when the hand is over. */
    unseat: (table: ConsoleTableRow, { player_id: playerId, player: { name } }: ConsoleSeatRow) =>
      work('Ошибка снятия бота', async () => {
        tell('action', `Снятие ${name} со стола...`)
        // Comes before the request to leave, so that no action planned by the runtime is sent any
        // more.
        runtime.disconnectBot(playerId)
        tell('ws', `Отправка leave_table для ${name}...`)
        // The table is asked first. If that fails, the backend function takes the bot off
        // directly; either way the answer has paid.
        const { paid } = await askTable(
          { tableId: table.id, playerId },
          { type: 'leave_table' },
          'left_table',
        ).catch(async (error) => {
          tell('warning', 'WebSocket ошибка, удаляем напрямую из БД', error)
          const answer = await unwrap(
            backendClient.rpc('leave_poker_table', { p_table_id: table.id, p_player_id: playerId }),
          )
          tell('warning', `${name} удален напрямую из БД`)
          return answer
        })
        // Null means that the hand is still going on and nothing is paid yet. A payment of 0 is
        // not null and counts as having left.
        if (paid === null) {
          tell('info', `${name} встанет из-за стола после раздачи`)
          return `${name}: после раздачи`
        }
        tell('success', `${name} получил ${formatNumber(paid)}💎`)
        tell('success', `${name} снят со стола`)
        return `${name} снят со стола`
      }),

    connect() {
      if (!selected) return
      tell('action', '🤖 Подключение ботов...')
      // People at the table are left out of the list, but botSeat still counts them as players.
      const seats = selected.seats
        .filter(isCashBot)
        .map(({ player_id: id, player: { name }, seat_number }) =>
          botSeat(selected, { id, name }, seat_number),
        )
      const names = seats.map(({ playerName }) => playerName).join(', ')
      tell('info', `Найдено ${seats.length} ботов за столом: ${names}`)
      // Not awaited: the bots go on connecting one by one after this returns.
      runtime.connectBots(seats)
    },

    reloadSeats: () =>
      work('Ошибка перезагрузки', async () => {
        if (!selected) throw new Refused('Выберите стол')
        tell('action', 'Перезагрузка игроков со стола...')
        const { playerCount } = await askTable(
          { tableId: selected.id },
          { type: 'reload_players' },
          'players_reloaded',
        )
        tell('success', `✅ Игроки перезагружены. Всего: ${playerCount}`)
        return `Игроки обновлены: ${playerCount}`
      }),

    async removeAll() {
      const isSure = await confirm({
        title: 'Удалить свободных кэш-ботов?',
        text: `${counted(available.length, BOTS)} вместе с алмазами. Те, кто сидит за столами, останутся.`,
        action: 'Удалить',
        danger: true,
      })
      if (!isSure) return
      // Switches off the bots at tables as well, and does so before the deletion, so that none
      // plays on for a deleted player.
      runtime.disconnectAllBots()
      await work('Ошибка удаления', async () => {
        const gone = await unwrap(backendClient.rpc('delete_poker_bots', { p_kind: 'cash' }))
        tell('success', `Все кэш-боты удалены: ${gone}`)
        return 'Боты удалены'
      })
    },
  }
}

export type CashBots = ReturnType<typeof useCashBots>
