/*
 * Checks what directors, players and reconnecting devices may do to the entries of a tournament,
 * and that chips, places, seats and bounties still add up afterwards. Most tests set up a
 * tournament with play, act through change, eliminate or another procedure, and read the result
 * back with entriesOf. A change carries what its sender saw, so a stale or doubled one can be told
 * from a new one. The chips of somebody who goes out are shared among those left, which is where
 * most of the expected stacks come from. One backend serves all tests, each with tournaments of
 * its own.
 */
import { randomUUID } from 'node:crypto'
import { afterAll, beforeAll, describe, expect, it } from 'vitest'
import type { Json } from '../../../src/core/backend/database.types.ts'
import { startTestBackend, type TestBackend } from '../../server/testing.ts'

let kit: TestBackend

beforeAll(async () => {
  kit = await startTestBackend()
})
afterAll(() => kit.close())

/**
 * Settings override the defaults. The cast to never switches off the type check of the columns,
 * and a failed insert comes back as an empty id instead of an error.
 */
async function createTournament(settings: object = {}) {
  const tournament = { name: 'Вечерний', start_time: '2026-05-01T19:00:00Z', status: 'running', ...settings }
  const { data } = await kit.clients.admin
    .from('tournaments')
    .insert(tournament as never)
    .select()
  return data?.[0]?.id ?? ''
}

/**
 * Two kinds of failure come back: `error` when the whole call is refused, and an `error` inside
 * each item of `data` when just that person could not be entered.
 */
async function register(tournament: string, people: Json[]) {
  const wish = { p_tournament_id: tournament, p_people: people }
  const { data, error } = await kit.clients.admin.rpc('register_players', wish)
  return { data: data as { error: string | null }[] | null, error }
}

/**
 * The order by creation matters: the tests take entries by position, so the first name given to
 * play is entry 0. Somebody entered later comes at the end.
 */
async function entriesOf(tournament: string) {
  const { data } = await kit.clients.admin
    .from('tournament_registrations')
    .select('*, player:players(name)')
    .eq('tournament_id', tournament)
    .order('created_at')
  return data ?? []
}

/** A tournament with these players in play, 1000 chips each. */
async function play(names: string[], settings: object = {}) {
  // A max_players of 0 sets no limit, so the list fits whatever its length, unless a test passes a
  // limit of its own.
  const id = await createTournament({ starting_chips: 1000, max_players: 0, ...settings })
  await register(
    id,
    names.map((name) => ({ name })),
  )
  // Written straight into the table, so no procedure for confirming players has a part in the
  // starting position.
  await kit.database.run(`update tournament_registrations set status = 'playing' where tournament_id = $1`, [
    id,
  ])
  return { id, entries: await entriesOf(id) }
}

const change = (tournament: string, changes: object[]) =>
  kit.clients.admin.rpc('change_entries', { p_tournament_id: tournament, p_changes: changes as Json[] })

/**
 * An omitted knocker is undefined and drops out of the JSON, so the procedure falls back on its
 * own default. No time is sent either: this is an elimination as of now.
 */
const eliminate = (tournament: string, player?: string, knocker?: string) =>
  kit.clients.admin.rpc('eliminate_player', {
    p_tournament_id: tournament,
    p_player_id: player ?? '',
    p_knocker_id: knocker,
  })

