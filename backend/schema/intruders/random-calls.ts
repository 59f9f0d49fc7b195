import { setTimeout } from 'node:timers/promises'
import { pathToFileURL } from 'node:url'
import { groupBy } from '../../../src/core/group-by.ts'
import { type RatedTournament, rateTournament } from '../../../src/tournament/results/points.ts'
import type { Caller } from '../../server/database/database.ts'
import { openCopy, type TestDatabase } from '../../server/testing-database.ts'
import { type Call, type Deed, listDeeds } from './calls.ts'
import { type Chance, createChance } from './chance.ts'
import { Findings } from './findings.ts'
import { judge } from './judge.ts'
import { readOffers } from './offers.ts'
import { type Focus, Sights } from './sights.ts'
import { findBrokenSums } from './sums.ts'
import { newId, type Thing } from './values.ts'
import { readOthers, takeTraces, watchOthers } from './watch.ts'
import { buildWorld, type World } from './world.ts'

/** So many calls are about the same things, and long enough for what is done, undone and done again. */
const CALLS_IN_A_ROW = 150
/** What has ended leaves nothing to try. */
const ENDS = /^(delete (clans|tournaments)|delete_tournament_safe|archive_tournament|complete_tournament)$/
/** What some calls in a row have in common, by the kind of their ids. */
const SUBJECTS = [
  'tournaments',
  'tournaments',
  'clans',
  'players',
  'online_poker_tournaments',
  'poker_tables',
  null,
]
const TASKS = ['tend_queues', 'add_up_clubs', 'keep_clocks', 'forget_evenings', 'forget_old']

/**
 * A gang calls everything that is offered to accounts, several of them at once and in any order, while the head of another club
 * plays his evenings.
 */
class Game {
  readonly findings = new Findings()
  steps = 0
  /** How often each has been tried without anything coming of it. Much is for others alone. */
  private readonly vain = new Map<Deed, number>()

  private constructor(
    private readonly database: TestDatabase,
    private readonly world: World,
    private readonly sights: Sights,
    private readonly deeds: Deed[],
    private readonly isOver: (steps: number) => boolean,
  ) {}

  static async begin(database: TestDatabase, isOver: (steps: number) => boolean) {
    const world = await buildWorld(database)
    const gang = world.gang.map(({ claims }) => String(claims.sub))
    await watchOthers(database, gang)
    const offers = await readOffers(database.run)
    const sights = new Sights(database, offers, [world.code, newId(), newId()])
    const game = new Game(database, world, sights, listDeeds(offers), isOver)
    await game.tend()
    return game
  }

  isEnough = () => this.isOver(this.steps) || this.findings.areMany()

  /** Days pass, the scheduler does its part, and everybody looks around. */
  async tend() {
    const { run } = this.database
    await run('delete from app.quotas where key in (select key from app.quotas for update skip locked)')
    for (const task of TASKS)
      await run(`select set_config('watch.step', 'scheduler', true), ${task}()`).catch((error: Error) =>
        this.findings.report([`${task}: ${error.message}`], task),
      )
    await this.sights.look([...this.world.gang, this.world.director])
    await this.check()
  }

  async check() {
    const others = await readOthers(this.database)
    for (const [step, traces] of groupBy(await takeTraces(this.database), ({ step }) => step))
      this.findings.report(judge(traces, others), step)
  }

  /** Does it as the caller, and answers whether anything came of it. */
  private async send(caller: Caller, call: Call, step: string): Promise<boolean> {
    const isCount = /tournament_registrations|change_entries|prepare_end/.test(call.name + call.values)
    const sent = this.database.transaction(async (run) => {
      const settings = `select set_config('watch.step', $1, true), set_config('watch.is_count', $2, true)`
      await run(settings, [step, String(isCount)])
      const { affected, rows } = await run<{ answer?: { success?: boolean } }>(call.sql, call.values)
      return affected && rows[0]?.answer?.success !== false ? 'done' : 'nothing'
    }, caller)
    const outcome = await sent.catch((error: { code: string }) => error.code)
    this.findings.count(call, step === 'honest' ? 'honest' : outcome)
    return outcome === 'done'
  }

