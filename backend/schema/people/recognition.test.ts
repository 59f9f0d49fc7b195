/*
 * Tests how the names and contacts that a club types are matched with people, and how what clubs
 * have noted of somebody passes to his account. find_players tells who fits, add_club_player notes
 * a person, and create_player_safe, called as the service, signs an account in. Notes are joined
 * to an account when it signs in, when it proves a contact or when a club types the contact later;
 * where the match isn't certain, find_other_selves asks instead. The database is shared, so
 * several tests take random addresses or delete what would disturb the next case.
 */
import { randomUUID } from 'node:crypto'
import { afterAll, expect, it } from 'vitest'
import type { Json } from '../../../src/core/backend/database.types.ts'
import { startTestBackend } from '../../server/testing.ts'

const { clients, database, close } = await startTestBackend()
afterAll(close)

const club = await database.foundClub()

/**
 * Apart from isMember and card, which add takes out, the names of the fields are columns of
 * players and go into the SQL as they stand.
 */
interface Sample {
  name: string
  email?: string
  phone?: string
  telegram?: string
  telegram_username?: string
  user_id?: string
  /** Who has noted him. */
  clan_id?: string
  isMember?: boolean
  /** What the club keeps about him itself. */
  card?: string
}

/**
 * From a player's id to a word for him, so that a failed case shows who was found rather than ids.
 */
const marks = new Map<string, string>()

async function add(mark: string, { isMember, card, ...player }: Sample) {
  // The keys become the list of columns, joined by commas in the template, and the values follow
  // in the same order. For a name and a clan_id this gives (name,clan_id) values ($1,$2).
  const columns = Object.keys(player)
  const id = await database.insert(
    `insert into players (${columns}) values (${columns.map((_, at) => `$${at + 1}`)})`,
    Object.values(player),
  )
  marks.set(id, mark)
  if (isMember)
    await database.run('insert into clan_members (clan_id, player_id) values ($1, $2)', [club, id])
  // The club's own card may hold another number than the player's row. The queen has 79160000001
  // in the one and 79160000002 in the other, and has to be found by the card's as well.
  if (card)
    await database.run('insert into club_contacts (clan_id, player_id, phone) values ($1, $2, $3)', [
      club,
      id,
      card,
    ])
}

/**
 * An address that isn't confirmed has null for its date, which makes it a mere claim. A phone that
 * is given counts as confirmed.
 */
const addAccount = (email: string, isConfirmed: boolean, phone?: string) =>
  database.insert(
    `insert into auth.users (email, email_confirmed_at, phone, phone_confirmed_at)
      values ($1, case when $2::boolean then now() end, $3, case when $3::text is not null then now() end)`,
    [email, isConfirmed, phone],
  )
/**
 * Somebody with a proven account whom the club itself hasn't noted.
 */
const elsewhere = async (name: string, email: string, phone?: string) => ({
  name,
  phone,
  user_id: await addAccount(email, true, phone),
})

// Three of one name: noted by the club, signed up without it, and both. The bare name has to bring
// the first and the third, since the club's own people come before strangers.
await add('own shark', { name: 'Акула', isMember: true })
await add('shark who signed up', {
  name: 'Акула',
  email: 'shark@mail.ru',
  user_id: await addAccount('shark@mail.ru', true),
})
await add('shark who joined', { name: 'Акула', isMember: true, user_id: await addAccount('x@mail.ru', true) })
await add('baron elsewhere', await elsewhere('Барон', 'baron@x.ru', '79161234567'))
await add('own queen', { name: 'Дама', phone: '79160000001', isMember: true, card: '79160000002' })
await add('ivan 1', await elsewhere('Иван', 'ivan1@x.ru'))
await add('ivan 2', await elsewhere('Иван', 'ivan2@x.ru'))
// These two differ in their capitals alone, so the name by itself has to bring both.
await add('anna in capitals', await elsewhere('АННА', 'anna1@x.ru'))
await add('anna', await elsewhere('Анна', 'anna2@x.ru'))
await add('a bot’s number', { name: 'Номер', telegram: '123456789', clan_id: club })
await add('dina, who has left', { name: 'Дина', telegram_username: 'Dina_TD', clan_id: club })
// Noted by another club and without an account: neither his name nor his number may bring him up
// in this one.
await add('noted by others', {
  name: 'Чужой',
  phone: '79160000007',
  clan_id: await database.foundClub('Чужой клуб'),
})
await add('only said so', {
  name: 'Самозванец',
  email: 'boss@club.ru',
  user_id: await addAccount('boss@club.ru', false),
})
// Two spaces, ё and an address made from the name. «артем елкин» has to find him, the made-up
// address must not.
await add('entered by name', {
  name: 'Артём  Ёлкин',
  email: 'артём.ёлкин@players.tavrello.invalid',
  clan_id: club,
})
// Gets no mark, since he must not be found. If he were, he would show up as undefined.
await database.run(`insert into players (name, bot_kind) values ('Робот', 'test')`)
// One phone for two. With a name it points to one of them, alone it points to both.
for (const name of ['Муж', 'Жена']) await add(name, { name, phone: '79160000011', clan_id: club })

