/*
 * Words the pushes about a club's tournaments and finds the page they open. `TEXTS` is the centre:
 * its keys define which events count as meant for the head, and `buildAdminPushMessage` picks the
 * wording from it. `findHeadPage` builds the link separately and accepts incomplete messages.
 */
import { counted, FOR_MINUTES } from '@/ui/text/format.ts'

export type AdminPushEvent =
  | 'reentry_request'
  | 'addon_request'
  | 'new_registration'
  | 'tournament_published'
  | 'tournament_reminder'
  | 'table_balance_needed'
  | 'player_eliminated'

export interface AdminPushMessage {
  event: AdminPushEvent
  tournamentName: string
  tournamentId?: string
  playerName?: string
  clubName?: string
  /** Until it begins. */
  minutes?: number
}

type Texts = (message: AdminPushMessage) => [title: string, body: string]

/**
 * A new member of `AdminPushEvent` doesn't compile until it has words here, and `isForHead` then
 * knows it too.
 */
const TEXTS: Record<AdminPushEvent, Texts> = {
  reentry_request: ({ playerName, tournamentName }) => [
    '🔄 Запрос Re-entry',
    `${playerName} запросил Re-entry в «${tournamentName}»`,
  ],
  addon_request: ({ playerName, tournamentName }) => [
    '➕ Запрос Addon',
    `${playerName} запросил доп. набор в «${tournamentName}»`,
  ],
  // The club's name is optional: without it the title ends after the words, with no empty
  // brackets.
  new_registration: ({ playerName, tournamentName, clubName }) => [
    `📝 Новая регистрация${clubName ? ` (${clubName})` : ''}`,
    `${playerName} зарегистрировался на «${tournamentName}»`,
  ],
  tournament_published: ({ tournamentName }) => [
    '🏆 Турнир опубликован',
    `«${tournamentName}» успешно опубликован и открыт для регистрации`,
  ],
  // The 60 stands in for a missing time only; a given 0 is kept.
  tournament_reminder: ({ tournamentName, minutes = 60 }) => [
    '⏰ Турнир скоро начнётся',
    `«${tournamentName}» начнётся через ${counted(minutes, FOR_MINUTES)}`,
  ],
  table_balance_needed: ({ tournamentName }) => [
    '⚖️ Нужна рассадка',
    `Столы в «${tournamentName}» требуют балансировки`,
  ],
  player_eliminated: ({ playerName, tournamentName }) => [
    '💀 Игрок выбыл',
    `${playerName} выбыл из «${tournamentName}». Проверьте рассадку.`,
  ],
}

/**
 * Takes any string, also an event of some other kind. `hasOwn` rather than `in`, so that inherited
 * names such as `toString` don't pass.
 */
export const isForHead = (event = '') => Object.hasOwn(TEXTS, event)

/** The part of the tournament's screen that has to do with it; of the others, the first. */
const SECTIONS: { [event: string]: string } = {
  reentry_request: 'players',
  addon_request: 'players',
  new_registration: 'players',
  table_balance_needed: 'seating',
  player_eliminated: 'seating',
}

/** Where the message leads in the panel of this club: whoever heads several may have another one open. */
export function findHeadPage(clubId: string, { event, tournamentId }: Partial<AdminPushMessage>) {
  const page = new URLSearchParams({ club: clubId })
  // Without a tournament the link carries the club alone, and the event is ignored.
  if (tournamentId) {
    page.set('tab', 'tournaments')
    page.set('tournament', tournamentId)
    // Events without an entry, such as `tournament_published`, open the tournament with no section
    // named.
    const section = event && SECTIONS[event]
    if (section) page.set('section', section)
  }
  // Club `c`, tournament `t` and an addon request give
  // `/club-admin?club=c&tab=tournaments&tournament=t&section=players`. `URLSearchParams` escapes
  // the values.
  return `/club-admin?${page}`
}

/**
 * Expects an event that `TEXTS` has; for a string from elsewhere ask `isForHead` first, or the
 * lookup yields nothing to call.
 */
export function buildAdminPushMessage(message: AdminPushMessage) {
  // Where the event was raised nobody may know who the player is.
  const named = { ...message, playerName: message.playerName || 'Игрок' }
  const [title, body] = TEXTS[message.event](named)
  return { title, body }
}
