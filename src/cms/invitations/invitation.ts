import { platformName } from '@/core/site/platform-name.ts'
import { PLATFORM_DOMAIN, TELEGRAM_COMMUNITY } from '@/core/site/settings.ts'

export const TROPHY = '🏆 '
export const UNKNOWN_POOL = 'уточняется'

/** What an invitation says before a tournament is chosen. Its dates and amounts are only shown, never counted with. */
export const SAMPLE_INVITATION = {
  title: `${TROPHY}Покерный турнир ${platformName()}`,
  date: '30.07.2025',
  time: '18:00',
  location: 'Покерный клуб',
  buyIn: '2000₽',
  format: 'Rebuy',
  description: 'Эксклюзивный рейтинговый турнир',
  contactInfo: '',
  prizePool: '100 000₽',
  maxPlayers: '50',
  startingChips: '10 000',
  timerDuration: '20 мин/уровень',
  blindStructure: '10/20, 15/30, 20/40, 25/50...',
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

/** Who invites, and how messengers find more of his. */
export const hostOf = ({ host }: Pick<InvitationFields, 'host'>) => host || platformName()
export const hostTag = (invitation: Pick<InvitationFields, 'host'>) =>
  `#${hostOf(invitation).replace(/[^\p{L}\d]+/gu, '')}`

/** Where the invited enter; without a contact of the host's, where the platform answers. */
export const contactOf = ({ contactInfo }: Pick<InvitationFields, 'contactInfo'>) =>
  contactInfo.trim() || TELEGRAM_COMMUNITY.replace(/^https?:\/\//, '') || PLATFORM_DOMAIN

/** Cards and posts have a sign of their own before the title. */
export const plainTitle = ({ title }: Pick<InvitationFields, 'title'>) => title.replace(TROPHY, '')
