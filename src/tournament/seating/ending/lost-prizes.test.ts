/*
 * Checks who falls out of the paid places between two states of the entries, by comparing a map of
 * earlier paid finishers with a changed list.
 */
import { expect, it } from 'vitest'
import { findLostPrizes, findPaid } from './lost-prizes.ts'

const out = (id: string, final_position: number) => ({ id, status: 'eliminated', final_position })
const playing = (id: string) => ({ id, status: 'playing', final_position: null })

it.each([
  ['somebody came late', [out('third', 4), out('fourth', 5)], 3, ['third']],
  ['the field has grown by a paid place as well', [out('third', 4), out('fourth', 5)], 4, []],
  ['he is back in play', [playing('third'), out('fourth', 4)], 3, []],
  ['another one went out', [out('third', 3), out('fourth', 4)], 3, []],
  ['the director pays fewer places', [out('third', 3), out('fourth', 4)], 2, []],
])('finds who has lost his prize: %s', (_, entries, paid, lost) => {
  // With 3 paid places the map holds only 'third', so 'fourth' is not reported in any case.
  const before = findPaid([playing('first'), playing('second'), out('third', 3), out('fourth', 4)], 3)
  expect(findLostPrizes(before, entries, paid).map(({ id }) => id)).toEqual(lost)
})