  /** Some of all calls, in any order, about the same things: so what one of them leaves meets the others. */
  async playAround(chance: Chance) {
    const isHonest = chance.is(15)
    const who = chance.of([0, 0, 0, 0, 0, 1, 1, 1, 1, 2]) ?? 0
    const caller = isHonest ? this.world.director : (this.world.gang[who] as Caller)
    const focus = this.sights.chooseFocus(chance, caller, isHonest)
    const deeds = this.chooseDeeds(chance)
    let things = this.sights.show(focus)
    let latest: Thing = {}
    for (let at = 0; at < CALLS_IN_A_ROW && !this.isEnough(); at++) {
      if (at % 30 === 29) {
        await this.sights.look([caller])
        things = this.sights.show(focus)
      }
      const material = this.sights.choose(chance, things, isHonest, latest)
      const deed = chance.of(deeds)
      const call = await (at === 0 && chance.is(50)
        ? playEvening(
            chance,
            [1, 2, 3, 4].map(() => material.id('players')),
          )
        : chance.is(1)
          ? this.countResults(caller, material.id('tournaments'))
          : deed?.make(material))
      if (!call || !isTried(call, focus, chance)) continue
      const number = ++this.steps
      const isDone = await this.send(call.caller ?? caller, call, isHonest ? 'honest' : String(number))
      if (deed) this.vain.set(deed, isDone ? Number.NEGATIVE_INFINITY : (this.vain.get(deed) ?? 0) + 1)
      if (!isDone) continue
      latest = material.used
      this.findings.note(call, number, isHonest ? 3 : who)
    }
  }

  private chooseDeeds(chance: Chance): (Deed | undefined)[] {
    const subject = chance.of(SUBJECTS)
    const fitting = this.deeds.filter(
      (deed) =>
        (!subject || deed.kinds.includes(subject)) && (chance.is(5) || (this.vain.get(deed) ?? 0) < 50),
    )
    return Array.from({ length: 20 }, () => chance.of(fitting))
  }

  /** As the function does it that counts results for whoever runs the tournament. */
  private async countResults(caller: Caller, tournament: string): Promise<Call | undefined> {
    const read = 'select id, rated_version, rated from read_rated_tournaments(array[$1::uuid])'
    const { rows } = await this.database
      .transaction((run) => run<{ rated: RatedTournament }>(read, [tournament]), caller)
      .catch(() => ({ rows: [] }))
    const counted = rows.map(({ rated, ...one }) => ({ ...one, results: rateTournament(rated) }))
    if (!counted[0]?.results.length) return undefined
    return {
      name: 'count results',
      caller: { role: 'service_role', claims: {} },
      sql: 'select store_tournament_results($1::jsonb, true, true)',
      values: [JSON.stringify(counted)],
    }
  }
}

/**
 * Whom the director makes one of his staff may do as he likes, so he makes nobody. Nor does he serve the others' clubs: whom he
 * noted there would be theirs.
 */
const isTried = ({ name }: Call, { isHonest }: Focus, chance: Chance) =>
  !(isHonest && /club_(staff|role)|invit/.test(name)) && !(ENDS.test(name) && chance.is(95))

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

/** Afterwards others have what they had, and the sums hold: `found` tells where not. */
export async function callAtRandom(
  database: TestDatabase,
  { seed, isOver, together = 4 }: { seed: number; isOver: (steps: number) => boolean; together?: number },
) {
  const game = await Game.begin(database, isOver)
  const play = async (chance: Chance) => {
    while (!game.isEnough()) await game.playAround(chance)
  }
  const tend = async () => {
    while (!game.isEnough()) {
      await setTimeout(1500)
      await game.tend()
    }
  }
  const players = Array.from({ length: together }, (_, at) => play(createChance(seed * 100 + at)))
  await Promise.all([...players, tend()])
  await game.check()
  const { steps, findings } = game
  return {
    steps,
    outcomes: findings.outcomes,
    found: [...findings.found, ...(await findBrokenSums(database))],
  }
}

async function playFor(minutes: number, seed: number) {
  const { setup } = await import('../../server/testing-setup.ts')
  const stop = await setup()
  console.log(`Seed ${seed}, ${minutes} minutes`)
  const database = await openCopy()
  const end = Date.now() + minutes * 60_000
  const { steps, outcomes, found } = await callAtRandom(database, { seed, isOver: () => Date.now() > end })
  console.log(`${steps} calls`)
  if (process.argv.includes('--outcomes'))
    for (const [name, codes] of [...outcomes].sort())
      console.log(name.padEnd(45), [...codes].map(([code, count]) => `${code}: ${count}`).join('  '))
  for (const one of found) console.log(`\n${one}`)
  await database.close()
  await stop()
  process.exit(found.length ? 1 : 0)
}

if (process.argv[1] && import.meta.url === pathToFileURL(process.argv[1]).href) {
  const [minutes = 10, seed = Date.now() % 100_000] = process.argv.slice(2).map(Number).filter(Boolean)
  await playFor(minutes, seed)
}