describe('entry changes', () => {
  it('grant a request once, on top of the stack as it is by now', async () => {
    const { id, entries } = await play(['Анна', 'Борис', 'Вера'])
    const [anna, boris] = entries
    await kit.database.run(
      'update tournament_registrations set pending_reentry = true, pending_reentry_at = now() where id = $1',
      [anna?.id],
    )
    // Reads the request's time back in the form the backend gives it, because `seen` has to match
    // what is stored.
    const asked = (await entriesOf(id))[0]
    const seen = { pending_reentry: true, pending_reentry_at: asked?.pending_reentry_at, reentries: 0 }
    const changes = { pending_reentry: false, pending_reentry_at: null, reentries: 1 }
    const grant = () => change(id, [{ id: anna?.id, seen, changes, gained: 5000 }])

    // Boris's 1000 chips are shared by the two others, which makes Anna's stack 1500. The grant
    // adds its 5000 to that, hence 6500 below, though its sender may still have had 1000 on the
    // screen.
    await eliminate(id, boris?.player_id)
    // Both grants run at once and either may win, so the answers are searched and not taken by
    // position. A second success would show as 11500 chips and two re-entries.
    const answers = await Promise.all([grant(), grant()])
    expect(answers.map(({ data }) => data)).toContainEqual([{ entry_id: anna?.id, seat: null }])
    expect(answers.find(({ error }) => error)?.error).toMatchObject({
      code: 'PT410',
      message: 'На запрос уже ответил другой директор',
    })
    expect((await entriesOf(id))[0]).toMatchObject({ chips: 6500, reentries: 1, rebuys: 1 })
  })

  it('leave the player an answer until he asks again', async () => {
    const { id } = await play([])
    const { player } = kit.clients
    // Inserted by player id and not by name, because this player has an account and must be able
    // to send requests himself.
    await kit.database.run(
      `insert into tournament_registrations (tournament_id, player_id, status) values ($1, $2, 'playing')`,
      [id, kit.players.player],
    )
    const ask = (requests: object) =>
      player.from('tournament_registrations').update(requests).eq('tournament_id', id).select('id')
    // Sends a change and returns what the player is told: the answer on the re-entry, the one on
    // the add-on, and whether there is a time of answering. An empty change serves to read them.
    const answer = async (changes: object) => {
      const [entry] = await entriesOf(id)
      await change(id, [{ id: entry?.id, seen: {}, changes }])
      const [{ reentry_granted, addon_granted, answered_at } = {}] = await entriesOf(id)
      return [reentry_granted, addon_granted, Boolean(answered_at)]
    }
    await ask({ pending_reentry: true, pending_addon: true })
    // Clearing a request while its count goes up is a yes, and clearing it without a purchase is a
    // no. The add-on stays null as long as its request is open.
    expect(await answer({ pending_reentry: false, reentries: 1 })).toEqual([true, null, true])
    expect(await answer({ pending_addon: false })).toEqual([true, false, true])

    await ask({ pending_reentry: true })
    // Asking again wipes both former answers, the one on the add-on too, though only the re-entry
    // was asked for.
    expect(await answer({})).toEqual([null, null, false])
    // The player may write his requests but not the answers to them.
    expect((await ask({ reentry_granted: true })).error?.code).toBe('42501')
    await eliminate(id, kit.players.player)
    expect(await answer({})).toEqual([null, null, false])

    // Once he has gone out and is back, nothing tells him any more that he was refused.
    const restore = () =>
      kit.clients.admin.rpc('restore_player', { p_tournament_id: id, p_player_id: kit.players.player })
    // After the return the open request is refused, which gives false. Going out and coming back a
    // second time clears that refusal, while the time of answering stays.
    await restore()
    expect(await answer({ pending_reentry: false })).toEqual([false, null, true])
    await eliminate(id, kit.players.player)
    await restore()
    expect(await answer({})).toEqual([null, null, true])
  })

  it('of several, leave out those that somebody else has changed', async () => {
    const { id, entries } = await play(['Анна', 'Борис', 'Вера'])
    await eliminate(id, entries[0]?.player_id)
    const steps = entries.map((entry) => ({
      id: entry.id,
      seen: { status: 'playing' },
      changes: { chips: 700 },
    }))
    // The first entry no longer matches `seen` and is missing from the answer, without an error
    // for the whole call. The other two changes are carried out.
    expect((await change(id, steps)).data?.map(({ entry_id }) => entry_id)).toEqual([
      entries[1]?.id,
      entries[2]?.id,
    ])
    expect((await entriesOf(id)).map((entry) => entry.chips)).toEqual([0, 700, 700])
  })

  it('let a player buy back in and move the others down', async () => {
    const { id, entries } = await play(['Анна', 'Борис', 'Вера', 'Глеб'])
    const [anna, boris] = entries
    await eliminate(id, anna?.player_id)
    // The procedure answers with the place: Anna was the first of four to go and has the fourth,
    // Boris has the third.
    expect((await eliminate(id, boris?.player_id)).data).toBe(3)
    const changes = { status: 'playing', reentries: 1 }
    await change(id, [{ id: boris?.id, seen: { status: 'eliminated' }, changes, gained: 1000 }])
    const after = await entriesOf(id)
    // Boris gives up the third place by coming back. Anna keeps the fourth, as three are in play
    // again.
    expect(after.map((entry) => entry.final_position)).toEqual([4, null, null, null])
    expect(after[1]?.chips).toBe(1000)
  })

  it('sell nothing to who is out, unless he comes back with it', async () => {
    const { id, entries } = await play(['Анна', 'Борис', 'Вера'])
    const [anna] = entries
    await eliminate(id, anna?.player_id)
    const sell = (changes: object) => change(id, [{ id: anna?.id, seen: {}, changes, gained: 500 }])
    // Anna's 1000 went to the two others, 500 each. An add-on alone is refused and moves no chips;
    // together with a re-entry that sets her playing, the 500 are her whole stack.
    expect((await sell({ additional_sets: 1 })).error?.message).toBe('Игрок выбыл: сначала re-entry')
    expect((await entriesOf(id)).map((entry) => entry.chips)).toEqual([0, 1500, 1500])
    await sell({ status: 'playing', reentries: 1, additional_sets: 1 })
    expect((await entriesOf(id)).map((entry) => entry.chips)).toEqual([500, 1500, 1500])
  })

  it('take the knockout along with the re-entry that is taken back', async () => {
    const { id, entries } = await play(['Анна', 'Борис'], {
      tournament_format: 'knockout',
      knockout_bounty: 50,
    })
    const [anna, boris] = entries
    await kit.database.run(
      'insert into tournament_bounty_targets (tournament_id, player_id, bounty_rps) values ($1, $2, 30)',
      [id, anna?.player_id],
    )
    // Sets the number of re-entries outright, so a lower number than before takes one back. With a
    // knocker, the purchase also records who had knocked her out.
    const buy = (reentries: number, knocker_id?: string) =>
      change(id, [{ id: anna?.id, seen: {}, changes: { reentries }, knocker_id }])
    // Reads the number of knockouts together with whether the price on the head can still be won.
    const bounties = async () => {
      const { rows } = await kit.database.run<{ knockouts: string; hunted: boolean }>(
        `select (select count(*)::int from knockouts where tournament_id = $1) as knockouts, is_active as hunted
         from tournament_bounty_targets where tournament_id = $1`,
        [id],
      )
      return rows[0]
    }
    await buy(1, boris?.player_id)
    await buy(2, boris?.player_id)
    // Going from two re-entries to one removes one of two knockouts, and the head stays claimed by
    // the other. At zero no knockout is left, so the head can be hunted again.
    await buy(1)
    expect(await bounties()).toEqual({ knockouts: 1, hunted: false })
    await buy(0)
    expect(await bounties()).toEqual({ knockouts: 0, hunted: true })
    // Another director has noted the same knockout.
    await buy(1, boris?.player_id)
    // This elimination stands by itself: taking the re-entry back must leave its knockout and keep
    // the head claimed, because Anna is out.
    await eliminate(id, anna?.player_id, boris?.player_id)
    await buy(0)
    expect(await bounties()).toEqual({ knockouts: 1, hunted: false })
  })

  it('are refused to players', async () => {
    const { id, entries } = await play(['Анна'])
    const steps = [{ id: entries[0]?.id, seen: {}, changes: { chips: 1 } }]
    const refused = await kit.clients.player.rpc('change_entries', { p_tournament_id: id, p_changes: steps })
    expect(refused.error?.code).toBe('42501')
  })
})

