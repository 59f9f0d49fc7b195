/*
 * Checks that `listDays` fills a period day by day, with today last and zeros where nothing is
 * recorded.
 */
import { expect, it } from 'vitest'
import { listDays } from './audit-log.ts'

it('lists the last days of a period, also those on which nothing happened', () => {
  const figures = { total: 5, actors: 2, active_days: 2, categories: null }
  // The first of April lies outside the week that is asked for.
  const days = { '2026-05-14': { events: 2, players: 1 }, '2026-04-01': { events: 3, players: 0 } }
  // Months count from 0, so this is noon on 15 May.
  const now = new Date(2026, 4, 15, 12)
  const week = listDays({ ...figures, days }, '7d', now)
  expect(week).toHaveLength(7)
  expect(week.slice(-2)).toEqual([
    { date: '14.05', events: 2, players: 1 },
    { date: '15.05', events: 0, players: 0 },
  ])
  // The whole time is cut to the 30 days that are drawn, and missing days count as empty ones.
  expect(listDays({ ...figures, days: null }, 'all', now)).toHaveLength(30)
})
