import { setTimeout } from 'node:timers/promises'
import { pathToFileURL } from 'node:url'
import { groupBy } from '../../../src/core/group-by.ts'
import type { Caller } from '../../server/database/database.ts'
import { openCopy, type TestDatabase } from '../../server/testing-database.ts'
import { type Call, listDeeds, newId, type Thing } from './calls.ts'
import { type Chance, createChance } from './chance.ts'
import { buildCity } from './city.ts'
import { judge } from './judge.ts'
import { readOffers } from './offers.ts'
import { Sights } from './sights.ts'
import { findBrokenSums } from './sums.ts'
import { readOthers, takeTraces, watchOthers } from './watch.ts'

interface Step extends Call {
  number: number
  who: number
}

export interface Findings {
  steps: number
  /** How often each call has had which outcome. */
  outcomes: Map<string, Map<string, number>>
  found: string[]
}

const MOST_FOUND = 20
const READS = /^(get_|find_|open_club|an evening)/
const SUBJECTS = [
  'tournaments',
  'tournaments',
  'clans',
  'players',
  'online_poker_tournaments',
  'poker_tables',
  null,
]

/**
 * A gang calls everything that is offered to accounts, several of them at once, and in any order, while the head of another club
 * plays his evenings. Afterwards others have what they had, and the sums hold.
 */
