import fc from 'fast-check'
import { afterAll, beforeAll, expect, it } from 'vitest'
import { sum } from '../../../src/core/sum.ts'
import { type RatedTournament, rateTournament } from '../../../src/tournament/results/points.ts'
import {
  type Decision,
  decideConfirmation,
  decideOperation,
  decideStack,
  takeBack,
  toSent,
} from '../../../src/tournament/seating/decisions.ts'
import {
  ENTRY_REQUESTS,
  type EntryOperation,
  isInPlay,
} from '../../../src/tournament/seating/entries/entries.ts'
import type { Entry } from '../../../src/tournament/seating/queries.ts'
import { openCopy, type TestDatabase } from '../../server/testing-database.ts'

/**
 * Each hall plays evenings of its own on connections of its own. In most a few things happen, as the smallest order that
 * shows a fault is soon found there; in some it is as many as in a long night.
 */
const HALLS = [14, 14, 14, 14, 14, 70].map((longest) => ({ longest, evenings: 1400 / longest }))
const ANSWERS: EntryOperation[] = [
  'confirmReentryRequest',
  'confirmAddonRequest',
  'confirmRequests',
  'rejectReentryRequest',
  'rejectAddonRequest',
  'rejectRequests',
]
const SOLD = { starting_chips: 1000, reentry_chips: 701, additional_chips: 307 }

let database: TestDatabase
let people: string[]
/** They wait in the queue of each evening. */
let waiting: string[]

beforeAll(async () => {
  database = await openCopy()
  const { rows } = await database.run<{ id: string }>(
    `insert into players (name) select 'Игрок ' || n from generate_series(1, 8) as n returning id`,
  )
  people = rows.map(({ id }) => id).slice(2)
  waiting = rows.map(({ id }) => id).slice(0, 2)
  await database.hush()
})
afterAll(() => database.close())

interface Knockout {
  id: string
  eliminated_id: string
  eliminator_id: string
  reentry: number | null
}

/** What is stored of an evening. */
interface State {
  entries: Entry[]
  knockouts: Knockout[]
  /** Whoever is offered a place has a mark. */
  queue: string[]
  limit: number
}

interface Deed {
  does: () => Promise<unknown>
  undoes: () => Promise<unknown>
  /** Of two stacks: undone while somebody else presses, one of them might stay as it is. */
  isCount?: boolean
  /** Undone later, it takes somebody out again as of then, and whoever got his chips may have left by now. */
  isReturn?: boolean
}

class Evening {
  private state: State = { entries: [], knockouts: [], queue: [], limit: 0 }
  private done: Deed[] = []
  /** From then on undoing gives each about what he had, perhaps on another seat, and all together just that. */
  private isRough = false
  private constructor(private readonly id: string) {}

  static async begin() {
    const id = await database.insert(
      `insert into tournaments (name, start_time, status, is_published, registration_open, max_players, players_per_table,
         tournament_format, participation_fee, reentry_fee, additional_fee, starting_chips, reentry_chips, additional_chips)
       values ('Вечер', now(), 'running', true, true, 3, 9, 'knockout', 1000, 700, 300, $1, $2, $3)`,
      Object.values(SOLD),
    )
    await database.run(
      `insert into tournament_registrations (tournament_id, player_id, status, chips, seat_number, created_at)
       select $1, player, 'playing', $2, seat, now() + seat * interval '1 us'
       from unnest($3::uuid[]) with ordinality as first (player, seat)`,
      [id, SOLD.starting_chips, people.slice(0, 3)],
    )
    for (const player of waiting)
      await database.run('insert into tournament_queue (tournament_id, player_id) values ($1, $2)', [
        id,
        player,
      ])
    const evening = new Evening(id)
    await evening.look()
    return evening
  }

