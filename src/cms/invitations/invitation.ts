import dayjs from 'dayjs'
import { platformName } from '@/core/site/platform-name.ts'
import { PLATFORM_DOMAIN, TELEGRAM_COMMUNITY } from '@/core/site/settings.ts'
import {
  addonChips,
  addonFee,
  entryFee,
  lastAddonLevel,
  lastReentryLevel,
  reentryChips,
  reentryFee,
} from '@/tournament/record/fields.ts'
import { formatName } from '@/tournament/record/formats.ts'
import type { InvitedTournament } from './queries.ts'

const TROPHY = '🏆 '
export const UNKNOWN_POOL = 'уточняется'
const VENUE = 'Покерный клуб'
const DESCRIPTION = 'Эксклюзивный рейтинговый турнир'
const BLINDS = '10/20, 15/30, 20/40, 25/50...'
const BREAK_LEVEL = 4
const LATE_LEVEL = 6
const ADDON_LEVEL = 7
const LEVEL_SECONDS = 1200
/** The rest of the entry fees stays with the club. */
const PRIZE_SHARE = 0.9

/** What an invitation says before a tournament is chosen. Its dates and amounts are only shown, never counted with. */
export const SAMPLE_INVITATION = {
  title: `${TROPHY}Покерный турнир ${platformName()}`,
  date: '30.07.2025',
  time: '18:00',
  location: VENUE,
  buyIn: '2000₽',
  format: 'Rebuy',
  description: DESCRIPTION,
  contactInfo: '',
  prizePool: '100 000₽',
  maxPlayers: '50',
  startingChips: '10 000',
  timerDuration: '20 мин/уровень',
  blindStructure: BLINDS,
  breakInfo: 'Перерыв после 4 уровня',
  rebuyInfo: '1000₽ = 5000 фишек',
  rebuyEndLevel: 'до 6 уровня',
  addonInfo: '1000₽ = 5000 фишек',
  addonLevel: 'на 7 уровне',
  lateRegEndLevel: 'до 6 уровня',
  blindLevels: 'Уровни по 20 минут',
  /** The club's name; without one the platform invites. */
  host: '',
  /** Where the invited enter: the ids of both. */
  club: '',
  tournament: '',
}

export type InvitationFields = typeof SAMPLE_INVITATION

export const formatStart = (start: string, pattern: string) =>
  dayjs(start).isValid() ? dayjs(start).format(pattern) : start

const offer = (fee: number, chips: number) =>
  fee ? `${fee.toLocaleString()}₽ = ${chips.toLocaleString()} фишек` : ''

export function fillFromTournament(tournament: InvitedTournament): InvitationFields {
  const { name, description, start_time, tournament_format, max_players, starting_chips, club } = tournament
  const contact = (key: string) =>
    club?.contacts.find(({ content_key }) => content_key === key)?.content_value?.trim()
  const fee = entryFee(tournament)
  const pool = fee * (max_players ?? 0) * PRIZE_SHARE
  const minutes = (tournament.timer_duration || LEVEL_SECONDS) / 60
  const lateLevel = `до ${lastReentryLevel(tournament) || LATE_LEVEL} уровня`
  return {
    title: TROPHY + name,
    date: formatStart(start_time, 'DD.MM'),
    time: formatStart(start_time, 'HH:mm'),
    location: contact('address') || club?.name || VENUE,
    buyIn: fee ? `${fee.toLocaleString()}₽` : 'бесплатно',
    format:
      !tournament_format || tournament_format === 'freezeout' ? 'Freezeout' : formatName(tournament_format),
    description: description || DESCRIPTION,
    contactInfo: contact('telegram') || contact('phone') || '',
    prizePool: pool ? `${pool.toLocaleString()}₽` : UNKNOWN_POOL,
    maxPlayers: max_players ? String(max_players) : 'без лимита',
    startingChips: starting_chips.toLocaleString(),
    timerDuration: `${minutes} мин/уровень`,
    blindStructure: BLINDS,
    breakInfo: `Перерыв после ${tournament.break_start_level || BREAK_LEVEL} уровня`,
    rebuyInfo: offer(reentryFee(tournament), reentryChips(tournament)),
    rebuyEndLevel: lateLevel,
    addonInfo: offer(addonFee(tournament), addonChips(tournament)),
    addonLevel: `на ${lastAddonLevel(tournament) || ADDON_LEVEL} уровне`,
    lateRegEndLevel: lateLevel,
    blindLevels: `Уровни по ${minutes} минут`,
    host: club?.name ?? '',
    club: club?.id ?? '',
    tournament: tournament.id,
  }
}

/** Who invites, and how messengers find more of his. */
export const hostOf = ({ host }: Pick<InvitationFields, 'host'>) => host || platformName()
export const hostTag = (invitation: Pick<InvitationFields, 'host'>) =>
  `#${hostOf(invitation).replace(/[^\p{L}\d]+/gu, '')}`

/** Where the invited enter; without a contact of the host's, where the platform answers. */
export const contactOf = ({ contactInfo }: Pick<InvitationFields, 'contactInfo'>) =>
  contactInfo.trim() || TELEGRAM_COMMUNITY.replace(/^https?:\/\//, '') || PLATFORM_DOMAIN

/** Cards and posts have a sign of their own before the title. */
export const plainTitle = ({ title }: Pick<InvitationFields, 'title'>) => title.replace(TROPHY, '')