const typedLater = { name: 'Поздний', phone: '79160000005' }

/** Who fits: nobody is a new player, and of several somebody has to say which. */
it.each<[about: string, person: Json, ...marks: string[]]>([
  ['own people before a stranger of their name', { name: 'Акула' }, 'own shark', 'shark who joined'],
  [
    'own people also with a new contact',
    { name: 'акула', phone: '79160000003' },
    'own shark',
    'shark who joined',
  ],
  [
    'a proven address, whatever the name',
    { name: 'Новый', email: '\u200b Shark@mail.ru' },
    'shark who signed up',
  ],
  ['somebody else of that name', { name: 'Барон', phone: '79169999999' }],
  ['a contact of another kind is another one, too', { name: 'Барон', email: 'baron@mail.ru' }],
  ['a number in another form', { name: 'Барон Т.', phone: '+7 916 123 45 67' }, 'baron elsewhere'],
  ['nobody by a number alone that has quite another name', { name: 'Новый', phone: '+7 916 123 45 67' }],
  [
    'by their name whose number is a husband’s',
    { name: 'Акула', phone: '+7 916 123 45 67' },
    'own shark',
    'shark who joined',
  ],
  ['a name without contacts', { name: 'барон' }, 'baron elsewhere'],
  [
    'that dashes and words are no contacts',
    { name: 'барон', telegram_username: '-', phone: 'нет', email: '—' },
    'baron elsewhere',
  ],
  [
    'an account’s number in place of its name',
    { name: 'Новый', telegram_username: '123456789' },
    'a bot’s number',
  ],
  ['each of a couple with one phone', { name: 'жена', phone: '8 916 000-00-11' }, 'Жена'],
  ['both by their number alone', { phone: '8 916 000-00-11' }, 'Муж', 'Жена'],
  ['too short for a number', { name: 'Новый', phone: '234567' }],
  ['what the club itself wrote down', { name: 'Дама К.', phone: '8 916 000-00-02' }, 'own queen'],
  ['own people of one name but other numbers', { name: 'Дама', phone: '79160000009' }],
  ['several namesakes elsewhere', { name: 'Иван' }, 'ivan 1', 'ivan 2'],
  ['nobody by his capitals', { name: 'Анна' }, 'anna in capitals', 'anna'],
  ['whom it has noted itself, though he has left', { name: 'Дина' }, 'dina, who has left'],
  ['nobody whom another club has noted', { name: 'Чужой' }],
  ['nobody by what another club has typed', { name: 'Чужой', phone: '79160000007' }],
  ['a Telegram name typed for an account', { name: 'Новый', telegram: '@dina_td' }, 'dina, who has left'],
  ['an address that was never confirmed', { name: 'Самозванец', email: 'boss@club.ru' }],
  ['an address that the system made up', { name: 'Новый', email: 'артём.ёлкин@players.tavrello.invalid' }],
  [
    'who was entered by his name, now with a number',
    { name: 'артем елкин', phone: '79160000004' },
    'entered by name',
  ],
  [
    'a Telegram name before a number, and a number before the name',
    { name: 'Анна', telegram_username: ' @DINA_td', phone: '79160000001' },
    'dina, who has left',
  ],
  ['nobody', { name: ' ' }],
  ['bots', { name: 'Робот' }],
])('knows %s', async (_, person, ...expected) => {
  // One person is asked about at a time, so the answer is a list with one list in it.
  const { data } = await clients.owner.rpc('find_players', { p_clan_id: club, p_people: [person] })
  const [found = []] = data as { id: string; fits: boolean }[][]
  // Others in the list are there without fitting. No expected mark means that the typed person is
  // new. For example, «Барон Т.» with +7 916 123 45 67 comes to 79161234567, the baron's number,
  // and the name agrees, so he fits; the same number under «Новый» fits nobody.
  expect(found.filter(({ fits }) => fits).map(({ id }) => marks.get(id))).toEqual(expected)
})