it('records one knockout and one claimed head for an elimination that two directors press', async () => {
  const { id, entries } = await play(['Анна', 'Борис', 'Вера'], {
    tournament_format: 'knockout',
    knockout_bounty: 50,
  })
  const [anna, boris] = entries.map((entry) => entry.player_id)
  await kit.database.run(
    'insert into tournament_bounty_targets (tournament_id, player_id, bounty_rps) values ($1, $2, 30)',
    [id, anna],
  )
  const answers = await Promise.all([eliminate(id, anna, boris), eliminate(id, anna, boris)])
  // Which press wins is open, so the answers are sorted. Sorting compares them as text and puts
  // the place, 3, before the Cyrillic message.
  expect(answers.map(({ data, error }) => data ?? error?.message).sort()).toEqual([3, 'Игрок уже выбыл'])
  const { data: knockouts } = await kit.clients.visitor.from('knockouts').select('*').eq('tournament_id', id)
  expect(knockouts).toMatchObject([{ eliminator_id: boris, eliminated_id: anna, bounty_rps: 50 }])
  const { data: heads } = await kit.clients.visitor
    .from('tournament_bounty_targets')
    .select('*')
    .eq('tournament_id', id)
  expect(heads).toMatchObject([{ claimed_by: boris, is_active: false }])

  // A player who comes back can be hunted again, for one price at a time.
  const hunt = () =>
    kit.clients.admin
      .from('tournament_bounty_targets')
      .insert({ tournament_id: id, player_id: anna ?? '', bounty_rps: 40 })
  // The elements are awaited in order, so the first price is stored before the second is tried.
  // That one breaks a unique constraint, 23505, while the first is still active.
  expect([(await hunt()).error, (await hunt()).error?.code]).toEqual([null, '23505'])
})

it('tells two directors who have done the same from two who have to look again', async () => {
  const { id, entries } = await play(['Анна', 'Борис', 'Вера'])
  const [anna, boris, vera] = entries
  // Sends the number of re-entries and the time along with the exit, as a device does that tells
  // what it saw.
  const putOut = async (p_knocker_id?: string) => {
    const seen = { p_reentries: 0, p_gone_at: new Date().toISOString() }
    const exit = { p_tournament_id: id, p_player_id: anna?.player_id ?? '', p_knocker_id, ...seen }
    return (await kit.clients.admin.rpc('eliminate_player', exit)).error?.code
  }
  // The three run one after another. The same knocker again is PT410, already done; another
  // knocker is PT409, since the two directors disagree about what happened.
  expect([
    await putOut(boris?.player_id),
    await putOut(boris?.player_id),
    await putOut(vera?.player_id),
  ]).toEqual([undefined, 'PT410', 'PT409'])

  // `seen` names the count that the director had before him, null for a stack not yet counted. The
  // answer is the message, undefined when the change was taken.
  const count = async (counted_chips: number | null, changes: object, gained?: number) =>
    (await change(id, [{ id: boris?.id, seen: { counted_chips }, changes, gained }])).error?.message
  const TOO_LATE = 'Стек уже посчитал другой директор'
  expect([await count(null, { chips: 700 }), await count(null, { chips: 900 })]).toEqual([
    undefined,
    TOO_LATE,
  ])
  // The count of 700 was seen and is replaced by 800. Whoever then takes back the 700 is too late,
  // and the stack stays at 800.
  await count(700, { chips: 800 })
  // The first count is taken back.
  expect(await count(700, { counted_chips: null }, 800)).toBe(TOO_LATE)
  expect((await entriesOf(id))[1]?.chips).toBe(800)
})

