/*
 * Checks what somebody without a lasting address of his own may do. A guest makes the same
 * attempts twice, before and after he gives an address, and the codes of the errors are compared.
 * The second test does the like for an account that came through a club's own bot, which may join
 * that club and no other. In both, a bonus for everybody shows who gets diamonds.
 */
import { randomUUID } from 'node:crypto'
import { afterAll, expect, it } from 'vitest'
import { startTestBackend } from '../../server/testing.ts'

const { clients, database, close } = await startTestBackend()
afterAll(close)

it('keeps for people with an address what is free or has a limit, and tells a guest the way to it', async () => {
  const guest = clients.visitor
  await guest.auth.signInAnonymously({ options: { data: { display_name: 'Гость' } } })
  const made = await guest.rpc('create_player_safe', { p_name: 'Гость' })
  const p_player_id = String((made.data?.player as { id: string } | null)?.id)
  // Entry costs nothing in any of them. `rewards` comes last in the object, so it replaces the
  // defaults, and what can be won is the only difference.
  const open = async (rewards: object) => {
    const { data } = await clients.admin.rpc('create_online_tournament', {
      p_tournament: { name: 'Сателлит', buy_in: 0, tickets_for_top: 0, ...rewards },
      p_levels: [{ level: 1, small_blind: 10, big_blind: 20, duration: 600 }],
    })
    return data ?? ''
  }
  const [free, satellite, guaranteed] = [
    await open({}),
    await open({ tickets_for_top: 1 }),
    await open({ guaranteed_prize_pool: 50_000 }),
  ]
  const club = await database.foundClub()
  await database.run('update clans set is_public = true')
  const evening = await database.insert(
    `insert into tournaments (clan_id, name, start_time, is_published) values ($1, 'Вечерний', now() + interval '1 day', true)`,
    [club],
  )
  const enter = (p_tournament_id: string) =>
    guest.rpc('enter_online_tournament', { p_tournament_id, p_player_id })
  // Functions, because the same attempts are made again once the guest has an address.
  const steps = {
    'a club': () => guest.rpc('join_club', { p_clan_id: club }),
    free: () => enter(free),
    satellite: () => enter(satellite),
    guaranteed: () => enter(guaranteed),
    'a club’s evening': () =>
      guest.rpc('register_tournament_safe', { p_tournament_id: evening, p_player_id }),
    'its queue': () =>
      guest.from('tournament_queue').insert({ tournament_id: evening, player_id: p_player_id }),
  }
  const tryAll = async () => {
    const outcomes: Record<string, string | undefined> = {}
    for (const [name, step] of Object.entries(steps)) outcomes[name] = (await step()).error?.code
    return outcomes
  }
  // PostgREST turns the code PT426 into the HTTP status 426, «Upgrade Required», by which a client
  // can tell this refusal from others.
  expect(await tryAll()).toEqual({
    'a club': 'PT426',
    free: undefined,
    satellite: 'PT426',
    guaranteed: 'PT426',
    'a club’s evening': 'PT426',
    'its queue': 'PT426',
  })
  const bonus = () => clients.admin.rpc('grant_diamond_bonus', { p_amount: 50 })
  const balance = async () =>
    (await guest.from('diamond_wallets').select('balance').maybeSingle()).data?.balance
  // The guest is passed over without being counted as refused, and he gets no wallet at all rather
  // than an empty one.
  expect((await bonus()).data?.refused).toBe(0)
  expect(await balance()).toBeUndefined()

  await guest.auth.updateUser({ email: 'guest@test.local', password: 'long-password' })
  // The token says whether its owner is anonymous, and it keeps saying so until a new one is
  // issued.
  await guest.auth.refreshSession()
  // He is in the free tournament already, so this also shows that entering again is no error.
  expect(Object.values(await tryAll())).toEqual(Array(6).fill(undefined))
  await bonus()
  // The bonus from before isn't made up for: 50, not 100.
  expect(await balance()).toBe(50)
})

it('knows whom a club’s own bot has brought in that club alone', async () => {
  const clubs = [await database.foundClub('С ботом'), await database.foundClub('Другой')]
  const account = randomUUID()
  // The domain of the address holds the id of the first club, which is how the account is bound to
  // it.
  await database.run('insert into auth.users (id, email) values ($1, $2)', [
    account,
    `telegram_1@bot5.${clubs[0]}.accounts.tavrello.invalid`,
  ])
  const player = await database.insert(`insert into players (name, user_id) values ('Вера', $1)`, [account])
  const join = (club?: string) => database.as(account, 'select join_club($1)', [club])
  await join(clubs[0])
  await expect(join(clubs[1])).rejects.toMatchObject({ code: 'PT426' })
  await clients.admin.rpc('grant_diamond_bonus', { p_amount: 50 })
  // A select without columns still gives a row per wallet, so no rows means no wallet.
  const wallets = await database.run('select from diamond_wallets where player_id = $1', [player])
  expect(wallets.rows).toEqual([])
})
