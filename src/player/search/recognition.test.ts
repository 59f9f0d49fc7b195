/*
 * Checks which traces `tellApart` picks for people of one name, and in which order and wording it
 * joins them.
 */
import { expect, test } from 'vitest'
import { type KnownPlayer, tellApart } from './recognition.ts'

/**
 * Whatever a case leaves out is the same for all its people, so only what it names can tell them
 * apart.
 */
const member = (known: Partial<KnownPlayer>) =>
  ({
    is_member: true,
    rating: 100,
    games: 1,
    contact: null,
    last_game: '2026-12-30',
    ...known,
  }) as KnownPlayer

// An empty contact still takes one of the first two places. In the case with a third trace, the
// second and third person both read just 2 November at first, so the games are added for all
// three.
test.each<[string, Partial<KnownPlayer>[], string[]]>([
  ['the contact first', [{ contact: '+7 900' }, { contact: '@two' }], ['+7 900', '@two']],
  ['games where both came the same evening', [{ games: 12 }, {}], ['12 игр', '1 игра']],
  [
    'the evening where they came on different ones',
    [{ games: 12, last_game: '2026-11-02' }, {}],
    ['последняя игра 2 нояб. 2026 · 12 игр', 'последняя игра 30 дек. 2026 · 1 игра'],
  ],
  [
    'a third trace only where two are the same',
    [{ contact: '+7 900' }, { games: 3, last_game: '2026-11-02' }, { games: 4, last_game: '2026-11-02' }],
    [
      '+7 900 · последняя игра 30 дек. 2026 · 1 игра',
      'последняя игра 2 нояб. 2026 · 3 игры',
      'последняя игра 2 нояб. 2026 · 4 игры',
    ],
  ],
  ['nothing where nothing differs', [{}, {}], ['', '']],
])('people of one name are told apart by %s', (_, namesakes, notes) => {
  // With `true` the rating counts as shown already and stays out of the notes.
  expect(tellApart(namesakes.map(member), true)).toEqual(notes)
})