/** What somebody has who signs up with this address, before and after he opens the letter. */
async function signUp(name: string, email: string) {
  const account = await addAccount(email, false)
  // Signs in and reads the active offers of the player that comes back. The second sign-in of the
  // same account has to give the same player.
  const look = async () => {
    const { data } = await clients.service.rpc('create_player_safe', {
      p_name: name,
      p_email: email,
      p_user_id: account,
    })
    const player = String((data?.player as { id: string } | null)?.id)
    const { rows } = await database.run('select role from club_staff where player_id = $1 and is_active', [
      player,
    ])
    return { player, offers: rows.map(({ role }) => role) }
  }
  const before = await look()
  // Nothing else lies between the two looks, so a difference comes from the proof.
  await database.run('update auth.users set email_confirmed_at = now() where id = $1', [account])
  return [before, await look()] as const
}

it('gives a person whom a club has named for its staff his offer once he has proven who he is', async () => {
  const name = async (email: string) => {
    const player = await database.insert(`insert into players (name, email) values ('Директор', $1)`, [email])
    await database.run('insert into clan_members (clan_id, player_id) values ($1, $2)', [club, player])
    await database.run(`insert into club_staff (clan_id, player_id, role) values ($1, $2, 'admin')`, [
      club,
      player,
    ])
    // Makes it an offer without an answer, whatever the insert has filled in.
    await database.run('update club_staff set accepted_at = null where player_id = $1', [player])
    return player
  }
  const typed = await name('td@club.ru')
  const [before, after] = await signUp('Директор', 'td@club.ru')
  expect(before.offers).toEqual([])
  // The player keeps his id through the proof, and the offer comes to him from the one whom the
  // club had typed.
  expect(after).toEqual({ player: before.player, offers: ['admin'] })
  // The id that the club knew leads on to the player who has taken its place, so old references
  // still arrive.
  const { data } = await clients.visitor.rpc('get_present_player', { p_player_id: typed })
  expect(data).toBe(before.player)
})

it.each([
  ['in the roster', () => clients.owner.rpc('add_club_player', { p_clan_id: club, p_person: typedLater })],
  [
    'at the door',
    async () =>
      clients.owner.rpc('register_players', {
        p_tournament_id: await database.insert(
          `insert into tournaments (clan_id, name, start_time) values ($1, 'Вечерний', now())`,
          [club],
        ),
        p_people: [typedLater],
      }),
  ],
])('knows whom a club entered by name when he signs in with what it typed %s later', async (_, type) => {
  // The name comes alone at first. The contact follows in the roster or at the door, depending on
  // the case.
  const { data } = await clients.owner.rpc('add_club_player', {
    p_clan_id: club,
    p_person: { name: 'Поздний' },
  })
  const { player_id } = data as { player_id: string }
  expect((await type()).error).toBeNull()
  // The phone has to land on the player who is there already. A second «Поздний» would leave this
  // one without it.
  const known = await clients.owner.from('player_contacts').select('phone').eq('id', player_id).single()
  expect(known.data).toEqual({ phone: typedLater.phone })
  const account = await database.insert(
    'insert into auth.users (phone, phone_confirmed_at) values ($1, now())',
    [typedLater.phone],
  )
  const made = await clients.service.rpc('create_player_safe', { p_name: 'Anna Pozdny', p_user_id: account })
  const { id, name } = (made.data?.player ?? {}) as { id: string; name: string }
  // Pozdny is «Поздний» in Latin letters, so the name agrees with the number and the note goes to
  // him without a question. He keeps the name that he gave.
  const present = await clients.visitor.rpc('get_present_player', { p_player_id: player_id })
  expect([present.data, name]).toEqual([id, 'Anna Pozdny'])
  // The other case runs with the same name and number and needs both free.
  await database.run('delete from players where id = $1', [id])
  await database.run('delete from auth.users where id = $1', [account])
})

it('takes a corrected number in the place of the mistyped one', async () => {
  const type = async (person: { [field: string]: Json }) => {
    const { data } = await clients.owner.rpc('add_club_player', { p_clan_id: club, p_person: person })
    return (data as { player_id: string }).player_id
  }
  // Without an id this enters somebody new. With the id, as in the next call, it changes him.
  const player_id = await type({ name: 'Описка', phone: '79167770001' })
  await type({ player_id, phone: '79167770002' })
  const known = await clients.owner.from('player_contacts').select('phone').eq('id', player_id).single()
  expect(known.data).toEqual({ phone: '79167770002' })
  const find = async (phone: string) => {
    const { rows } = await database.run(`select id from app.find_people($1, null, true)`, [
      JSON.stringify({ phone }),
    ])
    return rows
  }
  // The mistyped number must lead to nobody. If it stayed beside the new one, its real holder
  // would be taken for this player.
  expect([await find('79167770001'), await find('79167770002')]).toEqual([[], [{ id: player_id }]])
})

