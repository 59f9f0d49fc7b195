import { randomUUID } from 'node:crypto'
import { request } from 'node:http'
import { setTimeout as pause } from 'node:timers/promises'
import { type Asking, createAsking, LINE } from '../night/asking.ts'
import { signUp, times } from '../night/club.ts'
import type { Hall } from '../night/hall.ts'

/** What somebody tries who has the source, some accounts and a script. It ends by itself, or as soon as `isOver` says so. */
export interface Trick {
  name: string
  play(isOver: () => boolean): Promise<unknown>
}

const GUESTS = 20
const OWNERS = 3
const AT_ONCE = 200
const NOTED = 3000
const SLOW_FILES = 100
const FILE_BYTES = 5_000_000

/** A phone number that nobody has. */
const randomPhone = () => `+7999${Math.random().toFixed(7).slice(2)}`

async function makeGuests({ database, sign }: Hall, count: number) {
  const { rows } = await database.run<{ id: string }>(
    `insert into auth.users (raw_user_meta_data)
     select jsonb_build_object('full_name', 'Чужой ' || nth) from generate_series(1, $1::integer) as nth returning id`,
    [count],
  )
  return Promise.all(rows.map(({ id }) => sign(id)))
}

/** Files that never end to arrive. */
function sendSlowly({ url, anonKey }: Hall, token: string) {
  const posting = request(`${url}/storage/v1/object/gallery/avatars/${randomUUID()}.jpg`, {
    method: 'POST',
    headers: {
      ...LINE,
      apikey: anonKey,
      authorization: `Bearer ${token}`,
      'content-type': 'image/jpeg',
      'content-length': FILE_BYTES,
    },
  })
  posting.on('error', () => {})
  const dripping = setInterval(() => posting.write('.'), 1000)
  return () => {
    clearInterval(dripping)
    posting.destroy()
  }
}

/** `victim` is somebody whose address and name they know, `tournament` one that is played. */
export async function gatherStrangers(
  hall: Hall,
  victim: { name: string; email: string },
  tournament: string,
): Promise<{ tricks: Trick[]; count: Asking['count'] }> {
  const { askAs, count } = createAsking(hall.url, hall.anonKey)
  const visitor = askAs()
  const guests = (await makeGuests(hall, GUESTS)).map(askAs)
  const owners = await Promise.all(
    times(OWNERS, async (nth) => {
      const ask = askAs((await signUp(hall, `Чужой владелец ${nth}`)).token)
      return { ask, club: await ask<string>('rpc/create_club', { p_name: `Чужой клуб ${nth}` }) }
    }),
  )

  /** Sends as many requests as that, some at a time. */
  const flood = (most: number, send: (nth: number) => Promise<unknown>) => async (isOver: () => boolean) => {
    let sent = 0
    await Promise.all(
      times(AT_ONCE, async () => {
        while (sent < most && !isOver()) await send(sent++)
      }),
    )
  }
  const oneOf = <One>(list: One[], nth: number) => list[nth % list.length] as One
  const note = (describe: () => object) =>
    flood(NOTED / 100, (nth) => {
      const { ask, club } = oneOf(owners, nth)
      const p_people = times(100, () => ({ player_id: null, updates: false, ...describe() }))
      return ask('rpc/import_club_players', { p_clan_id: club, p_people })
    })

  const tricks = [
    {
      name: 'results of nothing',
      play: flood(2500, (nth) =>
        oneOf(guests.slice(0, 5), nth)('/functions/v1/calculate-elo', { tournament_id: 'nonsense' }),
      ),
    },
    {
      name: 'entries to nothing',
      play: flood(1400, (nth) => {
        const entry = { p_tournament_id: randomUUID(), p_player_id: randomUUID() }
        return oneOf(guests, nth)('rpc/register_tournament_safe', entry)
      }),
    },
    {
      name: 'changes that are refused',
      play: flood(100, (nth) => {
        const payload = { p_ticket_id: randomUUID(), p_tournament_id: tournament }
        const p_changes = times(4000, () => ({ id: randomUUID(), action: 'use_tournament_ticket', payload }))
        return oneOf(guests.slice(0, 2), nth)('rpc/send_waiting_changes', { p_changes })
      }),
    },
    {
      name: 'wrong passwords',
      play: flood(2000, (nth) =>
        visitor('/auth/v1/token?grant_type=password', {
          email: `nobody${nth}@strangers.example`,
          password: 'wrong!',
        }),
      ),
    },
    {
      name: 'guests without end',
      play: flood(600, () => visitor('/auth/v1/signup', { data: { full_name: 'Чужой' } })),
    },
    {
      name: 'letters to nobody',
      play: flood(600, (nth) => visitor('/auth/v1/recover', { email: `nobody${nth}@strangers.example` })),
    },
    {
      name: 'clubs that are none',
      play: flood(1500, (nth) => visitor('rpc/open_club', { p_subdomain: `guess-${nth}` })),
    },
    {
      name: 'files that never arrive',
      async play(isOver: () => boolean) {
        const { token } = await signUp(hall, 'Чужой с файлами')
        const files = times(SLOW_FILES, () => sendSlowly(hall, token))
        while (!isOver()) await pause(100)
        for (const end of files) end()
      },
    },
    {
      name: "3,000 with one's e-mail",
      play: note(() => ({ name: `Чужой ${randomUUID()}`, email: victim.email })),
    },
    {
      name: "3,000 of one's name",
      play: note(() => ({ name: victim.name, phone: randomPhone() })),
    },
    {
      name: 'people sought by thousands',
      play: flood(20, (nth) => {
        const { ask, club } = oneOf(owners, nth)
        const p_people = times(5000, () => ({ name: 'Кто', phone: randomPhone() }))
        return ask('rpc/find_players', { p_clan_id: club, p_people })
      }),
    },
  ]
  return { tricks, count }
}
