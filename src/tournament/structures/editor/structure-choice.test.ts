/*
 * Pins down the order and keys of the structure cards, and that the default choice matches one of
 * them.
 */
import { expect, it } from 'vitest'
import { structureCards } from '../structure-cards.ts'
import { FIRST_CHOICE } from './structure-choice.ts'

it('offers the presets and then one’s own templates', () => {
  // Levels that aren't a list must not throw or drop the card: it stays, with 0 levels.
  const cards = structureCards([
    { id: 'own', name: 'Вечер', description: null, levels: 'broken', is_default: false },
  ])
  expect(cards.map(({ key, levels }) => [key, levels.length])).toEqual([
    ['__express', 35],
    ['__classic', 38],
    ['__deep', 40],
    ['own', 0],
  ])
})

it('marks the card of the structure that a tournament gets without a choice', () => {
  // Looked up by key, so a renamed preset key fails here too.
  const first = structureCards([]).find(({ key }) => key === FIRST_CHOICE.key)
  expect(first?.levels).toEqual(FIRST_CHOICE.levels)
})
