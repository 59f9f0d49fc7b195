/*
 * Gathers what a screen needs to run one tournament with test players: live queries for the
 * tournament, its entries, tables and test players, and the steps from creating them to removing
 * them. The steps change data through backend functions inside work and write their course to the
 * log. connect hands the seated bots to the runtime, which plays on its own from there. When the
 * tournament's status says that it is over, an effect switches the bots off.
 */
import { useEffect, useState } from 'react'
import { backendClient } from '@/core/backend/backend-client.ts'
import { useLiveQuery } from '@/core/reading/use-live-query.ts'
import { Refused, unwrap } from '@/core/writing/write.ts'
import { confirm } from '@/ui/dialogs/confirm.tsx'
import { counted, PLAYERS } from '@/ui/text/format.ts'
import { generateUniqueNicknames } from '../../bots/nicknames.ts'
import { useOnlineEntries, useOnlineTournament } from '../../tournaments/queries.ts'
import { useTables } from '../queries.ts'
import { askToStart } from '../tournaments/ask-to-start.ts'
import { type Bots, useBotWork, useToldFailure } from './use-bots.ts'

/** How many test players there are, and how many of them have entered. */
async function countTestPlayers(tournamentId: string) {
  // With head the backend sends just the counts and no rows.
  const count = { count: 'exact', head: true } as const
  // Neither count needs the other, so both are asked at once. The inner join makes the condition
  // on the player drop whole entries; without it, entries of real people would be counted too.
  const [all, entered] = await Promise.all([
    backendClient.from('players').select('id', count).eq('bot_kind', 'online'),
    backendClient
      .from('online_poker_tournament_participants')
      .select('id, player:players!player_id!inner(id)', count)
      .eq('tournament_id', tournamentId)
      .neq('status', 'cancelled')
      .eq('player.bot_kind', 'online'),
  ])
  // These answers don't pass through unwrap, so their errors must be thrown here to reach the
  // query.
  if (all.error || entered.error) throw all.error ?? entered.error
  return { found: all.count ?? 0, registered: entered.count ?? 0 }
}

