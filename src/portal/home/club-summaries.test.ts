/*
 * Checks the order of the club summaries with six clubs, each placed to make one rule decide, and
 * checks the cut to two tournaments along with it.
 */
import { expect, it } from 'vitest'
import { buildHomeClubSummaries } from './club-summaries.ts'

it('puts clubs first that have played before, then those where play is on, with more to offer, the larger ones', () => {
  const club = (name: string, members: number, has_played = true) => ({ id: name, name, members, has_played })
  // Makes one tournament per status. The running one with a null club must not be counted for
  // anybody.
  const played = (clan_id: string | null, ...statuses: string[]) =>
    statuses.map((status) => ({ clan_id, status }))
  const summaries = buildHomeClubSummaries(
    [
      club('Афиша', 99, false),
      club('Пустой', 90),
      club('Ясень', 5),
      club('Берег', 5),
      club('Бастион', 1),
      club('Полночь', 2),
    ],
    [
      ...played('Афиша', 'running', 'running'),
      ...played('Полночь', 'running'),
      ...played('Бастион', 'registration', 'registration', 'scheduled', 'scheduled'),
      ...played('Ясень', 'scheduled', 'scheduled'),
      ...played('Берег', 'scheduled', 'scheduled'),
      ...played(null, 'running'),
    ],
    2,
  )
  // The last club has 99 members and two games on, yet stays last for never having played. Two
  // equal clubs are given in reverse, so only their names can order them.
  expect(summaries.map(({ name, upcoming, live }) => [name, upcoming.length, live])).toEqual([
    ['Полночь', 1, 1],
    // Of its four only two count, so that its members decide.
    ['Берег', 2, 0],
    ['Ясень', 2, 0],
    ['Бастион', 2, 0],
    ['Пустой', 0, 0],
    ['Афиша', 2, 2],
  ])
})