it('undoes a mistaken elimination: stacks, seat, place and bounty are as before', async () => {
  const { id, entries } = await play(['Анна', 'Борис', 'Вера', 'Глеб'])
  const [anna = '', boris = '', vera = ''] = entries.map((entry) => entry.player_id)
  const seat = (p_player_id: string, p_seat_number: number) =>
    kit.clients.admin.rpc('move_player_seat', { p_tournament_id: id, p_player_id, p_seat_number })
  // Offers seat 7 for the case that the old one is taken. The procedure answers with the seat that
  // the player got.
  const restore = () =>
    kit.clients.admin.rpc('restore_player', { p_tournament_id: id, p_player_id: anna, p_free_seat: 7 })
  await kit.database.run(
    'insert into tournament_bounty_targets (tournament_id, player_id, bounty_rps) values ($1, $2, 30)',
    [id, anna],
  )
  await seat(anna, 1)
  await seat(vera, 2)
  const before = await entriesOf(id)
  // Keeps the three fields that must come back; others, such as times of change, may differ after
  // an undo.
  const unchanged = before.map(({ chips, seat_number, final_position }) => ({
    chips,
    seat_number,
    final_position,
  }))

  await eliminate(id, anna, boris)
  // Nobody has taken seat 1 in the meantime, so Anna gets it back and the offered 7 is not needed.
  expect((await restore()).data).toBe(1)
  expect(await entriesOf(id)).toMatchObject(unchanged)
  const tables = ['knockouts', 'tournament_bounty_targets'] as const
  const [knockouts, heads] = await Promise.all(
    tables.map((table) => kit.clients.visitor.from(table).select('*').eq('tournament_id', id)),
  )
  expect(knockouts?.data).toEqual([])
  expect(heads?.data).toMatchObject([{ is_active: true, claimed_by: null }])
  expect((await restore()).error?.message).toBe('Игрок уже в игре')

  // The press is dated a minute before the elimination that follows, so it can't have meant that
  // one and has to be refused.
  const p_pressed_at = new Date(Date.now() - 60_000).toISOString()
  await eliminate(id, anna)
  await seat(boris, 1)
  // It was pressed without a connection, and meant an earlier time.
  const late = await kit.clients.admin.rpc('restore_player', {
    p_tournament_id: id,
    p_player_id: anna,
    p_pressed_at,
  })
  expect(late.error?.message).toBe('Игрок выбыл уже после этого')
  // Boris sits on seat 1 now, which is why the restored player gets the offered seat 7.
  expect((await restore()).data).toBe(7)
})

it('gives two who went out their own stacks back, also when one of them had bought in again by mistake', async () => {
  const { id, entries } = await play(['Анна', 'Борис', 'Вера'])
  const [anna, boris] = entries
  const restore = (player = '') =>
    kit.clients.admin.rpc('restore_player', { p_tournament_id: id, p_player_id: player })
  const stacks = async () => (await entriesOf(id)).map(({ chips }) => chips)

  await eliminate(id, anna?.player_id)
  await eliminate(id, boris?.player_id)
  const comesBack = { status: 'playing', reentries: 1 }
  await change(id, [{ id: boris?.id, seen: { reentries: 0 }, changes: comesBack, gained: 700 }])
  // Taking the purchase back lowers the count and gives back the 700 chips. Marked as an undo, it
  // puts Boris out again with nothing, so the 3000 of Vera are untouched.
  const undone = { seen: { reentries: 1 }, changes: { reentries: 0 }, gained: -700, is_undo: true }
  await change(id, [{ id: boris?.id, ...undone }])
  expect(await stacks()).toEqual([0, 0, 3000])

  // Undone in reverse: Boris gets the 1500 that he had when he went out, all from Vera. Anna then
  // gets her 1000, 500 from each of them.
  await restore(boris?.player_id)
  expect(await stacks()).toEqual([0, 1500, 1500])
  await restore(anna?.player_id)
  expect(await stacks()).toEqual([1000, 1000, 1000])
})

it('undoes a removal to the chip, also when all had been out before', async () => {
  const { id, entries } = await play(['Анна', 'Борис'])
  const [anna, boris] = entries
  // Both procedures take the same arguments, so one helper removes an entry and brings it back.
  const call = (procedure: 'remove_entries' | 'return_entries', entry = '') =>
    kit.clients.admin.rpc(procedure, { p_tournament_id: id, p_entry_ids: [entry], p_more_places: 1 })
  const stacks = async () => (await entriesOf(id)).map(({ chips }) => chips)

  await eliminate(id, boris?.player_id, anna?.player_id)
  // With Boris out, this removal leaves nobody in play, so no stack is there to take up what
  // remains of the chips.
  await call('remove_entries', anna?.id)
  const comesBack = { status: 'playing', reentries: 1 }
  await change(id, [{ id: boris?.id, seen: { reentries: 0 }, changes: comesBack, gained: 700 }])
  await register(id, [{ player_id: anna?.player_id ?? '', is_playing: true }])
  expect((await call('return_entries', anna?.id)).error?.message).toBe('Игрока уже записали заново')
  // Boris comes first, as Anna's new entry is the younger one. His 1700 are the 1000 of his entry
  // and the 700 bought now; she starts afresh with 1000.
  expect(await stacks()).toEqual([1700, 1000])

  // His 1700 leave with him and don't swell the other stack, and the return brings exactly that
  // sum back.
  await call('remove_entries', boris?.id)
  expect(await stacks()).toEqual([1000])
  await call('return_entries', boris?.id)
  expect(await stacks()).toEqual([1700, 1000])

  // Nor does he lose chips who had been confirmed by mistake.
  const unconfirmed = { seen: { status: 'playing' }, changes: { status: 'registered' }, is_undo: true }
  await change(id, [{ id: boris?.id, ...unconfirmed }])
  await call('remove_entries', boris?.id)
  await call('return_entries', boris?.id)
  expect(await stacks()).toEqual([1700, 1000])
})

