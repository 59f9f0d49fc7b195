/*
 * Runs random sequences of ticket and tournament actions against a database copy and checks after
 * each one that no entry was lost or doubled. A `Season` owns one club, one ticket and two open
 * tournaments, and keeps its own tally of entries that no registration shows any more. The test
 * picks deeds by name, `go` performs one and compares the ticket with that tally, and `end`
 * deletes the club for a last comparison. Seasons follow each other in the same copy, so the
 * queries filter by the season's own ticket.
 */
import fc from 'fast-check'
import { afterAll, beforeAll, expect, it } from 'vitest'
import { accounts, openCopy, players, type TestDatabase } from '../../server/testing-database.ts'

const ISSUED = 9
const { player: winner, owner: head } = accounts

let database: TestDatabase

beforeAll(async () => {
  database = await openCopy()
  // The same few people change their entries far more often than anybody may.
  await database.script(`create or replace function app.keep_pace() returns void language sql as ''`)
  // The owner's account performs the staff deeds below, so it needs the admin role; the conflict
  // clause tolerates a role already given.
  await database.run(`insert into user_roles (user_id, role) values ($1, 'admin') on conflict do nothing`, [
    head,
  ])
})
afterAll(() => database.close())

/** A club's tournaments, and a ticket that pays for entries there. */
class Season {
  private evenings: string[] = []
  /**
   * Ids are added on each removal and not cleared, so later removals and returns also pass old
   * ids, including those of the other evening.
   */
  private removed: string[] = []
  /** Entries that were taken off without a tournament, or played in one that is deleted by now. */
  private gone = 0
  private constructor(
    private readonly club: string,
    private readonly ticket: string,
  ) {}

  static async begin() {
    const club = await database.insert(
      `insert into clans (name, don_player_id) values (gen_random_uuid(), $1)`,
      [players.owner],
    )
    const ticket = await database.insert(
      'insert into tournament_tickets (player_id, entry_count) values ($1, $2)',
      [players.player, ISSUED],
    )
    const season = new Season(club, ticket)
    for (const evening of [0, 1]) await season.open(evening)
    return season
  }

  private async open(evening: number) {
    this.evenings[evening] = await database.insert(
      `insert into tournaments (clan_id, name, start_time, is_published, status, tournament_format, reentry_end_level)
       values ($1, 'Вечер', now(), true, 'registration', 'reentry', 9)`,
      [this.club],
    )
  }

  /**
   * The condition is spliced in as SQL and may refer to `entry` and `tournaments`. Only
   * registrations tied to this season's ticket count, not those entered without it.
   */
  private async countPaid(condition = 'true') {
    const { rows } = await database.run<{ paid: number }>(
      `select count(*)::int as paid from tournament_registrations as entry
         join tournaments on tournaments.id = tournament_id where ticket_id = $1 and ${condition}`,
      [this.ticket],
    )
    return rows[0]?.paid ?? 0
  }

  private readonly deeds: Record<string, (id: string, evening: number) => Promise<unknown>> = {
    pay: (id) => database.as(winner, 'select use_tournament_ticket($1, $2)', [this.ticket, id]),
    payElsewhere: async () => {
      const sql = 'select (use_tournament_ticket($1)).success'
      const [answer] = await database.as<{ success: boolean }>(winner, sql, [this.ticket])
      // No registration records this entry, so it is tallied here, and only when the answer
      // reports success, since a refusal may come as a row instead of an error.
      if (answer?.success) this.gone++
    },
    enter: (id) => database.as(winner, 'select register_tournament_safe($1, $2)', [id, players.player]),
    leave: (id) =>
      database.as(winner, 'select remove_tournament_registration(null, $1, $2)', [id, players.player]),
    remove: async (id) => {
      const entries = await database.run<{ id: string }>(
        'select id from tournament_registrations where tournament_id = $1',
        [id],
      )
      this.removed.push(...entries.rows.map((entry) => entry.id))
      // An array in a template string joins with commas, so the ids form a Postgres array literal,
      // `{}` when there are none.
      await database.as(head, `select remove_entries($1, $2::uuid[])`, [id, `{${this.removed}}`])
    },
    return: (id) => database.as(head, 'select return_entries($1, $2::uuid[])', [id, `{${this.removed}}`]),
    play: async (id) => {
      await database.as(head, 'select start_tournament($1)', [id])
      await database.as(
        head,
        `update tournament_registrations set status = 'playing' where tournament_id = $1`,
        [id],
      )
    },
    eliminate: async (id, evening) => {
      // If starting is refused, the error leaves this deed at once and nobody is eliminated.
      await this.deeds.play?.(id, evening)
      await database.as(head, 'select eliminate_player($1, $2)', [id, players.player])
    },
    restore: (id) => database.as(head, 'select restore_player($1, $2)', [id, players.player]),
    cancel: (id) =>
      database.run(
        `update tournaments set status = 'cancelled' where id = $1 and not app.is_finished(status)`,
        [id],
      ),
    openAgain: (id) => database.as(head, 'select start_tournament_registration($1, now())', [id]),
    finish: (id) => database.as(head, 'select complete_tournament($1)', [id]),
    delete: async (id, evening) => {
      // Counted before deletion, while the registrations can still be found, but added to `gone`
      // only once both calls succeed. With one such entry out of 9, the ticket stays at 8: first
      // as 9 - 1 - 0, afterwards as 9 - 0 - 1. Other paid entries are expected back on the ticket.
      const played = await this.countPaid(
        `tournaments.id = '${id}' and app.is_finished(tournaments.status) and entry.status = 'eliminated'`,
      )
      await database.as(head, 'select archive_tournament($1)', [id])
      await database.as(head, 'select delete_tournament_safe($1)', [id])
      this.gone += played
      await this.open(evening)
    },
  }