/** A regular, as her club has noted her: with what she had won before, and an evening since. */
async function note(contacts: object) {
  // The contacts come last and may override the other fields. A rating of 1500 after 20 games is
  // what the club brings from before.
  const person = { name: 'Вера (должна 500)', rating: 1500, games: 20, ...contacts }
  const { data } = await clients.owner.rpc('add_club_player', { p_clan_id: club, p_person: person })
  const { player_id } = data as { player_id: string }
  // One evening of +30 on top: after the recount there are 1500 + 30 = 1530 and 20 + 1 = 21 games,
  // the numbers with which every order of events below must end. The result itself says 100 to
  // 130, but its change is what counts.
  await play(player_id)
  // Her account must not take this picture over, not even where it has none of its own.
  await database.run(`update players set avatar_url = 'typed.png' where id = $1`, [player_id])
  await database.run('select app.recount_club_players($1, array[$2::uuid])', [club, player_id])
  return player_id
}

const play = (player: string, game: string | null = null) =>
  database.run(
    `insert into game_results (player_id, clan_id, game_id, position, elo_before, elo_after, elo_change)
      values ($1, $2, coalesce($3, gen_random_uuid()), 1, 100, 130, 30)`,
    [player, club, game],
  )

let regulars = 0
/** Every second one has a picture of her own. */
const ownPicture = () => (regulars % 2 ? 'vera.png' : null)

/**
 * Makes a player if the account has none. Called again, it joins whatever couldn't be joined
 * before.
 */
const signIn = (account: string) =>
  clients.service.rpc('create_player_safe', {
    p_name: 'Вера',
    p_avatar_url: ownPicture(),
    p_user_id: account,
  })

const prove = (account: string) =>
  database.run('update auth.users set email_confirmed_at = now() where id = $1', [account])

it.each<[order: string, live: (email: string, account: string) => Promise<unknown>]>([
  [
    'noted, signed up, proven',
    async (email, account) => {
      // The account has its player before the address is proven, so it is the proof that has to
      // join the two.
      await note({ email })
      await signIn(account)
      await prove(account)
    },
  ],
  [
    'noted, proven, opened for the first time',
    async (email, account) => {
      // Here the proof finds no player to whom anything could go, so the first sign-in has to do
      // it.
      await note({ email })
      await prove(account)
      await signIn(account)
    },
  ],
  [
    'signed up, entered, noted, proven',
    async (email, account) => {
      // She has come to the club herself before it notes her, so until the proof she is in it
      // twice.
      await signIn(account)
      await database.as(account, 'select join_club($1)', [club])
      await note({ email })
      await prove(account)
    },
  ],
  [
    'proven and entered, noted by name, the contact typed later',
    async (email, account) => {
      // Nothing is certain about the note until its address is typed, so the last call, made by
      // the club, has to do the joining.
      await prove(account)
      await signIn(account)
      await database.as(account, 'select join_club($1)', [club])
      const player_id = await note({})
      await clients.owner.rpc('add_club_player', { p_clan_id: club, p_person: { player_id, email } })
    },
  ],
  [
    'noted by two clubs with the same name and address',
    async (email, account) => {
      const player = await note({ email })
      const other = await database.foundClub(`Третий ${email}`)
      const { rows } = await database.run('select name, email from players where id = $1', [player])
      await clients.owner.rpc('add_club_player', { p_clan_id: other, p_person: rows[0] as Json })
      await signIn(account)
      await prove(account)
    },
  ],
  [
    'noted by two clubs with different contacts',
    async (email, account) => {
      // Two notes with no contact in common: the address leads to the second club's, and the
      // phone, confirmed at the end, to the first one's.
      await note({ phone: '79161110000' })
      const other = await database.foundClub(`Второй ${email}`)
      const person = { name: 'Верочка', email, games: 3 }
      await clients.owner.rpc('add_club_player', { p_clan_id: other, p_person: person })
      await signIn(account)
      await prove(account)
      await database.run(
        `update auth.users set phone = '79161110000', phone_confirmed_at = now() where id = $1`,
        [account],
      )
    },
  ],
])('joins a regular’s history to her account under her own name: %s', async (_, live) => {
  const email = `vera${++regulars}@mail.ru`
  const account = await addAccount(email, false)
  await live(email, account)
  // The rating is that of the shared club, so what another club has noted, such as its 3 games,
  // doesn't come in. The count of names that begin with «Вер» takes in «Вера (должна 500)» and
  // «Верочка», neither of whom may be left beside her.
  const { rows } = await database.run(
    `select name, avatar_url as picture, rating.elo_rating as rating, rating.games_played as games,
        (select count(*)::int from players where name like 'Вер%') as people
      from players join club_ratings as rating on player_id = players.id where auth_id = $1 and rating.clan_id = $2`,
    [account, club],
  )
  expect(rows).toEqual([{ name: 'Вера', picture: ownPicture(), rating: 1530, games: 21, people: 1 }])
  // That count spans the whole table, so she has to go before the next case.
  await database.run('delete from players where auth_id = $1', [account])
})