it('goes on with the stack of a player who is deleted meanwhile, also from a device that still knows him', async () => {
  const { id, entries } = await play(['Анна', 'Борис', 'Вера'], { tournament_format: 'knockout' })
  const [anna = '', boris = '', vera] = entries.map((entry) => entry.player_id)
  // A second tournament that hasn't begun, to tell an entry with chips in play from one that can
  // simply vanish.
  const ahead = await createTournament({ status: 'registration' })
  await register(ahead, [{ player_id: boris }])
  await eliminate(id, anna, boris)
  await kit.clients.admin.rpc('remove_players', { p_player_ids: [anna, boris] }).throwOnError()
  const stacks = async () => (await entriesOf(id)).map(({ player, chips }) => [player.name, chips])
  expect(await stacks()).toEqual([
    ['Удалённый игрок', 0],
    ['Удалённый игрок', 1500],
    ['Вера', 1500],
  ])

  // The device still uses the id of the deleted player. The elimination has to find his entry, or
  // his 1500 chips would never reach Vera.
  const payload = { p_tournament_id: id, p_player_id: boris, p_knocker_id: vera }
  const { data } = await kit.clients.admin.rpc('send_waiting_changes', {
    p_changes: [{ id: randomUUID(), action: 'eliminate_player', payload }],
  })
  expect(data).toMatchObject([{ message: null }])
  expect((await stacks())[2]).toEqual(['Вера', 3000])
  // Where he had yet to come there is nobody, and a list that was open brings nobody there.
  expect(await entriesOf(ahead)).toEqual([])
  // The refusal may stand with the person or with the whole call, so both are looked at.
  const answer = await register(ahead, [{ player_id: boris }])
  expect(answer.data?.[0]?.error ?? answer.error?.message).toContain('Этот игрок удалён')
})

it('leaves others what they have won by players whose entries were removed before they were deleted', async () => {
  const { id, entries } = await play(['Анна', 'Борис', 'Вера'], { tournament_format: 'knockout' })
  const [anna, boris, vera] = entries
  await eliminate(id, anna?.player_id, boris?.player_id)
  await kit.clients.admin.rpc('remove_entries', { p_tournament_id: id, p_entry_ids: [String(anna?.id)] })
  // Written directly, to have a head that Vera has claimed beside the knockout that Boris has
  // made, both of the same removed player.
  await kit.database.run(
    `insert into tournament_bounty_targets (tournament_id, player_id, bounty_rps, is_active, claimed_by) values ($1, $2, 40, false, $3)`,
    [id, anna?.player_id, vera?.player_id],
  )
  await kit.clients.admin.rpc('remove_players', { p_player_ids: [String(anna?.player_id)] }).throwOnError()
  const { rows } = await kit.database.run(
    `select eliminator_id as by from knockouts where tournament_id = $1
      union all select claimed_by from tournament_bounty_targets where tournament_id = $1`,
    [id],
  )
  // What is checked is who won: deleting the loser must not carry off the winners' rows.
  expect(rows).toEqual([{ by: boris?.player_id }, { by: vera?.player_id }])
})

it('gives whoever comes in while the others play a seat, where the fewest sit', async () => {
  const names = ['Анна', 'Борис', 'Вера', 'Глеб', 'Дина']
  const { id, entries } = await play(names, { players_per_table: 3, max_players: 5 })
  const [anna, boris, vera, gleb, dina] = entries
  const setSeat = (entry: (typeof entries)[number] | undefined, seat: number) =>
    kit.database.run('update tournament_registrations set seat_number = $2 where id = $1', [entry?.id, seat])
  // With three to a table, seats 1 to 3 fill the first table and seat 4 opens the second. Set one
  // by one, this leaves 5 and 6 free at the table with the fewest players.
  for (const [index, entry] of [anna, boris, vera, gleb].entries()) await setSeat(entry, index + 1)
  const seatsOf = async () => (await entriesOf(id)).map((entry) => entry.seat_number)

  // Somebody else has sat down on the seat that the screen drew.
  const comeIn = (seat_number: number) =>
    change(id, [{ id: dina?.id, seen: {}, changes: { status: 'playing', seat_number } }])
  // Seat 4 is asked for but taken by Gleb, so the backend chooses 5 or 6 and tells which. None of
  // the others is moved.
  const [answer] = (await comeIn(4)).data ?? []
  expect([5, 6]).toContain(answer?.seat)
  expect(await seatsOf()).toEqual([1, 2, 3, 4, answer?.seat])

  // Whoever is accepted from the queue may not be in the hall yet.
  await kit.database.run('insert into tournament_queue (tournament_id, player_id) values ($1, $2)', [
    id,
    kit.players.player,
  ])
  const { data } = await kit.clients.admin
    .from('tournament_queue')
    .select('id')
    .eq('tournament_id', id)
    .single()
  // All five places are taken, so the acceptance has to bring one more place along.
  expect(
    (await kit.clients.admin.rpc('accept_from_queue', { p_entry_id: data?.id ?? '', p_more_places: 1 }))
      .error,
  ).toBeNull()
  expect((await entriesOf(id))[5]).toMatchObject({ status: 'registered', seat_number: null })
  // Lifts the limit for the two who follow. Only the one marked as playing gets a seat, the last
  // of 5 and 6; the other one waits without.
  await kit.database.run('update tournaments set max_players = 0 where id = $1', [id])
  const latecomers = [{ name: 'Егор', is_playing: true }, { name: 'Жанна' }]
  expect((await register(id, latecomers)).data).toMatchObject([{ seat: expect.any(Number) }, { error: null }])
  const seats = await seatsOf()
  expect([answer?.seat, seats[6]].sort()).toEqual([5, 6])
  expect(seats[7]).toBeNull()
})

