import { generateUniqueNicknames } from '../../src/poker/bots/nicknames.ts'
import { PRACTICE_PLAYER, PRACTICE_TABLE } from '../../src/poker/protocol.ts'
import { enterHousePlayer } from './house.ts'
import { createMemoryRecords } from './memory-records.ts'
import type { Person, SeatRecord, TableRecord } from './records.ts'
import { type Client, isOvertaken } from './table/floor.ts'
import type { Means } from './table/means.ts'
import { createTable, type Table } from './table/table.ts'

const MOST_TABLES = 200
/** Whoever reloads the page or has lost his connection finds the table as it was. */
const KEPT_MS = 60_000
const CHIPS = 10_000
const COMPANY = 5
const PICTURES = 24

const SETTINGS = {
  id: PRACTICE_TABLE,
  name: 'Тренировочный стол',
  table_type: 'cash',
  status: 'playing',
  small_blind: 50,
  big_blind: 100,
  ante: 0,
  max_players: COMPANY + 1,
  action_time_seconds: 30,
  time_bank_seconds: 30,
  auto_start_delay_seconds: 3,
  rake_percent: 0,
  chat_enabled: true,
  current_hand_id: null,
  last: null,
  tournament: null,
}

export const practiceVisitor: Person = {
  playerId: PRACTICE_PLAYER,
  name: 'Вы',
  avatarUrl: null,
  isBot: false,
}

interface Game {
  /** Where its visitor comes from. */
  line: string
  table: Table
  /** Its visitor's newest connection; none while he is gone and may come back. */
  client: Client | null
  hasLeft: boolean
}

export type Practice = ReturnType<typeof createPractice>

/** Tables at which strangers try the game, each with bots of his own. Nothing of it is kept. */
export function createPractice(means: Pick<Means, 'clock' | 'draw'>) {
  const games = new Set<Game>()

  function open(line: string): Game {
    const firstPicture = means.draw(PICTURES)
    const seats = generateUniqueNicknames(COMPANY).map((name, index): SeatRecord => {
      const avatarUrl = `/assets/poker-avatar-${1 + ((firstPicture + 5 * index) % PICTURES)}.png`
      const person = { playerId: `${PRACTICE_TABLE}-${index}`, name, avatarUrl, isBot: true }
      return { ...person, seat: index + 1, stack: CHIPS, isOut: false, notes: {} }
    })
    const records = createMemoryRecords({ ...SETTINGS, seats } as unknown as TableRecord, {
      chips: CHIPS,
      personOf: () => practiceVisitor,
    })
    const table = createTable(records.table, { ...means, records })
    for (const { playerId } of seats) enterHousePlayer(table, { playerId }, means)
    let stopWaiting = () => {}
    const game: Game = {
      line,
      client: null,
      hasLeft: false,
      table: {
        ...table,
        enter(client) {
          stopWaiting()
          if (!game.client || !isOvertaken(client, game.client)) game.client = client
          table.enter(client)
          if (!records.table.seats.some(({ playerId }) => playerId === PRACTICE_PLAYER))
            table.hear(client, { type: 'join_table', seatNumber: 0 })
        },
        hear(client, message) {
          game.hasLeft ||= message.type === 'leave_table'
          table.hear(client, message)
        },
        leave(client) {
          table.leave(client)
          // On a bad line he has come back before the old connection breaks.
          if (client !== game.client) return
          game.client = null
          stopWaiting = means.clock.after(KEPT_MS, () => games.delete(game))
        },
      },
    }
    games.add(game)
    return game
  }

  return {
    /** The table of this window, or one for a visitor more; null where strangers have enough of them. */
    find(line: string, window: string): Table | null {
      const own = [...games].filter((game) => game.line === line)
      const known = own.find(({ client }) => window && client?.window === window)
      const left = known ?? own.find(({ client, hasLeft }) => !client && !hasLeft)
      if (left) return left.table
      // All who play in one hall come over one line: it may have as many as are left for others.
      return own.length < MOST_TABLES - games.size ? open(line).table : null
    },
  }
}
