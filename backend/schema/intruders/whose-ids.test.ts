import { afterAll, beforeAll, expect, it } from 'vitest'
import type { Caller } from '../../server/database/database.ts'
import { openCopy, type TestDatabase } from '../../server/testing-database.ts'
import { createBadLine } from './bad-line.ts'
import { type Call, callProcedure, type Deed, listDeeds, type SentCall } from './calls.ts'
import { createChance } from './chance.ts'
import { judge } from './judge.ts'
import { type Column, type Offers, readOffers, type Table } from './offers.ts'
import { type Seen, Sights } from './sights.ts'
import { holdOthers, readOthers, type Trace, watchOthers } from './watch.ts'
import { buildWorld, type World } from './world.ts'

/** They may write, since they count how often they are asked, and change nothing that anybody has. */
const READS = `
  find_players get_backend_time get_clan_news get_cross_rating get_cross_rating_overview get_family get_leaderboard
  get_person get_player_summary get_rated_people open_club`

interface Try<Made = Call> {
  call: Made
  caller: Caller
}

const NOTHING_TO_DO = `Nobody in the invented world has anything to do with these, so whether strangers may is still untried.
- Give somebody a reason in world.ts or the files beside it: a row that it changes, in a club or an evening of his.
- values.ts says what its arguments hold: KINDS for ids, SHAPES for JSON, WORDS for words that it knows.
- One that only reads, but counts how often it is asked, belongs to READS in this file. Whatever is there must change nothing`

const HARM = `A stranger has changed what belongs to others, by a call that somebody else may make.
Mostly a procedure or row rule doesn't ask who calls, or whether the ids belong together. Is it honest use? Then judge.ts says so:
OWN_PLACES for rows of his own in others' clubs, SIDE_EFFECTS for columns that change along with them`

/** Most take a few; some need the one tournament and the one person in it. */
const MOST_TRIES = 5000

let database: TestDatabase
let world: World
let offers: Offers
let sights: Sights
let others: Map<string, string>
/** For each deed one by which somebody has changed something. */
const done: Try<SentCall>[] = []
/** What strangers have tried in vain. */
const refused: Try[] = []

beforeAll(async () => {
  database = await openCopy()
  world = await buildWorld(database)
  // Figures that a recount puts right.
  for (const table of ['players', 'club_ratings']) await database.run(`update ${table} set games_played = 99`)
  await watchOthers(
    database,
    world.gang.map(({ claims }) => String(claims.sub)),
  )
  offers = await readOffers(database.run)
  others = await readOthers(database)
  sights = new Sights(database, offers, [world.code])
  await sights.look([...world.rightful, ...world.gang])
})
afterAll(() => database.close())

/** What a call changes; nothing of it stays. */
async function tryCall(call: Call, caller: Caller, { transaction } = database): Promise<Trace[]> {
  let traces: Trace[] = []
  const undone = new Error('undone')
  const trying = transaction(async (run) => {
    await run(`select set_config('watch.step', 'tried', true)`)
    await run(call.sql, call.values)
    await run('set constraints all immediate')
    await run(`select set_config('role', 'none', true)`)
    traces = (await run<Trace>('select * from watch.changes')).rows
    throw undone
  }, caller)
  await trying.catch(() => {})
  return traces
}

/** Whether a call stops at what somebody else is changing. */
async function hasToWait({ call, caller }: Try): Promise<boolean> {
  const undone = new Error('undone')
  const trying = database.transaction(async (run) => {
    await run(`set local lock_timeout = '50ms'`)
    await run(call.sql, call.values)
    throw undone
  }, caller)
  return trying.then(
    () => false,
    ({ code }) => code === '55P03',
  )
}

