import type { Row } from './values.ts'
import type { Trace } from './watch.ts'

/** Whose a row is: its club's, else its tournament's, else its player's or account's. */
function homeOf(place: string, row: Row): unknown {
  if (place === 'players' || place === 'clans') return row.id
  return row.clan_id ?? row.tournament_id ?? row.player_id ?? row.user_id ?? row.id
}

/** When they are gone something still names them, so nobody else may have their ids. */
const REMEMBERED = ['players', 'tournaments', 'tournament_registrations']

const changedColumns = ({ was, becomes }: Trace) =>
  Object.keys({ ...was, ...becomes }).filter(
    (column) => JSON.stringify(was?.[column]) !== JSON.stringify(becomes?.[column]),
  )

/** Where somebody may have a row of his own in what belongs to others. */
const OWN_PLACES = [
  'clan_members',
  'club_ratings',
  'consent_records',
  'tournament_queue',
  'taken_from_queue',
  'joined_clubs',
  'refused_clubs',
  'online_poker_tournament_participants',
  'poker_seat_changes',
  'poker_table_players',
]

const OWN_REQUESTS = [
  'pending_reentry',
  'pending_reentry_at',
  'pending_addon',
  'pending_addon_at',
  'reentry_granted',
  'addon_granted',
  'answered_at',
  'ticket_id',
]

/** What honest use changes of others' rows, by column. */
const SIDE_EFFECTS: Record<string, string[]> = {
  // A place that becomes free is offered to whoever waits.
  tournament_queue: ['notified_at', 'told_at'],
  online_poker_tournaments: ['prize_pool'],
  players: ['hidden_in'],
  // Whoever is recognised in another club has the same rating as before, but his results tell what it leaves out.
  club_ratings: ['rated_since', 'played_since'],
  poker_table_players: ['stack'],
}

/** What a live tournament leaves with a bot that somebody has entered there. Rankings over all clubs leave it out. */
const OF_BOTS = ['elo_rating', 'games_played', 'wins', 'hidden_in']

const describe = (trace: Trace) => {
  const { place, was, becomes } = trace
  const changes = changedColumns(trace).map(
    (column) => `${column}: ${JSON.stringify(was?.[column])} -> ${JSON.stringify(becomes?.[column])}`,
  )
  if (was && becomes) return `changed ${place} ${was.id}: ${changes.join(', ')}`
  return `${was ? 'deleted' : 'added'} ${place} ${JSON.stringify(was ?? becomes)}`
}

/** What one call has done to others that is no honest use. */
export function judge(traces: Trace[], others: Map<string, string>): string[] {
  const isOwn = (id: unknown) => typeof id === 'string' && !others.has(id)
  // Whoever comes or goes moves the queue there, and online places and prizes.
  const moved = traces.flatMap(({ place, was, becomes }) =>
    /_registrations$|_participants$/.test(place) && isOwn((was ?? becomes)?.player_id) && !(was && becomes)
      ? [(was ?? becomes)?.tournament_id]
      : [],
  )
  // Whoever goes out of a game leaves his chips to the others there.
  const left = traces.flatMap(({ place, was, becomes }) =>
    place === 'tournament_registrations' &&
    isOwn(was?.player_id) &&
    was?.status === 'playing' &&
    becomes?.status === 'eliminated'
      ? [was.tournament_id]
      : [],
  )
  const isHonest = (trace: Trace) => {
    const { place, was, becomes, step } = trace
    const row = becomes ?? was ?? {}
    const columns = was && becomes ? changedColumns(trace) : ['everything']
    const only = (allowed: string[] = []) => columns.every((column) => allowed.includes(column))
    if (!was && REMEMBERED.includes(place) && others.get(String(becomes?.id)) === place) return false
    if (![was, becomes].some((one) => one && !isOwn(homeOf(place, one)))) return true
    if (only(SIDE_EFFECTS[place]) || step === 'scheduler') return true
    if (row.bot_kind && only(OF_BOTS)) return true
    if (moved.includes(row.tournament_id) && (/queue|_payouts$/.test(place) || only(['finish_position'])))
      return true
    if (left.includes(row.tournament_id))
      return place === 'entry_notes' || isOwn(row.player_id) || only(['chips', 'position', 'final_position'])
    // What has waited for the end of a hand is carried out when somebody leaves the table.
    if (place === 'poker_seat_changes') return row.amount === 0
    if (place === 'tournament_registrations' && isOwn(row.player_id))
      return was && becomes ? only(OWN_REQUESTS) : row.status === 'registered'
    return isOwn(row.player_id ?? row.user_id) && OWN_PLACES.includes(place)
  }
  return traces.filter((trace) => !isHonest(trace)).map(describe)
}
