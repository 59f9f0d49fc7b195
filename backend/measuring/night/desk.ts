import { randomUUID } from 'node:crypto'
import { changeEntry, chipsOf, getGrant } from '../../../src/tournament/seating/entries/entries.ts'
import type { Hall } from './hall.ts'
import { gather, openScreen } from './screen.ts'

type Entry = Parameters<typeof changeEntry>[0] &
  Parameters<typeof getGrant>[0] & {
    id: string
    player_id: string
    status: string
    seat_number: number | null
    updated_at: string
  }

/** What a re-entry and an add-on bring, as every tournament of the night has it. */
export const SALES = { reentry_chips: 10_000, additional_chips: 15_000 }
const FEWEST = 40
const CLOCK_MS = 1000
const GATHER_MS = 100

export type Desk = ReturnType<typeof openDesk>

const pick = <T>(list: T[]): T | undefined => list[Math.floor(Math.random() * list.length)]

/** A director's laptop: it runs the tournament's clock and shows all entries. Two directors of one tournament share them out. */
export function openDesk(hall: Hall, token: string, tournament: string, share: { nth: number; of: number }) {
  const entries = new Map<string, Entry>()
  /** Null once more have changed than can be named. */
  let changedIds: string[] | null = []

  async function read(ids?: string[]) {
    const rows = await screen.ask<Entry[]>(
      `tournament_registrations?select=*,player:players(id,name,avatar_url)&tournament_id=eq.${tournament}${ids ? `&id=in.(${ids})` : ''}`,
    )
    // An earlier answer may come later.
    for (const row of rows ?? [])
      if (row.updated_at >= (entries.get(row.id)?.updated_at ?? '')) entries.set(row.id, row)
  }
  const readChanged = gather(GATHER_MS, () => {
    const ids = changedIds ?? undefined
    changedIds = []
    return read(ids)
  })

  const screen = openScreen(hall, {
    tournament,
    token,
    changed(part, ids) {
      if (part !== 'entries') return
      changedIds = ids && changedIds && [...changedIds, ...ids]
      readChanged()
    },
  })
  const ticking = setInterval(
    () =>
      share.nth === 0 && screen.tellClock({ sentAt: Date.now(), remaining: 600, running: true, level: 1 }),
    CLOCK_MS,
  )

  const about = { p_tournament_id: tournament }
  const own = () =>
    [...entries.values()].filter(({ id }) => Number.parseInt(id.slice(0, 4), 16) % share.of === share.nth)
  const playing = () => own().filter(({ status }) => status === 'playing')

  /** He takes his time, but two of his presses never meet on one player. */
  const busy = new Set<string>()
  async function withOne(choice: Entry[], deed: (entry: Entry) => Promise<unknown>) {
    const entry = pick(choice.filter(({ id }) => !busy.has(id)))
    if (!entry) return
    busy.add(entry.id)
    await deed(entry)
    await read([entry.id])
    busy.delete(entry.id)
  }

  const bust = () =>
    playing().length > FEWEST &&
    withOne(playing(), ({ player_id, reentries }) =>
      screen.ask('rpc/eliminate_player', {
        ...about,
        p_player_id: player_id,
        p_reentries: reentries,
        p_key: randomUUID(),
      }),
    )
  const count = () =>
    withOne(playing(), ({ id, status, chips }) =>
      screen.ask('rpc/change_entries', {
        ...about,
        p_changes: [{ id, seen: { status }, changes: { chips: (chips ?? 0) + 100 } }],
        p_key: randomUUID(),
      }),
    )
  function findFreeSeat() {
    const taken = new Set(
      [...entries.values()].map((entry) => entry.status !== 'eliminated' && entry.seat_number),
    )
    return pick(
      Array.from({ length: playing().length }, (_, at) => at + 1).filter((seat) => !taken.has(seat)),
    )
  }
  const move = () =>
    withOne(playing(), ({ player_id, seat_number }) =>
      screen.ask('rpc/move_player_seat', {
        ...about,
        p_player_id: player_id,
        p_from_seat: seat_number,
        p_seat_number: findFreeSeat() ?? seat_number,
        p_key: randomUUID(),
      }),
    )

  return {
    ...screen,
    read,
    bust,
    /** Whatever comes next at his tables. */
    work: () => pick([bust, bust, count, count, move])?.(),
    enterLatecomer: () =>
      screen.ask('rpc/register_players', {
        ...about,
        p_people: [{ name: `Опоздавший ${randomUUID().slice(0, 8)}`, is_playing: true }],
      }),
    /** Grants all that players ask for, one after the other. */
    async answerRequests() {
      await read()
      // Who asked for an add-on just as he went out would have to come back first.
      const asks = (one: Entry) => one.pending_reentry || (one.pending_addon && one.status === 'playing')
      for (const entry of own().filter(asks)) {
        const grant = getGrant(entry)
        const { chips: _, ...changes } = changeEntry(entry, SALES, grant)
        const { id, status, reentries } = entry
        const change = { id, seen: { status, reentries }, changes, gained: chipsOf(entry, SALES, grant) }
        await withOne([entry], () =>
          screen.ask('rpc/change_entries', { ...about, p_changes: [change], p_key: randomUUID() }),
        )
      }
    },
    press: (procedure: 'start_tournament' | 'pause_tournament' | 'resume_tournament') =>
      screen.ask(`rpc/${procedure}`, { tournament_id_param: tournament }),
    close() {
      clearInterval(ticking)
      screen.close()
    },
  }
}
