/*
 * Looks up in the database what a spoken question asks for and words it as Russian sentences. The
 * keys of `ANSWERS` are action names from the command table, and each function takes just the
 * tournament's id. Clock and entries are answered by status first, so that a finished tournament
 * gets a short reply before anything is worked out. The tournament's name, for clubs with several
 * running at once, is made separately as a beginning for such an answer.
 */
import { unwrap } from '../../../../src/core/writing/write.ts'
import { leftText, spokenBlinds, timeText } from '../../../../src/tournament/clock/announcements.ts'
import { isRunning, secondsLeft } from '../../../../src/tournament/clock/clock.ts'
import { clockAt } from '../../../../src/tournament/clock/clock-at.ts'
import { findComing, findNextBreak, isInBreak } from '../../../../src/tournament/clock/levels.ts'
import { lastReentryLevel } from '../../../../src/tournament/record/fields.ts'
import { allowsReentry } from '../../../../src/tournament/record/formats.ts'
import { isLive, isOver, LIVE_STATUSES, takesEntries } from '../../../../src/tournament/record/statuses.ts'
import { tellStartMoment } from '../../../../src/ui/text/place-time.ts'
import { serviceClient } from '../client.ts'

/** What the assistant has to look up before it answers, by the name of the command. */
export const ANSWERS: Record<string, (tournamentId: string) => Promise<string>> = {
  chip_leaders: nameChipLeaders,
  tell_clock: tellClock,
  tell_entries: tellEntries,
}

/**
 * Names up to three players who are still in and have chips recorded, the largest stack first.
 */
async function nameChipLeaders(tournamentId: string): Promise<string> {
  const leaders = await unwrap(
    serviceClient()
      .from('tournament_registrations')
      .select('chips, player:players(name)')
      .eq('tournament_id', tournamentId)
      .neq('status', 'eliminated')
      .gt('chips', 0)
      .order('chips', { ascending: false })
      .limit(3),
  )
  if (!leaders.length) return 'Фишки игроков ещё не записаны.'
  return `Лидеры по фишкам: ${leaders.map(({ player, chips }) => `${player.name}, ${chips}`).join('; ')}.`
}

/** How long the level still lasts, what comes then, and when the next break begins. */
async function tellClock(tournamentId: string): Promise<string> {
  const service = serviceClient()
  // Neither read depends on the other, so they run side by side.
  const [tournament, levels] = await Promise.all([
    unwrap(service.from('tournaments').select('*').eq('id', tournamentId).single()),
    unwrap(service.from('blind_levels').select('*').eq('tournament_id', tournamentId).order('level')),
  ])
  const { status } = tournament
  if (isOver(status)) return 'Турнир уже завершён.'
  if (!isLive(status)) return `Начало ${tellStartMoment(tournament)}.`
  // One moment serves both the clock and the seconds left; two readings of the time could disagree
  // around a change of level.
  const now = Date.now()
  const clock = clockAt(tournament, levels, now)
  const left = secondsLeft(clock, now)
  const coming = findComing(levels, clock)
  const nextBreak = findNextBreak(levels, clock.current_level, left)
  // Parts that don't apply are false or empty and get filtered out below. A break that comes next
  // is already told by "Затем перерыв", so its time isn't added. That comparison is by identity:
  // both helpers have to return rows of the same `levels` array.
  const told = [
    !isRunning(clock) && 'Часы стоят.',
    `До конца ${isInBreak(levels, clock) ? 'перерыва' : 'уровня'} ${leftText(left)}.`,
    coming &&
      (coming.is_break ? 'Затем перерыв.' : `Затем уровень ${coming.level}: ${spokenBlinds(coming)}.`),
    nextBreak && nextBreak.level !== coming && `Перерыв через ${timeText(nextBreak.seconds)}.`,
  ]
  return told.filter(Boolean).join(' ')
}

/** Until when players can still enter, or enter anew. */
async function tellEntries(tournamentId: string): Promise<string> {
  const tournament = await unwrap(
    serviceClient().from('tournaments').select('*').eq('id', tournamentId).single(),
  )
  if (isOver(tournament.status)) return 'Турнир уже завершён.'
  if (!takesEntries(tournament)) return 'Регистрация закрыта.'
  // Zero stands for no re-entry. As a missing current level counts as 1, zero never passes the
  // next test.
  const last = allowsReentry(tournament.tournament_format) ? lastReentryLevel(tournament) : 0
  // With 6 as the last level, level 4 hears "до конца уровня 6", while level 7 falls through to
  // the general answers.
  if (last >= (tournament.current_level ?? 1)) return `Регистрация открыта до конца уровня ${last}.`
  // The director may open it at any time.
  return isLive(tournament.status) ? 'Регистрация открыта.' : 'Регистрация открыта до начала турнира.'
}

/** Where a club plays several tournaments at once, the answer begins with the name of the one that was commanded. */
export async function nameAmongOthers(tournamentId: string): Promise<string> {
  const tournaments = serviceClient().from('tournaments')
  const { name, clan_id } = await unwrap(tournaments.select('name, clan_id').eq('id', tournamentId).single())
  // One row is enough to know that there are others. The query is only sent when awaited, so the
  // club's filter can still be added below.
  const others = tournaments
    .select('id')
    .in('status', LIVE_STATUSES)
    .is('is_forgotten', false)
    .neq('id', tournamentId)
    .limit(1)
  // In SQL nothing equals null, so tournaments without a club need `is`.
  const played = await unwrap(clan_id ? others.eq('clan_id', clan_id) : others.is('clan_id', null))
  // Ends in a space, ready to be put before the answer.
  return played.length ? `${name}. ` : ''
}