it('hands over what a noted player was given, and a bonus for everybody only once', async () => {
  const email = 'rich@mail.ru'
  const account = await addAccount(email, false)
  const own = (await signIn(account)).data?.player as { id: string }
  const p_player_id = await note({ email })
  // Given while both players exist side by side, so both get 5, and the noted one gets 7 more.
  // Adding up the wallets would make 5 + 5 + 7 = 17, but the bonus for everybody counts once for a
  // person, and 5 + 7 = 12 is left in a single wallet.
  await clients.admin.rpc('grant_diamond_bonus', { p_amount: 5 })
  await clients.admin.rpc('admin_diamond_transaction', { p_player_id, p_amount: 7, p_type: 'bonus' })
  await prove(account)
  const { rows } = await database.run('select balance from diamond_wallets where player_id = any ($1)', [
    [own.id, p_player_id],
  ])
  expect(rows).toEqual([{ balance: 5 + 7 }])
})

async function noteByAddress(name: string, email: string, p_clan_id = club) {
  // The id is made here and sent along, so the test knows it without reading the answer.
  const p_person = { player_id: crypto.randomUUID(), name, email }
  await clients.owner.rpc('add_club_player', { p_clan_id, p_person })
  return p_person.player_id
}

async function askWho(account: string) {
  // Comes first because without a player there are no offers. Whoever fits beyond doubt is joined
  // by it, so the list shows those about whom a question remains.
  await signIn(account)
  return database.as<{ name: string }>(account, 'select name from find_other_selves() order by name')
}

it.each(['one club has told apart', 'two clubs call differently'])(
  'asks, for a couple with one address, whom %s',
  async (why) => {
    const email = `${why.slice(0, 3)}@mail.ru`
    const account = await addAccount(email, true)
    const husband = await noteByAddress('Муж', email)
    await noteByAddress('Жена', email, why.startsWith('two') ? await database.foundClub(why) : club)
    // He has no player yet to whom somebody could be joined.
    expect(await database.as(account, 'select name from find_other_selves()')).toEqual([])
    // The address fits both, so neither is joined without being asked about. Taking the husband
    // leaves the question about the wife open.
    expect(await askWho(account)).toEqual([{ name: 'Жена' }, { name: 'Муж' }])
    await database.as(account, 'select join_noted_player($1)', [husband])
    expect(await askWho(account)).toEqual([{ name: 'Жена' }])
  },
)

it('asks once about somebody whom two clubs have noted, and keeps the answer with the account', async () => {
  const account = await addAccount('pair@family.ru', true)
  // The awaits in the array run one after another, and of the three ids the first is enough. «Пётр
  // Орлов» and «Орлов Петр» differ in the order of the words and in ё, and count as one person.
  const [husband] = [
    await noteByAddress('Пётр Орлов', 'pair@family.ru'),
    await noteByAddress('Орлов Петр', 'pair@family.ru', await database.foundClub('Ещё один')),
    await noteByAddress('Олег', 'pair@family.ru'),
  ]
  await signIn(account)
  const read = async () => {
    const asked = await database.as<{ name: string; is_refused: boolean }>(
      account,
      'select name, is_refused from find_other_selves() order by name',
    )
    return asked.map(({ name, is_refused }) => (is_refused ? `not ${name}` : name))
  }
  // One answer settles both notes of Пётр, and it isn't final: the call with false takes it back.
  // Joining him takes both as well, so «Олег» alone is left.
  await database.as(account, 'select refuse_other_self($1)', [husband])
  expect(await read()).toEqual(['Олег', 'not Орлов Петр', 'not Пётр Орлов'])
  await database.as(account, 'select refuse_other_self($1, false)', [husband])
  expect(await read()).toEqual(['Олег', 'Орлов Петр', 'Пётр Орлов'])
  await database.as(account, 'select join_noted_player($1)', [husband])
  expect(await read()).toEqual(['Олег'])

  // It was his wife. Her club notes him anew, and she says so this time.
  const findHim = async () => {
    // Takes everybody whom the club is shown under this name, whether he fits or not.
    const { data } = await clients.owner.rpc('find_players', {
      p_people: [{ name: 'Пётр Орлов' }],
      p_clan_id: club,
    })
    return (data as { id: string }[][])[0]?.map(({ id }) => id)
  }
  const again = await noteByAddress('Пётр Орлов', 'pair@family.ru')
  // The name leads to two: the player who has taken the earlier note, and the new one.
  expect(await findHim()).toHaveLength(2)
  // This refusal reaches back. Afterwards the name leads to the new note alone, and no longer to
  // the player who had taken the earlier one.
  await database.as(account, 'select refuse_other_self($1)', [again])
  expect(await findHim()).toEqual([again])
})

