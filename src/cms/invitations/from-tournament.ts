/*
 * Translates a tournament record into the texts of an invitation. Amounts are first worked out as
 * numbers and then formatted, and what the record lacks is replaced by a default, the sample's
 * wording or an empty string. An empty string matters further on: getCardAddress leaves out such
 * optional fields.
 */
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
import { tellStartDay, tellStartTime } from '@/ui/text/place-time.ts'
import { type InvitationFields, SAMPLE_INVITATION, TROPHY, UNKNOWN_POOL } from './invitation.ts'
import type { InvitedTournament } from './queries.ts'

const BREAK_LEVEL = 4
const LATE_LEVEL = 6
const ADDON_LEVEL = 7
/**
 * In seconds, like timer_duration: 1200 / 60 gives levels of 20 minutes.
 */
const LEVEL_SECONDS = 1200
/** The rest of the entry fees stays with the club. */
const PRIZE_SHARE = 0.9

/**
 * A fee of zero means there is no offer and gives an empty string; 700 and 600 give "700₽ = 600
 * фишек".
 */
const offer = (fee: number, chips: number) =>
  fee ? `${fee.toLocaleString()}₽ = ${chips.toLocaleString()} фишек` : ''

/** Breaks are counted among the levels. */
function tellBreak({ levels: [first], break_start_level }: InvitedTournament) {
  // Only the first entry of levels is looked at. A break numbered 6 follows level 5, an entry that
  // is no break gives no text, and an empty list falls back to break_start_level, then to
  // BREAK_LEVEL.
  if (first && !first.is_break) return ''
  return `Перерыв после ${first ? first.level - 1 : break_start_level || BREAK_LEVEL} уровня`
}

export function fillFromTournament(tournament: InvitedTournament): InvitationFields {
  const { name, description, tournament_format, max_players, starting_chips, club } = tournament
  // A value of nothing but spaces is trimmed to an empty string, which is why the callers use ||
  // and not ?? to move on to the next source.
  const contact = (key: string) =>
    club?.contacts.find(({ content_key }) => content_key === key)?.content_value?.trim()
  const fee = entryFee(tournament)
  // A full house is assumed: 900 × 50 × 0.9 = 40,500. With no fee or no limit on players the
  // product is 0, and the pool is announced as UNKNOWN_POOL.
  const pool = fee * (max_players ?? 0) * PRIZE_SHARE
  const minutes = (tournament.timer_duration || LEVEL_SECONDS) / 60
  // One level serves both the end of rebuys and the end of late registration.
  const lateLevel = `до ${lastReentryLevel(tournament) || LATE_LEVEL} уровня`
  return {
    title: TROPHY + name,
    date: tellStartDay(tournament),
    time: tellStartTime(tournament),
    location: contact('address') || club?.name || SAMPLE_INVITATION.location,
    buyIn: fee ? `${fee.toLocaleString()}₽` : 'бесплатно',
    format:
      !tournament_format || tournament_format === 'freezeout' ? 'Freezeout' : formatName(tournament_format),
    description: description || SAMPLE_INVITATION.description,
    contactInfo: contact('telegram') || contact('phone') || '',
    prizePool: pool ? `${pool.toLocaleString()}₽` : UNKNOWN_POOL,
    maxPlayers: max_players ? String(max_players) : 'без лимита',
    startingChips: starting_chips.toLocaleString(),
    timerDuration: `${minutes} мин/уровень`,
    blindStructure: SAMPLE_INVITATION.blindStructure,
    breakInfo: tellBreak(tournament),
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
