/*
 * Checks how the moment something begins is worded for people in different time zones. One table
 * feeds the same instant through the three tellers with changing zones, and two further tests
 * cover when the year is shown and which of two start times counts. Results are matched mostly by
 * pattern, which leaves the words between date and time open.
 */
import { expect, it } from 'vitest'
import { tellShortStart, tellStartDate, tellStartMoment, tellStartTime } from './place-time.ts'

// 22:30 UTC is 01:30 on the next day in Moscow but 18:30 on the same day in New York, so the date
// has to follow the zone too.
it.each([
  ['Moscow, as nothing else is known', null, '01:30', /^2 мая.* 01:30$/, /^2 мая 2026/],
  ['where clocks show the same', 'Europe/Minsk', '01:30', /^2 мая.* 01:30$/, /^2 мая 2026/],
  ['Kaliningrad', 'Europe/Kaliningrad', '00:30 (Калининград)', /^2 мая.* 00:30 \(Калининград\)$/, /^2 мая/],
  ['Vladivostok', 'Asia/Vladivostok', '08:30 (Владивосток)', /^2 мая.* 08:30 \(Владивосток\)$/, /^2 мая/],
  ['New York', 'America/New_York', '18:30 (Нью-Йорк)', /^1 мая.* 18:30 \(Нью-Йорк\)$/, /^1 мая 2026/],
  ['a zone that this machine does not know', 'Mars/Olympus', '01:30', /^2 мая/, /^2 мая/],
])('tells the time of the place: %s', (_, time_zone, time, moment, date) => {
  const played = { start_time: '2026-05-01T22:30:00Z', time_zone }
  expect(tellStartTime(played)).toBe(time)
  expect(tellStartMoment(played)).toMatch(moment)
  expect(tellStartDate(played)).toMatch(date)
})

it('names the year where people would think of another one', () => {
  const at = (days: number) => ({ start_time: new Date(Date.now() + days * 86_400_000).toISOString() })
  // Hours and minutes are parted by a colon, so four digits in a row can only be the year.
  expect(tellShortStart(at(30))).not.toMatch(/\d{4}/)
  expect(tellShortStart(at(-364))).toMatch(/\d{4}/)
})

it('tells when play has begun where that was long before its time', () => {
  // Five and a half hours early passes the limit of one hour, so 17:00 UTC is told as 20:00 in
  // Moscow; five minutes early keeps the planned 01:30.
  const begun = (started_at: string) => tellStartTime({ start_time: '2026-05-01T22:30:00Z', started_at })
  expect(begun('2026-05-01T17:00:00Z')).toBe('20:00')
  expect(begun('2026-05-01T22:25:00Z')).toBe('01:30')
})