it('takes a re-entry and a return back as if they had not been: place, time, stacks, one bounty and the request', async () => {
  const { id, entries } = await play(['Анна', 'Борис', 'Вера', 'Глеб'], {
    tournament_format: 'knockout',
    knockout_bounty: 50,
  })
  const [anna = '', boris = '', vera = ''] = entries.map((entry) => entry.player_id)
  // Everything that an undo must restore: the knockouts in a fixed order and, for each entry, its
  // state, stack, place, time and request. Comparing two pictures catches any trace left behind.
  const picture = async () => {
    const { data } = await kit.clients.visitor
      .from('knockouts')
      .select('eliminator_id, eliminated_id, bounty_rps')
      .eq('tournament_id', id)
      .order('eliminated_id')
    const stored = await entriesOf(id)
    return [
      data,
      stored.map(({ status, chips, reentries, final_position, eliminated_at, pending_reentry }) => {
        return { status, chips, reentries, final_position, eliminated_at, pending_reentry }
      }),
    ]
  }
  // Buys a re-entry for Anna without a condition on what was seen, and clears her open request
  // along with it.
  const reenter = (reentries: number, gained: number) =>
    change(id, [
      {
        id: entries[0]?.id,
        seen: {},
        changes: { status: 'playing', reentries, pending_reentry: false },
        gained,
      },
    ])
  await eliminate(id, anna, vera)
  await eliminate(id, boris, vera)
  await kit.database.run(
    'update tournament_registrations set pending_reentry = true, pending_reentry_at = now() where id = $1',
    [entries[0]?.id],
  )
  const before = await picture()
  // Kept because the time is needed once more, when she is put out again as of then.
  const p_gone_at = (await entriesOf(id))[0]?.eliminated_at ?? undefined

  // The wrong one bought back in, and somebody went out before it was noticed.
  await reenter(1, 1000)
  // Vera goes out while Anna is wrongly in play and is brought back, so chips have moved in
  // between. Taking back the re-entry must still end in the first stacks.
  await eliminate(id, vera)
  await kit.clients.admin.rpc('restore_player', { p_tournament_id: id, p_player_id: vera })
  await change(id, [
    { id: entries[0]?.id, seen: {}, changes: { reentries: 0, pending_reentry: true }, gained: -1000 },
  ])
  expect(await picture()).toEqual(before)

  // The wrong one was brought back, and is put out again.
  await kit.clients.admin.rpc('restore_player', { p_tournament_id: id, p_player_id: anna })
  // No knocker is named, but the old time is. The equal picture below includes Vera's knockout of
  // Anna, so that comes back as well.
  await kit.clients.admin.rpc('eliminate_player', { p_tournament_id: id, p_player_id: anna, p_gone_at })
  expect(await picture()).toEqual(before)
})

it('puts somebody out again as of then when another one had knocked him out: no place moves, and the bounty is the other one’s', async () => {
  const { id, entries } = await play(['Анна', 'Борис', 'Вера', 'Глеб', 'Дина'], {
    tournament_format: 'knockout',
  })
  const [anna = '', boris = '', vera = '', gleb] = entries.map((entry) => entry.player_id)
  await eliminate(id, anna, gleb)
  await eliminate(id, boris, gleb)
  const before = await entriesOf(id)
  const restore = () =>
    kit.clients.admin.rpc('restore_player', { p_tournament_id: id, p_player_id: anna }).throwOnError()
  await restore()
  // At first she goes out as of now, which is undone as well.
  await eliminate(id, anna, vera)
  await restore()
  const back = (await entriesOf(id))[0]
  // The time of the first exit survives the second one, which was undone. It is the time to send
  // when she is put out as of then.
  expect(back).toMatchObject({ was_out_at: before[0]?.eliminated_at, back_at: expect.any(String) })
  const again = { p_player_id: anna, p_knocker_id: vera, p_gone_at: back?.was_out_at ?? '' }
  await kit.clients.admin.rpc('eliminate_player', { p_tournament_id: id, ...again }).throwOnError()
  // Blanks the three times that the detour has to change, so that all other columns can be
  // compared as they are.
  const withoutTimes = (shown: typeof before) =>
    shown.map((entry) => ({ ...entry, updated_at: '', was_out_at: '', back_at: '' }))
  expect(withoutTimes(await entriesOf(id))).toEqual(withoutTimes(before))
  const { data } = await kit.clients.visitor
    .from('knockouts')
    .select('eliminated_id, eliminator_id')
    .eq('tournament_id', id)
    .order('created_at')
  // Anna went out before Boris, yet her knockout comes last: it was recorded anew, with Vera as
  // the winner instead of Gleb.
  expect(data).toEqual([
    { eliminated_id: boris, eliminator_id: gleb },
    { eliminated_id: anna, eliminator_id: vera },
  ])
})

