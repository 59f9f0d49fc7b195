import { readAllRows } from '../backend/all-rows.ts'
import { backendClient } from '../backend/backend-client.ts'
import { createLogger } from '../logger.ts'
import { loadDeviceSettings, saveDeviceSettings } from './device-settings.ts'
import { type Push, type PushOutcome, sendPush } from './send-push.ts'

const log = createLogger('PlayerPush')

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
export type PushTemplates = typeof DEFAULT_PUSH_TEMPLATES

export const DEFAULT_PLAYER_PUSH_SETTINGS = {
  enabled: true,
  events: { tournament_new: true, tournament_gameday: true, tournament_results: true, rating_change: true },
}

export type PlayerPushSettings = typeof DEFAULT_PLAYER_PUSH_SETTINGS

const settingsKey = (clubId: string) => `player_push_settings_${clubId}`

/** A club's words and switches are kept on the device where they were set. */
export const loadPushTemplates = (clubId: string): PushTemplates =>
  loadDeviceSettings(`player_push_templates_${clubId}`, DEFAULT_PUSH_TEMPLATES)

export const loadPlayerPushSettings = (clubId: string): PlayerPushSettings =>
  loadDeviceSettings(settingsKey(clubId), DEFAULT_PLAYER_PUSH_SETTINGS)

export const savePlayerPushSettings = (clubId: string, changes: Partial<PlayerPushSettings>) =>
  saveDeviceSettings(settingsKey(clubId), DEFAULT_PLAYER_PUSH_SETTINGS, changes)

export interface ClubPushEvent {
  event: PlayerPushEvent
  tournamentName?: string
  tournamentId?: string
  startTime?: string
  position?: number
  totalPlayers?: number
  ratingBefore?: number
  ratingAfter?: number
}

const TIME = { hour: '2-digit', minute: '2-digit' } as const

/** In the order in which they are filled. */
const PUSH_PLACEHOLDERS: Record<string, (event: ClubPushEvent) => string> = {
  '{name}': ({ tournamentName = '' }) => tournamentName,
  '{date}': ({ startTime }) =>
    startTime ? new Date(startTime).toLocaleString('ru-RU', { day: 'numeric', month: 'short', ...TIME }) : '',
  '{time}': ({ startTime }) =>
    startTime ? new Date(startTime).toLocaleTimeString('ru-RU', TIME) : 'сегодня',
  '{position}': ({ position }) => String(position || '?'),
  '{total}': ({ totalPlayers }) => String(totalPlayers || '?'),
  '{before}': ({ ratingBefore = 0 }) => String(ratingBefore),
  '{after}': ({ ratingAfter = 0 }) => String(ratingAfter),
  '{delta}'({ ratingBefore = 0, ratingAfter = 0 }) {
    const delta = ratingAfter - ratingBefore
    return delta < 0 ? String(delta) : `+${delta}`
  },
}

/** The words for an event, as the club has chosen them on this device. */
export function fillPushTemplate(event: ClubPushEvent, clubId?: string) {
  const templates = clubId ? loadPushTemplates(clubId) : DEFAULT_PUSH_TEMPLATES
  const texts = templates[event.event]
  if (!texts) return { title: 'Tavrello', body: 'Новое уведомление' }
  const fill = (text: string) =>
    Object.entries(PUSH_PLACEHOLDERS).reduce(
      (filled, [placeholder, tell]) => filled.replaceAll(placeholder, () => tell(event)),
      text,
    )
  return { title: fill(texts.title), body: fill(texts.body) }
}

const readActiveMembers = (clubId: string) =>
  readAllRows(() =>
    backendClient
      .from('clan_members')
      .select('player_id')
      .eq('clan_id', clubId)
      .eq('status', 'active')
      .order('player_id'),
  )

interface Recipients {
  /** Without them, all active members. */
  targetPlayerIds?: string[]
  excludePlayerIds?: string[]
}

const NOBODY: PushOutcome = { sent: 0, failed: 0 }

function isWanted(clubId: string, { event }: ClubPushEvent) {
  const { enabled, events } = loadPlayerPushSettings(clubId)
  if (enabled && events[event]) return true
  log.debug('Event disabled:', event)
  return false
}

const composePush = (clubId: string, event: ClubPushEvent, playerIds: string[]): Push => ({
  ...fillPushTemplate(event, clubId),
  playerIds,
  data: { event: event.event, tournamentId: event.tournamentId, url: findClubPage(clubId, event) },
})

/** Where the message leads: to the tournament, or to what it has changed. */
function findClubPage(clubId: string, { event, tournamentId }: ClubPushEvent) {
  const isOver = event === 'tournament_results' || event === 'rating_change'
  if (isOver) return `/club/${clubId}?tab=${event === 'rating_change' ? 'rating' : 'results'}`
  return `/club/${clubId}?tab=tournaments${tournamentId ? `&tournamentId=${tournamentId}` : ''}`
}

/** Tells a club's players what happened. Whoever caused it neither has to wait for this nor fails because of it. */
export async function sendClubPush(
  clubId: string,
  event: ClubPushEvent,
  { targetPlayerIds = [], excludePlayerIds = [] }: Recipients = {},
): Promise<PushOutcome> {
  try {
    if (!isWanted(clubId, event)) return NOBODY
    const chosen = targetPlayerIds.length
      ? targetPlayerIds
      : (await readActiveMembers(clubId)).map(({ player_id }) => player_id)
    const playerIds = chosen.filter((id) => !excludePlayerIds.includes(id))
    if (!playerIds.length) {
      log.debug('No target players')
      return NOBODY
    }
    log.debug(`Sending "${event.event}" to ${playerIds.length} players`)
    return await sendPush(composePush(clubId, event, playerIds), log)
  } catch (error) {
    log.error('Error:', error)
    return NOBODY
  }
}

/**
 * Tells each of many players something of his own. It is one request, so that whoever caused it may put his phone
 * away at once.
 */
export async function sendPersonalPushes(
  clubId: string,
  news: readonly { playerId: string; event: ClubPushEvent }[],
) {
  const messages = news
    .filter(({ event }) => isWanted(clubId, event))
    .map(({ playerId, event }) => composePush(clubId, event, [playerId]))
  if (messages.length) await sendPush({ messages }, log)
}
