/*
 * Acts as one player's phone on top of a live screen: it keeps the player's own entry up to date
 * and offers what he can do with it. Live changes arrive in `changed`, which sets off two gathered
 * reads, a quick one for his entry and a slow one for the counts of the whole field. `entry` is
 * shared by that path and by `request`, which reads it afresh before deciding.
 */
import { ENTRY_REQUESTS } from '../../../src/tournament/seating/entries/entries.ts'
import type { Hall } from './hall.ts'
import { gather, openScreen } from './screen.ts'

export interface Person {
  account: string
  player: string
  token: string
}

interface OwnEntry {
  id: string
  status: string
}

const ENTRY_GATHER_MS = 50
/**
 * Any change of entries asks for the counts again, so all changes within these three seconds cost
 * one read.
 */
const FIELD_GATHER_MS = 3000

export type Phone = ReturnType<typeof openPhone>

/** A player's phone with his lobby open. */
export function openPhone(hall: Hall, { player, token }: Person, club: string, tournament: string) {
  const own = `tournament_id=eq.${tournament}&player_id=eq.${player}`
  // Undefined before the first read, and again after an answer without rows.
  let entry: OwnEntry | undefined

  async function readEntry() {
    entry = (await screen.ask<OwnEntry[]>(`tournament_registrations?select=*&${own}`))?.[0]
  }
  const readEntrySoon = gather(ENTRY_GATHER_MS, readEntry)
  const readField = () => screen.ask(`tournament_counts?tournament_id=eq.${tournament}`)
  const readFieldSoon = gather(FIELD_GATHER_MS, readField)

  const screen = openScreen(hall, {
    tournament,
    token,
    subjects: [`club:${club}:tournaments`, `player:${player}:entries`, `own:${player}:invitations`],
    changed(part, ids) {
      if (part !== 'entries') return
      readFieldSoon()
      // Without a known entry, or without a list of ids, the change might be his, so he reads;
      // rows that are surely other people's cost him nothing.
      if (!entry || !ids || ids.includes(entry.id)) readEntrySoon()
    },
  })

  return {
    ...screen,
    /** Somebody looks at his phone: it reads all that it shows. */
    look: () =>
      Promise.all([
        readEntry(),
        readField(),
        screen.ask(`blind_levels?tournament_id=eq.${tournament}&order=level`),
        screen.ask(`players?select=id,name,avatar_url,elo_rating&id=eq.${player}`),
      ]),
    enter: () =>
      screen.ask('rpc/register_tournament_safe', { p_tournament_id: tournament, p_player_id: player }),
    leave: () =>
      screen.ask('rpc/remove_tournament_registration', { p_tournament_id: tournament, p_player_id: player }),
    /** Asks the director for an add-on or, when he is out, for a re-entry. */
    async request() {
      // The status chooses the wish, and a kept one may be out of date if he has just gone out.
      await readEntry()
      if (!entry || entry.status === 'registered') return
      const wish = entry.status === 'eliminated' ? 'reentry' : 'addon'
      await screen.ask(
        `tournament_registrations?id=eq.${entry.id}`,
        ENTRY_REQUESTS[wish](new Date().toISOString()),
        'PATCH',
      )
    },
  }
}