  /**
   * This throwaway instance only supplies the key names. Its constructor runs no query, which
   * matters because the class is evaluated before `beforeAll` opens the database.
   */
  static readonly deeds = Object.keys(new Season('', '').deeds)

  /** Much is refused, such as undoing what wasn't done, but nothing breaks. */
  async go(deed: string, evening: number) {
    // Codes starting with P, such as P0001 from a raised exception, and 42501 for missing
    // privilege count as refusals. Any other error, such as a broken constraint, fails the test.
    const refuse = ({ code }: { code: string }) => expect(code).toMatch(/^(P|42501)/)
    await this.deeds[deed]?.(this.evenings[evening] ?? '', evening).catch(refuse)
    // Runs after refused deeds too, so a refusal that still changed the ticket shows up.
    await this.check(await this.countPaid())
  }

  private async check(paid: number) {
    const { rows } = await database.run(
      `select entry_count, status, expires_at <= issued_at + interval '180 days' as runs_out
       from tournament_tickets where id = $1`,
      [this.ticket],
    )
    // With 2 entries paying for places and 1 gone, 9 - 2 - 1 leaves 6 and an active ticket; at 0
    // it must be used.
    const left = ISSUED - paid - this.gone
    expect(rows).toEqual([{ entry_count: left, status: left ? 'active' : 'used', runs_out: true }])
    expect(await this.countPaid(`tournaments.status = 'cancelled'`)).toBe(0)
  }

  async end() {
    // The tally has to be taken before the club goes. Afterwards no registration may still be paid
    // for, hence the 0, and entries from unfinished tournaments must be back on the ticket.
    // Nothing is caught here, so a refused deletion fails the test.
    this.gone += await this.countPaid(`app.is_finished(tournaments.status) and entry.status = 'eliminated'`)
    await database.as(head, 'delete from clans where id = $1', [this.club])
    await this.check(0)
  }
}

it('has each entry of a ticket once, left on it or paying for a place, whatever is done and undone', async () => {
  // The three deeds left out appear once among the choices below and the others four times, so
  // tournaments are less often cancelled or finished early in a sequence.
  const common = Season.deeds.filter((deed) => !['payElsewhere', 'cancel', 'finish'].includes(deed))
  const steps = fc.array(
    fc.tuple(fc.constantFrom(...Season.deeds, ...common, ...common, ...common), fc.nat(1)),
    {
      maxLength: 60,
      size: 'max',
    },
  )
  const play = async (steps: [string, number][]) => {
    const season = await Season.begin()
    for (const [deed, evening] of steps) await season.go(deed, evening)
    await season.end()
  }
  // A paid entry is removed, its tournament cancelled, and then its return requested; the
  // cancelled tournament must not end up holding it.
  const undoneTooLate: [string, number][] = ['pay', 'remove', 'cancel', 'return'].map((deed) => [deed, 0])
  // The fixed seed repeats the same sequences on each run, and the example is tried before the
  // random ones.
  await fc.assert(fc.asyncProperty(steps, play), { seed: 1, numRuns: 30, examples: [[undoneTooLate]] })
})
