/*
 * Prepares accounts and clubs for the strangers, then starts their program as a child process and
 * steers it by messages. An order to play carries the whole `place` with the trick's name, and one
 * message comes back as its report. The caller plays one trick at a time and leaves at the end.
 */
import { fork } from 'node:child_process'
import { once } from 'node:events'
import { fileURLToPath } from 'node:url'
import { signUp, times } from '../night/club.ts'
import type { Hall } from '../night/hall.ts'
import { listTricks, type Place } from './strangers.ts'
import type { Order, Report } from './strangers-program.ts'

const GUESTS = 20
const OWNERS = 3

async function makeGuests({ database, sign }: Hall) {
  const { rows } = await database.run<{ id: string }>(
    `insert into auth.users (raw_user_meta_data)
     select jsonb_build_object('full_name', 'Чужой ' || nth) from generate_series(1, $1::integer) as nth returning id`,
    [GUESTS],
  )
  return Promise.all(rows.map(({ id }) => sign(id)))
}

/** They come with accounts and clubs of their own. `play` tells what a trick has come to, once it is over or `end` is called. */
export async function inviteStrangers(hall: Hall, victim: Place['victim'], tournament: string) {
  const owners = await Promise.all(
    times(OWNERS, async (nth) => {
      const { token } = await signUp(hall, `Чужой владелец ${nth}`)
      return {
        token,
        club: await hall.askAs(token)<string>('rpc/create_club', { p_name: `Чужой клуб ${nth}` }),
      }
    }),
  )
  const { url, anonKey } = hall
  // Travels to the other process with each trick, so it may hold plain data only.
  const place = { url, anonKey, guests: await makeGuests(hall), owners, victim, tournament }
  const program = fileURLToPath(new URL('./strangers-program.ts', import.meta.url))
  // A process of its own keeps the strangers' work from holding up the event loop in which the
  // others' waits are measured.
  const strangers = fork(program, { execArgv: ['--import', 'tsx'] })
  const say = (order: Order) => strangers.send(order)
  return {
    tricks: Object.keys(listTricks(place).tricks),
    async play(trick: string): Promise<Report> {
      // Listens before the order goes out, so that a quick report isn't missed. It takes whichever
      // message comes next, so two tricks at once would mix up their reports.
      const told = once(strangers, 'message')
      say({ place, trick })
      return (await told)[0]
    },
    end: () => say('enough'),
    leave: () => strangers.disconnect(),
  }
}
