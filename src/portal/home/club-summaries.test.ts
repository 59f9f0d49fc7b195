import { expect, it } from 'vitest'
import { buildHomeClubSummaries } from './club-summaries.ts'

it('puts clubs first where play is on, then those with more to offer, then the larger ones', () => {
  const club = (name: string, members: number) => ({ id: name, name, members })
  const played = (clan_id: string | null, ...statuses: string[]) =>
    statuses.map((status) => ({ clan_id, status }))
  const summaries = buildHomeClubSummaries(
    [club('Пустой', 90), club('Ясень', 5), club('Берег', 5), club('Бастион', 1), club('Полночь', 2)],
    [
      ...played('Полночь', 'running'),
      ...played('Бастион', 'registration', 'registration', 'scheduled', 'scheduled'),
      ...played('Ясень', 'scheduled', 'scheduled'),
      ...played('Берег', 'scheduled', 'scheduled'),
      ...played(null, 'running'),
    ],
    2,
  )
  expect(summaries.map(({ name, upcoming, live }) => [name, upcoming.length, live])).toEqual([
    ['Полночь', 1, 1],
    // Of its four only two count, so that its members decide.
    ['Берег', 2, 0],
    ['Ясень', 2, 0],
    ['Бастион', 2, 0],
    ['Пустой', 0, 0],
  ])
})