/** One tournament with its test players: all that is read, and all that can be done. */
export function useTestMode(tournamentId: string, { log, runtime, view }: Bots) {
  const [isLive, setIsLive] = useState(true)
  const tournament = useOnlineTournament(tournamentId, isLive)
  const entries = useOnlineEntries(tournamentId, isLive)
  const allTables = useTables(isLive)
  const testPlayers = useLiveQuery({
    queryKey: ['test players', tournamentId],
    queryFn: () => countTestPlayers(tournamentId),
    follows: isLive ? `online:${tournamentId}:entries` : [],
  })
  // Asks for nothing but data, so it takes both the hook's result and that of a refetch.
  const ownTables = ({ data }: Pick<typeof allTables, 'data'>) =>
    data?.filter((table) => table.tournament_id === tournamentId)
  const tables = ownTables(allTables)
  // Both are 0 until the first count is in.
  const { found = 0, registered = 0 } = testPlayers.data ?? {}
  const { addBotLogEntry: tell } = log
  const [work, isBusy] = useBotWork(log, [
    ['online tournament', tournamentId],
    ['test players', tournamentId],
    ['poker tables'],
  ])

  useToldFailure(log, 'Ошибка загрузки турнира', tournament.error)
  useToldFailure(log, 'Ошибка загрузки участников', entries.error)
  useToldFailure(log, 'Ошибка загрузки тестовых игроков', testPlayers.error)
  // Made into one string on purpose for the effect below: strings compare by value, so a new read
  // with the same numbers writes no second line.
  const counts = testPlayers.data && `Тестовых игроков: ${found}, зарег: ${registered}`
  useEffect(() => {
    if (counts) tell('info', counts)
  }, [counts, tell])

  const isOver = ['completed', 'finished', 'cancelled'].includes(tournament.data?.status ?? '')
  // Needs active bots as well, so opening a finished tournament logs nothing. Switching the bots
  // off makes it false again, and as the effect runs on changes, the end is told once.
  const isEnding = isOver && view.isActive
  useEffect(() => {
    if (!isEnding) return
    tell('success', '🏆 ТУРНИР ЗАВЕРШЁН!')
    runtime.disconnectAllBots()
  }, [isEnding, tell, runtime])

  return {
    isLive,
    setIsLive,
    tournament,
    entries,
    tables,
    found,
    registered,
    isOver,
    isBusy,
    reload: () => work('Ошибка загрузки', async () => undefined),

    create: (wanted: number) =>
      work('Ошибка создания тестовых игроков', async () => {
        tell('action', `Создание ${wanted} тестовых игроков...`)
        const names = generateUniqueNicknames(wanted)
        const made = await unwrap(
          backendClient.rpc('create_poker_bots', { p_kind: 'online', p_names: names }),
        )
        const done = `Создано ${counted(made, PLAYERS)}`
        tell('success', done)
        return done
      }),

    register: () =>
      work('Ошибка регистрации участников', async () => {
        // Those not yet entered: with 20 found and 12 registered it is 8.
        const waiting = found - registered
        tell('action', `Регистрация ${waiting} игроков...`)
        const answer = await unwrap(
          backendClient.rpc('register_test_players', { p_tournament_id: tournamentId }),
        )
        // Three outcomes follow: an error or no entry at all is refused, fewer than were waiting
        // gives a warning, and otherwise all are in.
        if (answer.error) throw new Refused(`Ошибка регистрации: ${answer.error}`)
        const entered = answer.registered ?? 0
        if (!entered) throw new Refused('Свободных мест нет')
        if (entered < waiting) tell('warning', `Мест хватило для ${entered} из ${waiting} тестовых игроков`)
        else {
          // entries is still the list from before this registration, so the new ones are added: 12
          // and 8 make 20.
          const all = (entries.data?.length ?? 0) + entered
          tell('success', `Все игроки зарегистрированы (всего участников: ${all})`)
        }
        return `Зарегистрировано: ${entered}`
      }),

    async start() {
      // The defaults stand in while the tournament isn't loaded yet.
      const { name = '', scheduled_start_at: planned = null } = tournament.data ?? {}
      // The question is asked outside work, so a no ends here with no log line and no failure.
      if (!(await askToStart(name, planned, entries.data?.length ?? 0))) return
      await work('Ошибка запуска', async () => {
        tell('action', '🚀 ЗАПУСК ТУРНИРА...')
        const answer = await unwrap(
          backendClient.rpc('start_online_tournament_with_seating', { p_tournament_id: tournamentId }),
        )
        // The call may succeed and still report that the start was refused.
        if (!answer.success) throw new Refused(answer.error ?? undefined)
        tell('success', `✅ Турнир запущен! Столов: ${answer.tables_created}`, answer)
        return `Запущен! Столов: ${answer.tables_created}`
      })
    },

    async connect() {
      tell('action', '🤖 Подключение ботов к покерному движку...')
      // Just after the start they aren't all on the screen yet.
      const seats = (ownTables(await allTables.refetch()) ?? []).flatMap((table) =>
        table.seats
          .filter(({ player }) => player.bot_kind)
          .map(({ player_id, player, seat_number }) => ({
            playerId: player_id,
            playerName: player.name,
            tableId: table.id,
            seatNumber: seat_number,
            players: table.seats.length,
          })),
      )
      if (seats.length) tell('info', `Подключение ${seats.length} ботов...`)
      else tell('warning', 'Нет активных игроков для подключения')
      // Not awaited: the bots connect one by one, and the view shows how far they are.
      runtime.connectBots(seats)
    },

    eliminate: (playerId: string, name: string) =>
      work('Ошибка выбывания', async () => {
        tell('action', `Выбывание ${name}...`)
        const answer = await unwrap(
          backendClient.rpc('eliminate_online_tournament_player', {
            p_tournament_id: tournamentId,
            p_player_id: playerId,
          }),
        )
        // The player is still in a hand, so his bot stays connected to finish it. The runtime
        // closes its line when the table reports him eliminated.
        if (answer.is_waiting) {
          tell('info', `${name} выбудет после раздачи`)
          return `${name}: выбудет после раздачи`
        }
        tell('success', `${name} выбыл на ${answer.finish_position} месте`, answer)
        runtime.disconnectBot(playerId)
        return undefined
      }),

    async removeAll() {
      const isSure = await confirm({
        title: 'Удалить тестовых игроков?',
        text: `${counted(found, PLAYERS)}. Турниры, в которых играют только они, на этом закончатся.`,
        action: 'Удалить',
        danger: true,
      })
      if (!isSure) return
      // Comes before the deletion, so that no bot keeps playing for a player who is gone.
      runtime.disconnectAllBots()
      await work('Ошибка очистки', async () => {
        const gone = await unwrap(backendClient.rpc('delete_poker_bots', { p_kind: 'online' }))
        // Fewer deleted than found means that some are still playing: 15 gone of 20 leaves 5.
        // found is the count from when the screen was last drawn before the click.
        if (gone < found) {
          tell('warning', `Удалено: ${gone}. Остальные ещё играют: ${found - gone}`)
          return `Удалено: ${gone}`
        }
        tell('success', 'Все тестовые игроки удалены')
        return 'Все тестовые игроки удалены'
      })
    },
  }
}

export type TestMode = ReturnType<typeof useTestMode>