it('takes a director whom a colleague has entered for a player when he says that he doesn’t play', async () => {
  const { id } = await play(['Анна'])
  const own = { tournament_id: id, player_id: kit.players.owner }
  await kit.clients.service
    .from('tournament_registrations')
    .insert({ ...own, status: 'playing', chips: 1000, sold_chips: 1000 } as never)
    .throwOnError()
  // The account gets the role of a director, since the test is about one who also has an entry as
  // a player.
  await kit.database.run(
    `insert into user_roles (user_id, role) values ($1, 'admin') on conflict do nothing`,
    [kit.accounts.owner],
  )
  // Tells the procedure what he was shown when he was asked: whether he counted as playing or not.
  const leave = (p_plays: boolean) =>
    kit.clients.owner.rpc('remove_tournament_registration', {
      p_tournament_id: id,
      p_player_id: kit.players.owner,
      p_plays,
    })
  // He was asked before somebody confirmed him.
  expect((await leave(false)).error).toMatchObject({
    code: 'PT409',
    message: expect.stringContaining('вы пришли'),
  })
  // Now he knows that he is in play. He stays in the list as eliminated, and his 1000 chips go to
  // Anna, who has 2000.
  await leave(true).throwOnError()
  expect((await entriesOf(id)).map(({ status, chips }) => [status, chips])).toEqual([
    ['playing', 2000],
    ['eliminated', 0],
  ])
})

describe('a device that was cut off', () => {
  it('sends a change again that has arrived, and it is done once', async () => {
    const { id, entries } = await play(['Анна', 'Борис', 'Вера', 'Глеб'])
    const [anna, boris] = entries
    // Calling through the client keeps its `this`, which a bare reference to the method would
    // lose.
    const rpc: typeof kit.clients.admin.rpc = (...call) => kit.clients.admin.rpc(...call)
    // The order counts: Anna has to be out before she can buy back in. Each function takes the key
    // from outside, so the same request can be sent twice.
    const tries = [
      (p_key: string) =>
        rpc('eliminate_player', { p_tournament_id: id, p_player_id: anna?.player_id ?? '', p_key }),
      (p_key: string) => {
        const buysBackIn = {
          id: anna?.id,
          seen: { reentries: 0 },
          changes: { status: 'playing', reentries: 1 },
          gained: 500,
        }
        return rpc('change_entries', { p_tournament_id: id, p_changes: [buysBackIn] as Json[], p_key })
      },
      (p_key: string) =>
        rpc('move_player_seat', {
          p_tournament_id: id,
          p_player_id: boris?.player_id ?? '',
          p_seat_number: 3,
          p_from_seat: 0,
          p_key,
        }),
    ]
    for (const send of tries) {
      const key = randomUUID()
      // Both copies run at once with one key. The second has to get the whole answer of the first,
      // not an error about work already done.
      const [first, second] = await Promise.all([send(key), send(key)])
      expect([first.error, second]).toEqual([null, first])
    }
    // A change done twice would show here as two re-entries or 1000 chips.
    expect((await entriesOf(id))[0]).toMatchObject({ status: 'playing', reentries: 1, chips: 500 })
    expect((await entriesOf(id))[1]).toMatchObject({ seat_number: 3 })
  })

  it('tells late who went out early: the places follow from when it happened', async () => {
    const { id, entries } = await play(['Анна', 'Борис', 'Вера', 'Глеб'])
    const [anna = '', boris = ''] = entries.map((entry) => entry.player_id)
    const early = new Date(Date.now() - 600_000).toISOString()
    // Dates the exit ten minutes back and says how many re-entries the player had then, which
    // tells the backend which of his lives has ended.
    const tellLate = (p_player_id: string, p_reentries: number) =>
      kit.clients.admin.rpc('eliminate_player', {
        p_tournament_id: id,
        p_player_id,
        p_reentries,
        p_gone_at: early,
      })
    await eliminate(id, boris)
    // Boris went out first as far as the backend knew and had the fourth place. Anna's earlier
    // time gives her the fourth and moves him to the third.
    expect((await tellLate(anna, 0)).data).toBe(4)
    expect((await entriesOf(id)).map((entry) => entry.final_position)).toEqual([4, 3, null, null])

    // Vera has bought back in since: her second life is not over.
    await change(id, [{ id: entries[2]?.id, seen: {}, changes: { reentries: 1 } }])
    // The message speaks of a life with no re-entries, while Vera has one by now, so it must not
    // put her out.
    expect((await tellLate(entries[2]?.player_id ?? '', 0)).error?.message).toBe('Игрок успел войти снова')
  })
})

