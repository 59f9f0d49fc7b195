import { tellShortStart, tellStartTime } from '@/ui/text/place-time.ts'

/** What a club's players are told, until the club words it itself. */
export const DEFAULT_PUSH_TEMPLATES = {
  tournament_new: { title: '🏆 Новый турнир!', body: '«{name}» — {date}. Регистрация открыта!' },
  tournament_gameday: { title: '📅 Сегодня турнир!', body: '«{name}» начнётся в {time}. Не пропустите!' },
  tournament_results: {
    title: '🏅 Результаты турнира',
    body: 'Вы заняли {position} место из {total} в «{name}»!',
  },
  rating_change: { title: '📊 Обновление рейтинга', body: '{before} → {after} ({delta} RPS) после «{name}»' },
}

export type PlayerPushEvent = keyof typeof DEFAULT_PUSH_TEMPLATES
export type PushTemplate = (typeof DEFAULT_PUSH_TEMPLATES)[PlayerPushEvent]

/** A club's own words, as its record has them. */
export type ClubWords = { [Words in `${PlayerPushEvent}_${keyof PushTemplate}`]?: string | null }

export const templateOf = (event: PlayerPushEvent, words: ClubWords | null): PushTemplate => ({
  title: words?.[`${event}_title`] ?? DEFAULT_PUSH_TEMPLATES[event].title,
  body: words?.[`${event}_body`] ?? DEFAULT_PUSH_TEMPLATES[event].body,
})

export interface ClubPushEvent {
  event: PlayerPushEvent
  tournamentName?: string
  tournamentId?: string
  startTime?: string
  /** That of the place where it is played. */
  timeZone?: string | null
  position?: number
  totalPlayers?: number
  ratingBefore?: number
  ratingAfter?: number
}

type Teller = (event: ClubPushEvent) => string

/** In the order in which they are filled. */
const PUSH_PLACEHOLDERS: Record<string, Teller> = {
  '{name}': ({ tournamentName = '' }) => tournamentName,
  '{date}': ({ startTime, timeZone }) =>
    startTime ? tellShortStart({ start_time: startTime, time_zone: timeZone }) : '',
  '{time}': ({ startTime, timeZone }) =>
    startTime ? tellStartTime({ start_time: startTime, time_zone: timeZone }) : 'сегодня',
  '{position}': ({ position }) => String(position || '?'),
  '{total}': ({ totalPlayers }) => String(totalPlayers || '?'),
  '{before}': ({ ratingBefore = 0 }) => String(ratingBefore),
  '{after}': ({ ratingAfter = 0 }) => String(ratingAfter),
  '{delta}'({ ratingBefore = 0, ratingAfter = 0 }) {
    const delta = ratingAfter - ratingBefore
    return delta < 0 ? String(delta) : `+${delta}`
  },
}

export const PUSH_VARIABLES = Object.keys(PUSH_PLACEHOLDERS)

/** What looks like a placeholder in a template, and would be sent as it is written. */
export const findUnknownVariable = (text: string) =>
  text.match(/\{[^{}\s]+\}/g)?.find((found) => !(found in PUSH_PLACEHOLDERS))

export function fillTemplate({ title, body }: PushTemplate, event: ClubPushEvent) {
  const fill = (text: string) =>
    Object.entries(PUSH_PLACEHOLDERS).reduce(
      (filled, [placeholder, tell]) => filled.replaceAll(placeholder, () => tell(event)),
      text,
    )
  // A message needs one, and an emptied template has none.
  const headline = title.trim() ? title : DEFAULT_PUSH_TEMPLATES[event.event].title
  return { title: fill(headline), body: fill(body) }
}

/** Where the message leads: to the tournament, or to the rating that it has changed. */
export function findPushPage(clubId: string, { event, tournamentId }: Partial<ClubPushEvent> = {}) {
  if (event === 'rating_change') return `/club/${clubId}?tab=rating`
  const tab = event === 'tournament_results' ? 'results' : 'tournaments'
  return `/club/${clubId}?tab=${tab}${tournamentId ? `&tournamentId=${tournamentId}` : ''}`
}