/** A call by which one of them changes something, put together by chance. */
async function findCall(deed: Deed, callers: Caller[], most: number): Promise<Try<SentCall> | undefined> {
  const chance = createChance(1)
  let views: Seen[][] = []
  for (let tries = 0; tries < most; tries++) {
    if (tries % 50 === 0) views = callers.map((caller) => sights.show(sights.chooseFocus(chance, caller)))
    const at = tries % callers.length
    // Some things are found by looking everywhere.
    const things = (tries % 3 && views[at]) || sights.all()
    const call = deed.make(sights.choose(chance, things, true))
    const caller = callers[at] as Caller
    if ((await tryCall(call, caller)).length) return { call, caller }
  }
  return undefined
}

/** The same call with some of its ids replaced by those of the founder's own things. */
function mixIds(call: Call, own: Map<string, string>): Call[] {
  const text = JSON.stringify(call.values)
  const ids = [...new Set(text.match(/[0-9a-f]{8}(-[0-9a-f]{4}){3}-[0-9a-f]{12}/g) ?? [])].filter((id) =>
    own.has(sights.kindOf(id) ?? ''),
  )
  const subsets = Array.from({ length: 2 ** Math.min(ids.length, 4) }, (_, set) =>
    ids.filter((_, at) => (set >> at) & 1),
  )
  return subsets.map((replaced) => ({
    ...call,
    values: JSON.parse(
      replaced.reduce((values, id) => values.replaceAll(id, own.get(sights.kindOf(id) ?? '') ?? id), text),
    ),
  }))
}

// What fails by chance has been found by chance: a second try would hide it.
const ONCE = { retry: 0 }

it(
  'lets strangers change nothing by any call that somebody else may make, nor by ids that don’t belong together',
  ONCE,
  async () => {
    const [founder] = world.gang as [Caller]
    const own = sights.listOwn(founder)
    const never: string[] = []
    const harm: string[] = []
    const deeds = listDeeds(offers)
    async function tryDeeds() {
      for (let deed = deeds.pop(); deed; deed = deeds.pop()) {
        const { name } = deed.make(sights.choose(createChance(1), sights.all()))
        const isRead = READS.split(/\s+/).includes(name)
        const found = await findCall(deed, world.rightful, isRead ? 20 : MOST_TRIES)
        if (Boolean(found) === isRead) never.push(name)
        if (!found) continue
        done.push(found)
        const { call } = found
        const tries = [
          ...world.gang.map((caller) => ({ caller, call })),
          ...mixIds(call, own).map((mixed) => ({ caller: founder, call: mixed })),
        ]
        for (const { caller, call } of tries) {
          const traces = await tryCall(call, caller)
          if (!traces.length) refused.push({ caller, call })
          for (const fault of judge(traces, others))
            harm.push(`${name} ${JSON.stringify(call.values)}: ${fault}`)
        }
      }
    }
    await Promise.all([tryDeeds(), tryDeeds(), tryDeeds(), tryDeeds()])
    expect(never, NOTHING_TO_DO).toEqual([])
    expect(harm, HARM).toEqual([])
  },
)

/** Anybody may come to a cash table, and hears there why he can't buy. */
const MAY_WAIT = 'buy_poker_chips'

it('locks nothing of others’ before it refuses', ONCE, async () => {
  const chance = createChance(1)
  const procedures = offers.procedures.filter(({ isDeed }) => isDeed)
  // An upsert finds the row before PostgreSQL asks whose it is, and lets it go at once.
  const tries = refused.filter(({ call }) => !call.sql.includes('on conflict'))
  for (let round = 0; round < 12; round++)
    for (const caller of world.gang) {
      const things = sights.show(sights.chooseFocus(chance, caller))
      for (const procedure of procedures)
        tries.push({ caller, call: callProcedure(procedure, sights.choose(chance, things), offers) })
    }
  await database.run('select app.settle_people()')

  const waited: typeof tries = []
  await database.transaction(async (run) => {
    await holdOthers(run)
    const left = tries.values()
    const tryRest = async () => {
      for (const one of left) if (await hasToWait(one)) waited.push(one)
    }
    await Promise.all([tryRest(), tryRest(), tryRest(), tryRest()])
    // They may also have met each other.
    for (const one of waited.splice(0)) if (await hasToWait(one)) waited.push(one)
  })
  const inTheWay = new Set([MAY_WAIT])
  for (const { call, caller } of waited)
    if (!inTheWay.has(call.name) && !(await tryCall(call, caller)).length) inTheWay.add(call.name)
  expect([...inTheWay]).toEqual([MAY_WAIT])
})

