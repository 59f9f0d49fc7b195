/*
 * Pins down how levels, absences, action names and card codes are read, mostly as tables of an
 * input and the text expected for it.
 */
import { expect, it } from 'vitest'
import { readCard } from '../playing-cards/card-face.ts'
import { readAction } from './actions.ts'
import { readAbsence, readLevel } from './badges.ts'

// Years turn gold from 5 on, plain levels from 50; VIP goes before any level, and 0 has no badge.
it.each([
  [0, false, undefined],
  [55, true, 'VIP vip'],
  [7, false, 'Lv7 grey'],
  ['20', false, 'Lv20 blue'],
  [55, false, 'Lv55 gold'],
  ['3год', false, '3YR green'],
  ['5 yr', false, '5YR gold'],
  ['pro', false, 'PRO grey'],
])('level %s, VIP %s, is shown as %s', (level, isVIP, shown) => {
  const badge = readLevel(level, isVIP)
  expect(badge && `${badge.text} ${badge.tone}`).toBe(shown)
})

it('warns in the last round before the seat is lost', () => {
  // With a limit of 4 rounds, 3 is the only count that warns.
  expect([0, 2, 3, 4, 5].map(readAbsence)).toEqual([undefined, undefined, 'warning', 'over', 'over'])
})

it('knows an action in every spelling', () => {
  for (const action of ['allin', 'ALLIN', 'all-in', 'all_in']) expect(readAction(action).label).toBe('ОЛЛ-ИН')
  // An unknown action keeps its own spelling as the label and falls back to the tone of a fold.
  expect(readAction('straddle')).toEqual({ label: 'straddle', tone: 'fold' })
})

it.each([
  ['Th', '10h'],
  ['10h', '10h'],
  [' aS ', 'As'],
  ['1h', undefined],
  ['Ax', undefined],
  ['??', undefined],
  ['XX', undefined],
  ['', undefined],
])('reads the card "%s" as %s', (text, card) => {
  const face = readCard(text)
  expect(face && face.rank + face.suit).toBe(card)
})