export async function callAtRandom(
  database: TestDatabase,
  { seed, isOver, together = 4 }: { seed: number; isOver: (steps: number) => boolean; together?: number },
): Promise<Findings> {
  const { gang, director, code } = await buildCity(database)
  await watchOthers(
    database,
    gang.map(({ claims }) => String(claims.sub)),
  )
  const clubs = new Set<string>()
  const offers = await readOffers(database.run)
  const deeds = listDeeds(offers)
  const fruitful = new Set<(typeof deeds)[number]>()
  const sights = new Sights(database, offers, [code, newId(), newId()])
  const done: Step[] = []
  const outcomes: Findings['outcomes'] = new Map()
  const found: string[] = []
  const kinds = new Set<string>()
  let steps = 0
  const isEnough = () => isOver(steps) || found.length >= MOST_FOUND

  /** Does it as the caller, and answers whether anything came of it. */
  async function send(caller: Caller, call: Call, step: string) {
    const isCount = /tournament_registrations|change_entries/.test(call.name + call.values)
    const outcome = await database
      .transaction(async (run) => {
        await run(`select set_config('watch.step', $1, true), set_config('watch.is_count', $2, true)`, [
          step,
          String(isCount),
        ])
        const { affected, rows } = await run<{ answer?: { success?: boolean } }>(call.sql, call.values)
        return affected && rows[0]?.answer?.success !== false ? 'done' : 'nothing'
      }, caller)
      .catch((error: { code?: string; message: string }) => String(error.code))
    const counts = outcomes.get(call.name) ?? new Map<string, number>()
    const word = step === 'honest' ? 'honest' : outcome
    outcomes.set(call.name, counts.set(word, (counts.get(word) ?? 0) + 1))
    return outcome === 'done'
  }

  /** So that something goes on in each club. */
  function playEvening(chance: Chance, people: string[]): Call {
    const entered = [...people.map((player_id) => ({ player_id })), { name: 'Иван' }, { name: 'Пётр' }]
    return {
      name: 'an evening',
      sql: `with made as (
          select save_tournament(jsonb_build_object('clan_id', club, 'name', 'Вечер', 'start_time', now(), 'status', 'registration',
            'is_published', true, 'tournament_format', 'knockout', 'knockout_bounty', 10, 'reentry_chips', 7000,
            'reentry_end_level', 5, 'max_players', $1::integer), $2::jsonb) as id
          from (select coalesce((select club from app.my_staff_clubs() as club order by random() limit 1),
            create_club('Клуб ' || gen_random_uuid())) as club) as own)
        select register_players(id, $3::jsonb), start_tournament(id) from made`,
      values: [
        chance.of([7, 20]),
        JSON.stringify([{ level: 1, big_blind: 200, duration: 600 }]),
        JSON.stringify(entered.map((one) => ({ ...one, is_playing: chance.is(80) }))),
      ],
    }
  }

  /** A few of all deeds, in any order, about the same things: so what one of them leaves meets the others. */
  async function playScene(chance: Chance) {
    const isHonest = chance.is(15)
    const who = isHonest ? 3 : (chance.of([0, 0, 0, 1, 1, 2]) ?? 0)
    const caller = isHonest ? director : (gang[who] as Caller)
    const scene = sights.chooseScene(chance, caller, isHonest)
    const subject = chance.of(SUBJECTS)
    const fitting = (chance.is(80) && fruitful.size ? [...fruitful] : deeds).filter(
      ({ kinds }) => !subject || kinds.includes(subject),
    )
    const chosen = Array.from({ length: 8 }, () => chance.of(fitting))
    let latest: Thing = {}
    for (let left = 40; left > 0 && !isEnough(); left--) {
      const deed = chance.of(chosen)
      const material = sights.choose(chance, scene, isHonest, latest)
      const call =
        left === 40
          ? playEvening(
              chance,
              [0, 1, 2, 3].map(() => material.id('players')),
            )
          : deed?.make(material)
      // Whom the director makes one of his staff may do as he likes, and where a club has ended nothing can be tried any more.
      if (
        !call ||
        (isHonest && /club_staff|invit|clans/.test(call.name)) ||
        (/clans$/.test(call.name) && chance.is(95))
      )
        continue
      const number = ++steps
      if (!(await send(caller, call, isHonest ? 'honest' : String(number)))) continue
      latest = material.used
      if (deed && left < 40) fruitful.add(deed)
      done.push({ ...call, number, who })
    }
  }

  /** The call, and what was done before it to the things that it names. */
  function trace(step: string) {
    const at = done.findIndex(({ number }) => String(number) === step)
    const ids = (call: Step | undefined) => JSON.stringify(call?.values ?? []).match(/[0-9a-f-]{36}/g) ?? []
    const named = ids(done[at]).filter((id) => !clubs.has(id) && !id.startsWith('0000'))
    return done
      .slice(0, at + 1)
      .filter(
        (call, index) =>
          index === at || (!READS.test(call.name) && ids(call).some((id) => named.includes(id))),
      )
      .slice(-5)
      .map(({ number, who, name, values }) =>
        `    #${number} by ${who}: ${name} ${JSON.stringify(values)}`.slice(0, 400),
      )
      .join('\n')
  }

  /** Of faults of one kind the first tells enough. */
  function report(reasons: string[], step: string) {
    const call = done.find(({ number }) => String(number) === step)?.name ?? step
    const kind = `${call} ${reasons[0]?.split(' ', 2).join(' ')}`
    if (kinds.has(kind)) return
    kinds.add(kind)
    found.push([...reasons.slice(0, 4), trace(step)].join('\n'))
  }

  async function check() {
    const others = await readOthers(database)
    for (const { id } of (await database.run<{ id: string }>('select id from clans')).rows) clubs.add(id)
    for (const [step, traces] of groupBy(await takeTraces(database), ({ step }) => step)) {
      const reasons = judge(traces, others).map((one) => one.slice(0, 300))
      if (reasons.length) report(reasons, step)
    }
  }

  /** Days pass, the scheduler does its part, and everybody looks around. */
  async function tend() {
    await database.run(
      'delete from app.quotas where ctid = any (array(select ctid from app.quotas for update skip locked))',
    )
    for (const task of ['tend_queues', 'add_up_clubs', 'keep_clocks', 'forget_old'])
      await database
        .run(`select set_config('watch.step', 'scheduler', true), ${task}()`)
        .catch((error: Error) => found.push(`${task}: ${error.message}`))
    await sights.look([...gang, director])
    await check()
  }

  const keepPlaying = async (chance: Chance) => {
    while (!isEnough()) await playScene(chance)
  }
  const keepTending = async () => {
    while (!isEnough()) {
      await tend()
      await setTimeout(1500)
    }
  }
  await tend()
  const players = Array.from({ length: together }, (_, at) => keepPlaying(createChance(seed * 100 + at)))
  await Promise.all([...players, keepTending()])
  await check()
  found.push(...(await findBrokenSums(database)))
  return { steps, outcomes, found }
}

if (process.argv[1] && import.meta.url === pathToFileURL(process.argv[1]).href) {
  const { setup } = await import('../../server/testing-setup.ts')
  const stop = await setup()
  const [minutes = '10', seed = String(Date.now() % 100_000)] = process.argv.slice(2)
  console.log(`Seed ${seed}, ${minutes} minutes`)
  const database = await openCopy()
  const end = Date.now() + Number(minutes) * 60_000
  const { steps, outcomes, found } = await callAtRandom(database, {
    seed: Number(seed),
    isOver: () => Date.now() > end,
  })
  console.log(`${steps} calls`)
  if (process.argv.includes('--outcomes'))
    for (const [name, codes] of [...outcomes].sort())
      console.log(name.padEnd(45), [...codes].map(([code, count]) => `${code}: ${count}`).join('  '))
  for (const one of found) console.log(`\n${one}`)
  await database.close()
  await stop()
  process.exit(found.length ? 1 : 0)
}