/** Like a row that others have, with the founder's own ids in it, but for one column. */
function likeOthers(table: Table, { row }: Seen, own: Map<string, string>, foreign?: Column): Call {
  const columns = table.columns.filter(
    ({ isInserted, name }) => isInserted && name !== 'id' && (row[name] != null || name === foreign?.name),
  )
  const names = columns.map(({ name }) => name)
  return {
    name: table.name,
    sql: `insert into public.${table.name} (${names}) values (${names.map((_, at) => `$${at + 1}`)})`,
    values: columns.map(({ name, kind, type }) => {
      if (name === foreign?.name) return kind === 'players' ? world.person : (row[name] ?? findForeign(kind))
      return kind ? own.get(kind) : type === 'jsonb' ? JSON.stringify(row[name]) : row[name]
    }),
  }
}

const findForeign = (kind: string | null) =>
  kind === 'players' ? world.person : [...others].find(([, place]) => place === kind)?.[0]

/**
 * Whoever has an account can be asked or entered by any club: that opens nothing of his, and he leaves when he likes. And
 * everybody may come to a club himself.
 */
const MAY_NAME = [
  'clan_invitations.player_id',
  'clan_members.clan_id',
  'clan_members.player_id',
  'club_staff.player_id',
  'tournament_queue.tournament_id',
  'tournament_registrations.player_id',
]

it('lets nobody name what is others’ in a row of his own, but for people who can leave', ONCE, async () => {
  const [founder] = world.gang as [Caller]
  const own = sights.listOwn(founder)
  const accepted: string[] = []
  for (const table of offers.tables)
    for (const column of table.columns) {
      if (!column.kind || column.name === 'id') continue
      const calls: Call[] = []
      const rows = sights.all().filter(({ place }) => place === table.name)
      if (column.isInserted)
        calls.push(
          ...rows
            .filter(({ row }) => others.has(String(row.id)))
            .map((seen) => likeOthers(table, seen, own, column)),
        )
      if (column.isUpdated)
        calls.push(
          ...rows
            .filter(({ row }) => !others.has(String(row.id)))
            .map(({ row }) => ({
              name: table.name,
              sql: `update public.${table.name} set ${column.name} = $1 where id = $2`,
              values: [findForeign(column.kind), row.id],
            })),
        )
      for (const call of calls)
        if ((await tryCall(call, founder)).length) {
          accepted.push(`${table.name}.${column.name}`)
          break
        }
    }
  expect(accepted).toEqual(MAY_NAME)
})

/** Of all that is done there its transaction is noted. */
const NOTE_ALL = `do $$ begin execute format('alter database %I set "watch.step" to tried', current_database()); end $$`

it('does once what is sent several times, as its answer was lost', ONCE, async () => {
  const faults: string[] = []
  const chance = createChance(1)
  const left = done.values()
  async function tryRest() {
    let copy: TestDatabase | undefined
    let send: ReturnType<typeof createBadLine> | undefined
    for (const { call, caller } of left) {
      // What was done before may have left nothing to do.
      if (!copy || !send || !(await tryCall(call, caller, copy)).length) {
        await copy?.close()
        copy = await database.copy()
        await copy.script(NOTE_ALL)
        send = createBadLine(copy)
      }
      faults.push(...(await send(call, caller, chance)))
    }
    await copy?.close()
  }
  await Promise.all([tryRest(), tryRest(), tryRest(), tryRest()])
  expect(faults).toEqual([])
})