  private async call(procedure: string, args: Record<string, unknown>) {
    const sent = Object.entries({ p_tournament_id: this.id, ...args })
    await database.run(
      `select ${procedure}(${sent.map(([name], index) => `${name} => $${index + 1}`)})`,
      sent.map(([name, value]) => (/people|changes/.test(name) ? JSON.stringify(value) : value)),
    )
  }
  /** Where all places are taken, the limit is raised. */
  private enter(player_id: string, is_playing: boolean): Deed {
    const p_more_places = this.state.entries.length < this.state.limit ? 0 : 1
    return {
      does: () => this.call('register_players', { p_people: [{ player_id, is_playing }], p_more_places }),
      undoes: () =>
        this.call('undo_entering', {
          p_entry_ids: this.state.entries.filter((one) => one.player_id === player_id).map(({ id }) => id),
          p_more_places: -p_more_places,
        }),
    }
  }

  /** Reads what is stored by now, which has to be right at any moment. */
  private async look(hasOneChanged = true) {
    const { rows } = await database.run<State>(
      `select
         (select coalesce(jsonb_agg(
             to_jsonb(entry) - '{updated_at, answered_at, reentry_granted, addon_granted, was_out_at, back_at}'::text[] order by created_at), '[]')
          from tournament_registrations as entry where tournament_id = $1) as entries,
         (select coalesce(jsonb_agg(to_jsonb(knockout) order by created_at), '[]')
          from knockouts as knockout where tournament_id = $1) as knockouts,
         (select array_agg(player_id || case when notified_at is null then '' else '!' end order by position)
          from tournament_queue where tournament_id = $1) as queue,
         (select max_players from tournaments where id = $1) as limit`,
      [this.id],
    )
    const before = this.state
    this.state = rows[0] ?? before
    checkEntries(this.state.entries)
    expect(
      this.state.queue?.map((one) => one.replace('!', '')),
      'queue',
    ).toEqual(waiting)
    // The chips of all lay with nobody, and who is back before a new draw has no seat.
    const playing = this.state.entries.filter(isInPlay)
    if (!playing.length || playing.some((one) => one.seat_number === null)) this.isRough = true
    if (!hasOneChanged) return
    const [lost, ...more] = before.knockouts.filter(
      (one) => !this.state.knockouts.some(({ id }) => id === one.id),
    )
    const isOfOneLife = (one: Knockout) =>
      one.eliminated_id === lost?.eliminated_id && one.reentry === lost.reentry
    expect(more, 'knockouts lost').toEqual([])
    expect(lost).toBe(lost && before.knockouts.findLast(isOfOneLife))
  }

  private decide(decided: Decision[], madeAt?: string): Deed {
    // Whoever comes in sits down, on another seat if this one is taken.
    const decisions = decided.map(({ change, ...decision }) => {
      return { ...decision, change: change.status === 'playing' ? { ...change, seat_number: 1 } : change }
    })
    const send = (sent: Decision[]) => () =>
      this.call('change_entries', { p_changes: sent.map((one) => toSent(one, madeAt)) })
    return { does: send(decisions), undoes: send(decisions.map(takeBack)) }
  }

  private eliminate({ player_id, reentries }: Entry, [other]: Entry[], number: number): Deed {
    return {
      does: () =>
        this.call('eliminate_player', {
          p_player_id: player_id,
          p_knocker_id: other?.player_id ?? null,
          p_reentries: reentries,
          // It may have waited on a device.
          p_gone_at: number % 3 ? null : new Date(Date.now() - number * 1000),
        }),
      undoes: () => this.call('restore_player', { p_player_id: player_id }),
    }
  }

