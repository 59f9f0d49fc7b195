import { useQuery } from '@tanstack/react-query'
import { backendClient } from '@/core/backend/backend-client.ts'
import type { Json } from '@/core/backend/database.types.ts'
import type { Candidate } from '@/core/who-is-meant.ts'
import { unwrap } from '@/core/writing/write.ts'
import { counted, formatDayOfYear, formatNumber, GAMES } from '@/ui/text/format.ts'

/** Somebody as he was typed in. */
export interface SoughtPerson {
  name?: string
  phone?: string
  email?: string
  telegram?: string
  telegram_username?: string
}

/** Somebody whom the backend knows by that. */
export interface KnownPlayer extends Candidate {
  /** `alike`: only his name is similar, as «Сергей Ким» is to «Ким С.». */
  found_by: 'username' | 'telegram_id' | 'phone' | 'email' | 'name' | 'alike'
  name: string
  /** By which the club knows him, where he calls himself otherwise. */
  club_name: string | null
  avatar_url: string | null
  /** In the club, if one was asked for. */
  rating: number
  last_game: string | null
  contact: string | null
  /** Where else he plays. */
  club: string | null
  /** A member's in the club, a stranger's everywhere. */
  games: number
  /** What is known of him where he is looked for. */
  note?: string
}

/** A question about more of them would take long to answer, and is refused. */
const MOST_AT_ONCE = 1000

/** For each of these people the players who may be meant. Administrators of the platform ask without a club. */
export async function findPlayers(clubId: string | null, people: readonly SoughtPerson[]) {
  const found: KnownPlayer[][] = []
  for (let at = 0; at < people.length; at += MOST_AT_ONCE) {
    const some = people.slice(at, at + MOST_AT_ONCE) as Json
    const answer = await unwrap(backendClient.rpc('find_players', { p_clan_id: clubId, p_people: some }))
    found.push(...(answer as unknown as KnownPlayer[][]))
  }
  return found
}

/** `findPlayers` while people are typed in. Each entry may have made a new player: a new `entered` asks again. */
export const useKnownPlayers = (clubId: string | null, people: readonly SoughtPerson[], entered = 0) =>
  useQuery({
    queryKey: ['known players', clubId, people, entered],
    queryFn: () => findPlayers(clubId, people),
    enabled: people.length > 0,
  })

/** Why somebody is found by a name that isn't his any more. */
export const describeClubName = (name: string | null | undefined) => (name ? `в клубе: ${name}` : undefined)

const describeStranger = ({ club, games }: KnownPlayer) => [
  club && `клуб «${club}»`,
  games > 0 && counted(games, GAMES),
]

const join = (traces: unknown[]) => traces.filter(Boolean).join(' · ')

/** By which name the club knows him, and what tells somebody who comes from elsewhere from his namesakes. */
export const describeKnown = (player: KnownPlayer) =>
  join([describeClubName(player.club_name), ...(player.is_member ? [] : describeStranger(player))])

/** Why a person has to say who is meant. */
export function whyAsked(found: readonly KnownPlayer[]) {
  const [first] = found
  if (!first || found.some(({ fits }) => fits))
    return first?.found_by === 'phone' ? 'это номер нескольких' : 'так зовут нескольких'
  if (first.found_by === 'alike')
    return ['есть похожее имя', found.length === 1 && first.club_name].filter(Boolean).join(': ')
  if (first.found_by === 'name')
    return found.some(({ found_by }) => found_by === 'alike')
      ? 'так зовут нескольких'
      : 'так зовут игрока с другим контактом'
  return `это номер игрока ${[first.name, describeClubName(first.club_name)].filter(Boolean).join(', ')}`
}

export function askWho(found: readonly KnownPlayer[]) {
  const why = whyAsked(found)
  return `${why.charAt(0).toUpperCase()}${why.slice(1)}. Выберите, кто это`
}

export const describeLastGame = (at: string | null) => at && `последняя игра ${formatDayOfYear(at)}`

/** What tells somebody from others of his name, the most telling first. A list may show the ratings already. */
const tracesOf = (player: KnownPlayer, hasRatings = false) => [
  describeClubName(player.club_name),
  player.contact,
  ...(player.is_member
    ? [
        !hasRatings && `рейтинг ${formatNumber(player.rating)}`,
        describeLastGame(player.last_game),
        counted(player.games, GAMES),
      ]
    : describeStranger(player)),
]

export const describeApart = (player: KnownPlayer) => join([...tracesOf(player), player.note])

/** The same for all who have one name: only what differs, two traces of each, and more where these don't tell. */
export function tellApart(namesakes: readonly KnownPlayer[], hasRatings?: boolean): string[] {
  const traces = namesakes.map((player) => tracesOf(player, hasRatings))
  const telling = traces.map((own) =>
    own.filter((trace, nth) => traces.some((other) => other[nth] !== trace)),
  )
  const most = Math.max(...telling.map(({ length }) => length))
  for (let shown = 2; ; shown++) {
    const notes = telling.map((own) => join(own.slice(0, shown)))
    if (shown >= most || new Set(notes).size === notes.length) return notes
  }
}
