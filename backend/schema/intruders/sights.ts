import type { Caller } from '../../server/database/database.ts'
import type { TestDatabase } from '../../server/testing-database.ts'
import type { Chance } from './chance.ts'
import type { Offers } from './offers.ts'
import { type Material, newId, type Row, type Thing } from './values.ts'
import { FORMER_ADDRESS } from './world.ts'

const WORDS = [
  'Полночь',
  'Рассвет',
  'Анна',
  'Борис',
  'Вера',
  'Глеб',
  'Новый игрок',
  '',
  ' ',
  'home',
  'title',
  'polnoch',
  '+79160000000',
  '+79160000001',
  'anna@mail.ru',
  'player@test.local',
  'other@mail.ru',
  '@anna',
  '123456',
  FORMER_ADDRESS,
]

/** Whoever proves one of these may be whom others have noted with it. */
const OWN_ADDRESSES = ['player@test.local']

export interface Seen {
  place: string
  row: Row
  ids: Thing
}

export interface Focus {
  caller: Caller
  /** Only what is the caller's own. */
  isHonest: boolean
  roots: string[]
  hasAll: boolean
}

/** Everything that some callers have seen, also what is gone by now. */
export class Sights {
  private readonly seen = new Map<string, Seen>()
  private everything: Seen[] | undefined
  /** For each caller what he is and runs, as it stands now. */
  private readonly own = new Map<Caller, Seen[]>()

  constructor(
    private readonly database: TestDatabase,
    private readonly offers: Offers,
    /** Keys under which changes are sent, and codes. */
    private readonly keys: string[],
  ) {}

  async look(callers: Caller[]) {
    for (const caller of callers) this.own.set(caller, await this.lookAs(caller))
    this.everything = undefined
  }

  private lookAs(caller: Caller): Promise<Seen[]> {
    return this.database.transaction(async (run) => {
      // What is found can be found again.
      await run('select setseed(0)')
      const { rows: roots } = await run<{ id: string }>(
        `select auth.uid() as id union select app.my_players() union select app.my_staff_clubs()
         union select id from tournaments where clan_id in (select app.my_staff_clubs())`,
      )
      const mine = new Set(roots.map(({ id }) => id))
      const own: Seen[] = []
      for (const { name, columns } of this.offers.tables) {
        const read = columns.filter(({ isRead }) => isRead)
        if (!read.some((column) => column.name === 'id')) continue
        const { rows } = await run<Row>(
          `select ${read.map((column) => column.name)} from public.${name} order by random() limit 300`,
        )
        for (const row of rows) {
          const ids = read.flatMap(({ name, kind }) => (row[name] && kind ? [[kind, String(row[name])]] : []))
          const seen: Seen = { place: name, row, ids: Object.fromEntries(ids.reverse()) }
          this.seen.set(`${name} ${row.id}`, seen)
          const { clans, tournaments, players, accounts } = seen.ids
          if (mine.has(clans ?? tournaments ?? players ?? accounts ?? '')) own.push(seen)
        }
      }
      return own
    }, caller)
  }

  /** What some calls in a row are about: a tournament or a club that the caller runs, now and then another one, or anything. */
  chooseFocus(chance: Chance, caller: Caller, isHonest = false): Focus {
    const own = this.own.get(caller) ?? []
    const chooseRoot = (things: Seen[]) => {
      const ids = chance.of(things)?.ids
      return ids?.tournaments ?? ids?.clans ?? ids?.online_poker_tournaments ?? ''
    }
    return {
      caller,
      isHonest,
      roots: [chooseRoot(own), ...(chance.is(50) && !isHonest ? [chooseRoot(this.all())] : [])],
      hasAll: chance.is(20),
    }
  }

  /** All that belongs to it by now, or did. */
  show({ caller, isHonest, roots, hasAll }: Focus): Seen[] {
    const own = this.own.get(caller) ?? []
    const all = isHonest ? own : this.all()
    const around = (things: Seen[], root = '') =>
      things.filter(({ ids }) => Object.values(ids).includes(root))
    // Much can only be done for oneself, or with what one runs.
    const self = own.filter(({ ids }) => ids.players && ids.accounts)
    const most = [...around(own, roots[0]), ...self]
    return [...most, ...most, ...most, ...most, ...around(all, roots[1]), ...(hasAll ? all : [])]
  }

  /** The table in which an id names a row. */
  kindOf(id: string): string | undefined {
    for (const { ids } of this.seen.values())
      for (const [kind, value] of Object.entries(ids)) if (value === id) return kind
    return undefined
  }

  /** For each kind one id that is the caller's own; as far as possible they belong together. */
  listOwn(caller: Caller): Map<string, string> {
    const own = this.own.get(caller) ?? []
    const self = own.find(({ place, ids }) => place === 'players' && ids.accounts)?.ids
    const entry = own.find(
      ({ place, ids }) => place === 'tournament_registrations' && ids.players === self?.players,
    )?.ids
    const near = own.filter(({ ids }) => ids.tournaments === entry?.tournaments)
    const ids = new Map<string, string>()
    for (const thing of [self, entry, ...near.map(({ ids }) => ids), ...own.map(({ ids }) => ids)])
      for (const [kind, id] of Object.entries(thing ?? {})) if (!ids.has(kind)) ids.set(kind, id)
    return ids
  }

  all(): Seen[] {
    this.everything ??= [...this.seen.values()]
    return this.everything
  }

  /** Ids that mostly belong together; `before` are those that the last call was about. */
  choose(chance: Chance, things: Seen[], isHonest = false, before: Thing = {}): Material & { used: Thing } {
    const held: Seen[] = []
    const used: Thing = {}
    const choose = (kind: string) => {
      if (kind === 'keys') return (chance.is(50) && chance.of(this.keys)) || newId()
      if (before[kind] && chance.is(50)) return before[kind]
      const again = chance.is(75) && chance.of(held.filter(({ ids }) => ids[kind]))
      const thing = again || chance.of(things.filter(({ ids }) => ids[kind]))
      if (!thing || chance.is(2)) return newId()
      held.push(thing)
      return thing.ids[kind] ?? newId()
    }
    return {
      chance,
      used,
      words: isHonest ? WORDS.filter((word) => !OWN_ADDRESSES.includes(word)) : WORDS,
      row: (table) => chance.of(things.filter(({ place }) => place === table))?.row,
      id: (kind) => {
        const id = choose(kind)
        used[kind] = id
        return id
      },
    }
  }
}