it.each<[own: string, ...asked: [name: string, isAlike: boolean][]]>([
  ['Анна Ким', ['Анна Ким', true], ['Пётр Ким', false], ['Олег', false]],
  ['Ким Анна', ['Анна Ким', true], ['Пётр Ким', false], ['Олег', false]],
  ['Петр', ['Пётр Ким', true], ['Анна Ким', false], ['Олег', false]],
  ['ace_of_spades', ['Анна Ким', false], ['Олег', false], ['Пётр Ким', false]],
])('asks «%s» of a family with one address first about her own name', async (name, ...expected) => {
  const email = `${randomUUID()}@mail.ru`
  const account = await addAccount(email, true)
  // Entered in an order that none of the cases expects.
  for (const member of ['Пётр Ким', 'Олег', 'Анна Ким']) await noteByAddress(member, email)
  await database.run('insert into players (name, user_id) values ($1, $2)', [name, account])
  // Has no order by, because the function's own order is tested. Whoever may have her name comes
  // first. A shared surname isn't alike, though for «Анна Ким» it puts «Пётр Ким» before «Олег». A
  // nickname is like nobody, and then the names come by the alphabet.
  const asked = await database.as(account, 'select name, is_alike from find_other_selves()')
  expect(asked).toEqual(expected.map(([name, is_alike]) => ({ name, is_alike })))
})

it('offers to nobody what a club has offered to somebody else at the same address', async () => {
  const account = await addAccount('both@family.ru', true)
  const husband = await noteByAddress('Пётр Ким', 'both@family.ru')
  await noteByAddress('Анна Ким', 'both@family.ru')
  const offer = { clan_id: club, player_id: husband, role: 'vovivudu' as const }
  // The offer stands on the husband's entry before his wife signs in with the address that both
  // have.
  await clients.owner.from('club_staff').insert(offer).throwOnError()
  await database.run(`insert into players (name, user_id) values ('Анна Ким', $1)`, [account])
  await signIn(account)
  // Still on his entry. Had the address been enough, her sign-in would have taken the role along.
  const { data } = await clients.owner.from('club_staff').select('role').eq('player_id', husband)
  expect(data).toEqual([{ role: 'vovivudu' }])
})

it('asks about somebody who was entered with an address that an account had proven', async () => {
  const account = await addAccount('known@mail.ru', true)
  expect(await askWho(account)).toEqual([])
  // The address was proven before it was typed, so this entry itself has to raise the question.
  // The name is quite another one, and nobody is joined unasked.
  await noteByAddress('Сын', 'known@mail.ru')
  expect(await askWho(account)).toEqual([{ name: 'Сын' }])
})

it.each<[isSame: boolean, one: string, other: string]>([
  [true, 'Ёлкин Артём', 'Artyom Yolkin'],
  [true, 'Вера (должна 500)', 'Соколова Вера'],
  [true, 'Julia', 'Юлия П.'],
  [true, 'Дмитрий Щукин', 'dmitry_77'],
  [true, 'Александр', 'Alexander K'],
  [false, 'Ваня', 'Иван'],
  [false, 'Иван П.', 'Пётр П.'],
  [false, 'Игрок', 'Игрок 2'],
  [false, 'Вера 500', 'Олег 500'],
  [false, 'Анна', 'Яна'],
  [false, 'Пётр Иванов', 'Сергей Иванов'],
])('takes it for %s that «%s» and «%s» may be one name', async (isSame, ...names) => {
  // A word in common isn't enough: «Пётр Иванов» and «Сергей Иванов» share a surname, «Вера 500»
  // and «Олег 500» a number, and both pairs are two people. The same first name in other letters
  // is enough, as with «Julia» and «Юлия П.».
  const { rows } = await database.run('select app.may_be_one_name($1, $2) as same', names)
  expect(rows).toEqual([{ same: isSame }])
})