  /** What the director can do to one entry. */
  private readonly deeds = {
    eliminate: (entry, others, number) => this.eliminate(entry, others, number),
    restore: ({ player_id, eliminated_at }) => ({
      does: () => this.call('restore_player', { p_player_id: player_id }),
      undoes: () => this.call('eliminate_player', { p_player_id: player_id, p_gone_at: eliminated_at }),
      isReturn: true,
    }),
    reenter: (entry, [other]) => {
      const knocker = isInPlay(entry) && other ? { id: other.player_id, note: '' } : undefined
      return this.decide([{ ...decideOperation(entry, SOLD, 'addReentry'), knocker }])
    },
    addOn: (entry) => this.decide([decideOperation(entry, SOLD, 'addAddon')]),
    /** He goes out at the desk, and a phone that was cut off tells later what it had sold him before. */
    sellLate: (entry, others, number) => {
      const sale = decideOperation(entry, SOLD, number % 2 ? 'addReentry' : 'addAddon')
      const sold = this.decide([sale], new Date().toISOString())
      const gone = this.eliminate(entry, others, 1)
      return {
        does: () => gone.does().then(sold.does),
        undoes: () => sold.undoes().then(gone.undoes),
      }
    },
    giveReentryBack: (entry) => this.decide([decideOperation(entry, SOLD, 'undoReentry')]),
    giveAddOnBack: (entry) => this.decide([decideOperation(entry, SOLD, 'undoAddon')]),
    count: (entry, [other = entry], number) => {
      const moved = other === entry ? 0 : Math.floor((entry.chips * (number % 5)) / 4)
      const { does, undoes } = this.decide([
        decideStack(entry, entry.chips - moved, entry),
        decideStack(other, other.chips + moved, other),
      ])
      // Whose stack was counted low can't give back all that he got.
      this.isRough = true
      // One without the other would be another count.
      const arePlaying = () =>
        [entry, other].every((one) =>
          this.state.entries.some(({ id, status }) => id === one.id && status === 'playing'),
        )
      return { does, undoes: async () => arePlaying() && undoes(), isCount: true }
    },
    remove: ({ id }) => ({
      does: () => this.call('remove_entries', { p_entry_ids: [id] }),
      undoes: () => this.call('return_entries', { p_entry_ids: [id], p_more_places: 1 }),
    }),
    answer: (entry, [other], number) => {
      const operation = ANSWERS[number % ANSWERS.length] ?? 'confirmRequests'
      const knocker =
        isInPlay(entry) && entry.pending_reentry && other ? { id: other.player_id, note: '' } : undefined
      return this.decide([{ ...decideOperation(entry, SOLD, operation), knocker }])
    },
    confirm: (entry) => this.decide([decideConfirmation(entry, SOLD, false)]),
  } satisfies Record<string, (entry: Entry, others: Entry[], number: number) => Deed>

  private offer(entry: Entry): (keyof Evening['deeds'])[] {
    const { status, reentries, additional_sets, pending_reentry, pending_addon } = entry
    if (status === 'registered') return ['confirm', 'remove']
    const answers = pending_reentry || pending_addon ? (['answer', 'answer'] as const) : []
    if (status === 'eliminated') return ['restore', 'reenter', ...answers]
    const more = [reentries && 'giveReentryBack', additional_sets && 'giveAddOnBack'] as const
    return [
      'eliminate',
      'reenter',
      'addOn',
      ...(answers.length ? [] : (['sellLate'] as const)),
      'count',
      'remove',
      ...answers,
      ...more.filter((one) => one !== 0),
    ]
  }

  private choose(entry: Entry, what: number, offers = this.offer(entry)): [name: string, deed: Deed] {
    const others = this.state.entries.filter((other) => isInPlay(other) && other !== entry)
    const name = offers[what % offers.length] ?? 'restore'
    return [name, this.deeds[name](entry, others.slice(what % (others.length || 1)), what)]
  }

  private find = (who: number) =>
    this.state.entries.find(({ player_id }) => player_id === people[who % people.length])

  /** Does what chance says, or undoes something; a slip is undone at once. */
  async go(who: number, what: number, isSlip: boolean) {
    const before = this.state
    const entry = this.find(who)
    if (what % 4 === 0) return this.undo(this.takeDone(-1 - (who % 3)))
    if (what % 5 === 1 && entry && entry.status !== 'registered') return this.ask(entry, what)
    const [name, deed] = entry
      ? this.choose(entry, what)
      : ['enter', this.enter(people[who] ?? '', what % 2 === 0)]
    const refusal = await deed.does().then(() => '', String)
    await this.look()
    // He wants a re-entry and an add-on, and only the add-on is granted.
    if (refusal) return expect(refusal).toContain('Игрок выбыл: сначала re-entry')
    if (!isSlip) return this.done.push(deed)
    await this.undo(deed)
    expect(this.describe(this.state), `${name} undone`).toEqual(this.describe(before))
  }

