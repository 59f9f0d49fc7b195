import { readAllRows } from '../backend/all-rows.ts'
import { backendClient } from '../backend/backend-client.ts'
import { loadDeviceSettings, saveDeviceSettings } from '../device/settings.ts'
import { createLogger } from '../logger.ts'
import {
  type ClubPushEvent,
  DEFAULT_PUSH_TEMPLATES,
  fillTemplate,
  findClubPage,
  type PushTemplates,
} from './club-push-texts.ts'
import { type Push, type PushOutcome, sendPush } from './send-push.ts'

const log = createLogger('PlayerPush')

export const DEFAULT_PLAYER_PUSH_SETTINGS = {
  enabled: true,
  events: { tournament_new: true, tournament_gameday: true, tournament_results: true, rating_change: true },
}

export type PlayerPushSettings = typeof DEFAULT_PLAYER_PUSH_SETTINGS

const settingsKey = (clubId: string) => `player_push_settings_${clubId}`
const templatesKey = (clubId: string) => `player_push_templates_${clubId}`

/** A club's words and switches are kept on the device where they were set. */
export const loadPushTemplates = (clubId: string): PushTemplates =>
  loadDeviceSettings(templatesKey(clubId), DEFAULT_PUSH_TEMPLATES)

export const savePushTemplates = (clubId: string, templates: PushTemplates) =>
  saveDeviceSettings(templatesKey(clubId), DEFAULT_PUSH_TEMPLATES, templates)

export const loadPlayerPushSettings = (clubId: string): PlayerPushSettings =>
  loadDeviceSettings(settingsKey(clubId), DEFAULT_PLAYER_PUSH_SETTINGS)

export const savePlayerPushSettings = (clubId: string, changes: Partial<PlayerPushSettings>) =>
  saveDeviceSettings(settingsKey(clubId), DEFAULT_PLAYER_PUSH_SETTINGS, changes)

/** The words for an event, as the club has chosen them on this device. */
export function fillPushTemplate(event: ClubPushEvent, clubId?: string) {
  const templates = clubId ? loadPushTemplates(clubId) : DEFAULT_PUSH_TEMPLATES
  const texts = templates[event.event]
  if (!texts) return { title: 'Tavrello', body: 'Новое уведомление' }
  return fillTemplate(texts, event)
}

/** Whom a club's pushes are for, however many they are: those who have joined it. */
export const readActiveMembers = (clubId: string) =>
  readAllRows(() =>
    backendClient
      .from('clan_members')
      .select('player_id')
      .eq('clan_id', clubId)
      .eq('status', 'active')
      .eq('shares_contacts', true)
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