it('asks whoever has a regular’s number and another name, but not who has also proven her address', async () => {
  const [phone, email] = ['79167770099', 'wife@mail.ru']
  const account = await database.insert(
    'insert into auth.users (phone, phone_confirmed_at) values ($1, now())',
    [phone],
  )
  const wife = randomUUID()
  const p_person = { player_id: wife, name: 'Вера Соколова', phone, email }
  await clients.owner.rpc('add_club_player', { p_clan_id: club, p_person })
  const evening = await database.insert(
    `insert into tournaments (clan_id, name, start_time) values ($1, 'Сегодня', now())`,
    [club],
  )
  await clients.owner.rpc('register_players', { p_tournament_id: evening, p_people: [{ player_id: wife }] })
  // The number agrees but the name doesn't, so she is asked about rather than joined.
  const { data } = await clients.service.rpc('create_player_safe', { p_name: 'Игрок', p_user_id: account })
  const { id } = (data?.player ?? {}) as { id: string }
  const ask = () => database.as(account, 'select name, club, has_joined from find_other_selves()')
  expect(await ask()).toEqual([{ name: 'Вера Соколова', club: 'Клуб', has_joined: false }])

  // Now two contacts agree, and that outweighs the name. The joining happens with this update,
  // without a question or another sign-in.
  await database.run('update auth.users set email = $2, email_confirmed_at = now() where id = $1', [
    account,
    email,
  ])
  expect(await ask()).toEqual([])
  const { rows } = await database.run(
    `select player_id as player, name from tournament_registrations join players on players.id = player_id
      where tournament_id = $1`,
    [evening],
  )
  // Her entry for the evening has gone to the account's player, who bears the club's «Вера
  // Соколова» instead of «Игрок».
  expect(rows).toEqual([{ player: id, name: 'Вера Соколова' }])
})

it('says what keeps apart two who both have a result in one evening, until the club removes the wrong one', async () => {
  const email = 'both@mail.ru'
  const account = await addAccount(email, true)
  // Noted with a wrong address, so that nothing joins the two before both have their results.
  const noted = await note({ email: 'typo@mail.ru' })
  const own = (await signIn(account)).data?.player as { id: string }
  const game = await database.insert(
    `insert into tournaments (clan_id, name, start_time, status) values ($1, 'Общий', '2026-03-12 19:00', 'finished')`,
    [club],
  )
  for (const player of [own.id, noted]) {
    await database.run(
      `insert into tournament_registrations (tournament_id, player_id, status, final_position)
        values ($1, $2, 'eliminated', 1)`,
      [game, player],
    )
    await database.run(
      `insert into game_results (tournament_id, player_id, position, elo_before, elo_after, elo_change)
        values ($1, $2, 1, 100, 130, 30)`,
      [game, player],
    )
  }
  // Now the address fits, and the evening that both have played is what keeps them apart.
  await clients.owner.rpc('add_club_player', { p_clan_id: club, p_person: { player_id: noted, email } })
  const ask = () => database.as(account, 'select id, obstacle from find_other_selves()')
  const say = () => database.as(account, 'select join_noted_player($1)', [noted])
  // Compared word for word with the offer. It holds the tournament, its date taken from
  // start_time, and the club that can help.
  const obstacle =
    'У обоих есть результат в турнире «Общий» 12.03.2026, поэтому это два игрока. Если вы играли там один раз, попросите клуб «Клуб» удалить лишний результат (панель клуба, «Анализ», «Результаты»). Самих игроков удалять не нужно'
  expect(await ask()).toEqual([{ id: noted, obstacle }])
  await expect(say()).rejects.toThrow(obstacle)

  // The results were written with tournament_id and are read by game_id, which has to hold the
  // same id.
  const wrong = await database.run<{ id: string }>(
    'select id from game_results where game_id = $1 and player_id = $2',
    [game, own.id],
  )
  await clients.owner.rpc('delete_game_result', { p_result_id: String(wrong.rows[0]?.id) })
  expect(await ask()).toEqual([{ id: noted, obstacle: null }])
  await say()
  expect(await ask()).toEqual([])
  const { rows } = await database.run(
    `select player_id as player, final_position as place from game_results
      join tournament_registrations using (tournament_id, player_id) where game_id = $1`,
    [game],
  )
  // What is left is the noted player's result, now under the account's player, with a single entry
  // for the evening.
  expect(rows).toEqual([{ player: own.id, place: 1 }])
})

