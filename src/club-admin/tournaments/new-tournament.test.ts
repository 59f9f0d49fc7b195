/*
 * Checks the row that opens a tournament's registration at once, and the default blind levels. The
 * cases feed in contradictory settings and expect the builder's own values to win.
 */
import { expect, it } from 'vitest'
import { clubBlindLevels, openTournament } from './new-tournament.ts'

const given = { name: 'Вечер', start_time: '2025-01-15T19:00:00Z', starting_chips: 20_000 }
const sold = {
  reentry_fee: 500,
  reentry_chips: 1,
  reentry_end_level: 6,
  additional_fee: 700,
  additional_level: 8,
}

it.each([undefined, 'freezeout'] as const)(
  'sells nothing twice in a tournament of format %s',
  (tournament_format) => {
    const settings = {
      ...given,
      ...sold,
      tournament_format,
      additional_x2_enabled: true,
      additional_start_level: 7,
    }
    // Neither format allows reentry, so the values from sold must be overwritten and not merely
    // left as given.
    expect(openTournament(settings, 'club')).toMatchObject({
      reentry_fee: 0,
      reentry_chips: 0,
      reentry_end_level: null,
      additional_fee: 0,
      additional_chips: 0,
      additional_start_level: null,
      additional_level: null,
      additional_x2_enabled: false,
    })
  },
)

it('opens registration, whatever else was said', () => {
  // The finished status must lose, because openTournament sets its own after spreading the input.
  const settings = { ...given, ...sold, tournament_format: 'reentry-additional' as const, status: 'finished' }
  expect(openTournament(settings, 'club')).toMatchObject({
    ...sold,
    additional_x2_enabled: false,
    clan_id: 'club',
    status: 'registration',
    is_published: true,
  })
})

it('plays ten levels of the given length and breaks of ten minutes', () => {
  const durations = (length?: number) => clubBlindLevels(length).map(({ duration }) => duration)
  // The length has to differ from the 600 seconds of a break, or the two breaks would be counted
  // too and give 12.
  expect(durations(1200).filter((length) => length === 1200)).toHaveLength(10)
  expect([durations()[0], durations()[4], durations()[9]]).toEqual([900, 600, 600])
})