describe('what a device has sold without a connection to somebody who is out by now', () => {
  // A sale as the device saw it: the player in play and nothing bought yet. `made_at` says when it
  // happened, which decides how it counts if he has gone out meanwhile.
  const sell = (sold: object, made_at: string, knocker_id?: string) => ({
    seen: { status: 'playing', reentries: 0, additional_sets: 0 },
    changes: sold,
    gained: 600,
    made_at,
    knocker_id,
  })
  // Shows each entry as its stack, what it has bought and its place.
  const stacksOf = async (id: string) =>
    (await entriesOf(id)).map(({ chips, reentries, additional_sets, final_position }) => [
      chips,
      reentries + additional_sets,
      final_position,
    ])

  it('counts where it was before, with its chips and knockout, and is undone like the rest', async () => {
    const { id, entries } = await play(['Анна', 'Борис', 'Вера'], { tournament_format: 'knockout' })
    const [anna, boris, vera] = entries
    const before = new Date().toISOString()
    await eliminate(id, anna?.player_id, boris?.player_id)
    const sale = { id: anna?.id, ...sell({ reentries: 1 }, before, vera?.player_id) }
    // Without the time of sale it is taken as of now, and somebody who is out can't buy.
    expect((await change(id, [{ ...sale, made_at: undefined }])).error?.message).toBe('Игрок уже выбыл')
    expect((await change(id, [sale])).error).toBeNull()
    // Her 600 belonged to the stack she lost, so they go to the two others, 300 each on top of
    // 1500. She stays out in third place with one purchase.
    expect(await stacksOf(id)).toEqual([
      [0, 1, 3],
      [1800, 0, null],
      [1800, 0, null],
    ])
    const { data } = await kit.clients.visitor
      .from('knockouts')
      .select('eliminator_id')
      .eq('tournament_id', id)
    expect(data).toHaveLength(2)
    // The restored stack includes the late sale: 1000 and 600 come back to Anna, and the others
    // are at 1000 again.
    await kit.clients.admin.rpc('restore_player', { p_tournament_id: id, p_player_id: anna?.player_id ?? '' })
    expect(await stacksOf(id)).toEqual([
      [1600, 1, null],
      [1000, 0, null],
      [1000, 0, null],
    ])
  })

  it('brings him back where he had bought a re-entry since, and sells him nothing else', async () => {
    const { id, entries } = await play(['Анна', 'Борис', 'Вера'], { tournament_format: 'knockout' })
    const [anna, boris] = entries
    await eliminate(id, anna?.player_id, boris?.player_id)
    const later = () => new Date().toISOString()
    // Dated after the exit, so it is refused while he is out. The same object is sent again at the
    // end, when the re-entry has brought him back.
    const addOn = { id: anna?.id, ...sell({ additional_sets: 1 }, later()) }
    expect((await change(id, [addOn])).error?.message).toBe('Игрок уже выбыл')
    await change(id, [{ id: anna?.id, ...sell({ reentries: 1 }, later(), boris?.player_id) }])
    // This re-entry was bought after the exit, so its 600 chips are his new stack, and the others
    // keep the 500 each that they won.
    expect(await stacksOf(id)).toEqual([
      [600, 1, null],
      [1500, 0, null],
      [1500, 0, null],
    ])
    // The elimination and the re-entry name the same knocker for the same exit, so they make one
    // knockout together.
    const { data } = await kit.clients.visitor.from('knockouts').select('id').eq('tournament_id', id)
    expect(data).toHaveLength(1)
    // He had bought an add-on as well, before all that.
    expect((await change(id, [addOn])).error).toBeNull()
  })
})

describe('registering people', () => {
  it('knows who is meant, and stops at the last free place', async () => {
    // Two namesakes make a name ambiguous. The other name has a percent sign and quotes, which a
    // search by pattern or a filter could read as syntax.
    await kit.database.run(`insert into players (name) values ('Тёзка'), ('Тёзка'), ('100% "Удача"')`)
    const id = await createTournament({ max_players: 3 })
    const names = ['100% "Удача"', 'Тёзка', 'Новый', 'Новый', 'Третий', 'Лишний']
    const { data } = await register(
      id,
      names.map((name) => ({ name, chips: 1500 })),
    )
    // The ambiguous name and the repeated one take no place, so the fifth name gets the third and
    // last, and the sixth is turned away.
    expect(data?.map(({ error }) => error)).toEqual([
      null,
      'Several have this name',
      null,
      'Already registered',
      null,
      'Tournament is full',
    ])
    expect((await entriesOf(id)).map((entry) => [entry.player.name, entry.chips])).toEqual([
      ['100% "Удача"', 1500],
      ['Новый', 1500],
      ['Третий', 1500],
    ])
    const count = async (name: string) =>
      (await kit.clients.visitor.from('players').select('id').eq('name', name)).data?.length
    // Counted over the whole table, so no other test here may use these names. The one turned away
    // for lack of room has left no player behind.
    expect(await Promise.all(['100% "Удача"', 'Тёзка', 'Новый', 'Лишний'].map(count))).toEqual([1, 2, 1, 0])

    // Nobody is turned away for a number: the director raises it along with entering him, and both are undone together.
    const limit = async () =>
      (await kit.clients.visitor.from('tournaments').select('max_players').eq('id', id).single()).data
        ?.max_players
    const raised = { p_tournament_id: id, p_people: [{ name: 'Лишний' }], p_more_places: 1 }
    expect((await kit.clients.admin.rpc('register_players', raised)).data).toMatchObject([{ error: null }])
    expect(await limit()).toBe(4)
    // He is entered already, so nobody comes in and the limit must stay at 4 instead of growing
    // with each repeat.
    await kit.clients.admin.rpc('register_players', raised)
    expect(await limit()).toBe(4)
    const p_entry_ids = (await entriesOf(id)).slice(3).map((entry) => entry.id)
    // Removes the fourth entry and takes its extra place back in the same call, which brings the
    // limit from 4 to 3.
    await kit.clients.admin.rpc('remove_entries', { p_tournament_id: id, p_entry_ids, p_more_places: -1 })
    expect([await limit(), (await entriesOf(id)).length]).toEqual([3, 3])
  })

  it('makes one player of a name that two directors enter at once', async () => {
    const id = await createTournament({ max_players: 0 })
    const answers = await Promise.all([register(id, [{ name: 'Гость' }]), register(id, [{ name: 'Гость' }])])
    // Which call comes first is open. Sorted as text, the message stands before null.
    expect(answers.map(({ data }) => data?.[0]?.error).sort()).toEqual(['Already registered', null])
  })

  it('ends with the tournament: its pool and places stand', async () => {
    const id = await createTournament({ max_players: 0, status: 'finished' })
    expect((await register(id, [{ name: 'Опоздавший' }])).error?.message).toBe('Турнир уже завершён')
    expect(await entriesOf(id)).toEqual([])
  })
})