const foundClubs = async (count: number) => {
  const clubs: string[] = []
  for (let nth = 0; nth < count; nth++) clubs.push(await database.foundClub(`${randomUUID()}`))
  return clubs
}
const countNamed = async (name: string) =>
  (await database.run('select from players where name = $1', [name])).rows.length

// The notes are the clubs times the notes in each: 5, 40, 40 and 40. Five are a sign, so all are
// joined and 0 stay. Forty clubs with one address say nothing about whose it is, so 40 stay, but
// the note of the club to which somebody has come is joined, and 40 - 1 = 39 stay. Forty in that
// one club again tell nothing.
it.each([
  ['takes an address for a sign that a few clubs have noted', 5, 1, false, 0],
  ['takes it for none once dozens have', 40, 1, false, 40],
  ['takes it for one all the same in a club to which he has come', 40, 1, true, 39],
  ['takes it for none in a club that has given it to dozens', 1, 40, true, 40],
])('%s, and whoever proves it signs in', async (name, count, times, hasCome, left) => {
  const email = `${randomUUID()}@mail.ru`
  const account = await addAccount(email, false)
  await signIn(account)
  const clubs = await foundClubs(count)
  if (hasCome)
    await database.as(account, 'select ensure_club_membership(id, $2) from players where auth_id = $1', [
      account,
      clubs[0],
    ])
  // The two sources multiply, clubs by copies. The title of the case serves as the players' name,
  // so that countNamed counts this case alone.
  await database.run(
    `insert into players (name, email, clan_id)
      select $1, $2, club from unnest($3::uuid[]) as club, generate_series(1, $4::integer)`,
    [name, email, clubs, times],
  )
  await prove(account)
  // However many notes there are, the sign-in itself must not fail.
  expect((await signIn(account)).data?.success).toBe(true)
  expect(await countNamed(name)).toBe(left)
})

it('reads some of those who have one name and one contact, however many there are', async () => {
  const account = await addAccount('all@mail.ru', true, '79167770077')
  await database.run(`update auth.users set raw_app_meta_data = $1 where id = $2`, [
    { telegram_id: '77077', telegram_username: 'everybody' },
    account,
  ])
  await signIn(account)
  // 40 clubs times 200 make 8000 rows with the same name and the same contacts, so looking up any
  // of these values matches them all.
  await database.run(
    `insert into players (name, email, phone, telegram, telegram_username, clan_id)
      select 'Каждый', 'all@mail.ru', '79167770077', '77077', 'everybody', club
      from unnest($1::uuid[]) as club, generate_series(1, 200)`,
    [await foundClubs(40)],
  )
  // What it is told while they are still being written leads it astray for seconds.
  await database.run('analyze players')
  const countRead = (question: string) =>
    database.transaction(async (run) => {
      // The view counts the rows of players that the current transaction has read, by scan or by
      // index. The question and both readings must therefore share one transaction, and the
      // difference is what the question has read.
      const read = async () => {
        const { rows } = await run<{ read: number }>(
          `select (seq_tup_read + idx_tup_fetch)::integer as read from pg_stat_xact_user_tables where relname = 'players'`,
        )
        return rows[0]?.read ?? 0
      }
      const before = await read()
      // The values have to match the placeholders, and the second question has none.
      await run(question, question.includes('$1') ? [account] : [])
      return (await read()) - before
    })
  // A quarter of the 8000 rows: going through all of them would fail here.
  expect(await countRead('select app.recognise($1)')).toBeLessThan(2000)
  expect(await countRead(`select app.people_named(array['Каждый'])`)).toBeLessThan(2000)
})

it('signs somebody in while others hold what clubs have noted of him, and joins it the next time', async () => {
  const name = 'Занятой'
  const email = 'busy@mail.ru'
  const account = await addAccount(email, false)
  await signIn(account)
  await database.run('insert into players (name, email, clan_id) select $1, $2, unnest($3::uuid[])', [
    name,
    email,
    await foundClubs(10),
  ])
  await database.transaction(async (run) => {
    // Holds the ten rows until the callback ends, while prove works outside this transaction and
    // runs into the locks.
    await run('select from players where name = $1 for update', [name])
    const began = performance.now()
    await prove(account)
    // He waits for one of them, not for each.
    expect(performance.now() - began).toBeLessThan(6000)
  })
  // Nothing was joined while the rows were held, and nothing was lost. Once they are free, the
  // next sign-in takes all ten.
  expect(await countNamed(name)).toBe(10)
  await signIn(account)
  expect(await countNamed(name)).toBe(0)
})