  /** The player asks from his phone. */
  private async ask({ id, status }: Entry, what: number) {
    const kinds = ['reentry', 'reentryAndAddon', 'addon', 'doubleAddon'] as const
    const kind = kinds[what % (status === 'eliminated' ? 2 : 4)] ?? 'reentry'
    await database.run(
      `update tournament_registrations as entry set (pending_reentry, pending_reentry_at, pending_addon, pending_addon_at)
         = (select pending_reentry, pending_reentry_at, pending_addon, pending_addon_at from jsonb_populate_record(entry, $2))
       where id = $1`,
      [id, ENTRY_REQUESTS[kind](new Date().toISOString())],
    )
    await this.look()
  }

  /** Three directors press at the same moment, each on what he has seen, and somebody undoes what was done last. */
  async rush(who: number, what: number) {
    const deeds = [0, 1, 2].flatMap((director) => {
      const entry = this.find(who + director * (what % 3))
      const offers = entry && this.offer(entry).filter((one) => one !== 'count')
      return entry ? [this.choose(entry, what + director * 7, offers)[1]] : []
    })
    const undone = what % 2 && !this.done.at(-1)?.isCount ? this.takeDone(-1) : undefined
    const accept = (error: { code: string }) => expect(error.code).toMatch(/^P/)
    await Promise.all([
      ...deeds.map((deed) => deed.does().then(() => this.done.push(deed), accept)),
      undone?.undoes().catch(accept),
    ])
    await this.look(false)
  }

  /** Something that was done a while ago, to be undone. */
  private takeDone(place: number) {
    const [deed] = this.done.splice(place, 1)
    if (deed?.isReturn) this.isRough = true
    return deed
  }

  private async undo(deed: Deed | undefined) {
    // Something else may have become of him.
    await deed?.undoes().catch((error) => expect(error.code).toMatch(/^P/))
    await this.look()
  }

  private describe = ({ entries, knockouts, ...others }: State) => ({
    ...others,
    entries: entries.map((entry) => (this.isRough ? { ...entry, chips: 0, seat_number: null } : entry)),
    knockouts: knockouts
      .map(({ eliminated_id, eliminator_id }) => `${eliminated_id} ${eliminator_id}`)
      .sort(),
  })

  async end() {
    await database.run('select complete_tournament($1)', [this.id])
    const { rows } = await database.run<{ rated: RatedTournament }>(
      'select rated from read_rated_tournaments(array[$1::uuid])',
      [this.id],
    )
    const results = rows.flatMap(({ rated }) => rateTournament(rated))
    const pool = sum(this.state.entries.map((one) => 100 + one.reentries * 70 + one.additional_sets * 30))
    // Shares are whole points, and there are none among fewer than two.
    if (results.length > 1)
      expect(pool - sum(results.map(({ elo_change }) => elo_change)), 'prizes').toBeOneOf([0, 1, 2])
  }
}

function checkEntries(entries: Entry[]) {
  const come = entries.filter(({ status }) => status !== 'registered')
  const playing = come.filter(isInPlay)
  const sold = come.map(
    ({ reentries, additional_sets }) =>
      SOLD.starting_chips + reentries * SOLD.reentry_chips + additional_sets * SOLD.additional_chips,
  )
  if (playing.length) expect(sum(playing.map(({ chips }) => chips)), 'chips in play').toBe(sum(sold))
  const places = come.flatMap(({ final_position }) => final_position ?? []).sort((a, b) => a - b)
  const first = playing.length > 1 ? playing.length + 1 : 1
  expect(places, 'places').toEqual(
    Array.from({ length: come.length + 1 - first }, (_, index) => first + index),
  )
}

const steps = (longest: number) =>
  fc.array(fc.tuple(fc.nat(5), fc.nat(99), fc.constantFrom('deed', 'slip', 'rush')), {
    minLength: 3,
    maxLength: longest,
    size: 'max',
  })

it('keeps chips, places, bounties and prizes right in whatever order things are done and undone', async () => {
  const play = async (steps: [number, number, string][]) => {
    const evening = await Evening.begin()
    for (const [who, what, how] of steps)
      await (how === 'rush' ? evening.rush(who, what) : evening.go(who, what, how === 'slip'))
    await evening.end()
  }
  const halls = HALLS.map(({ longest, evenings }, seed) =>
    fc.assert(fc.asyncProperty(steps(longest), play), { seed, numRuns: evenings }),
  )
  await Promise.all(halls)
})
