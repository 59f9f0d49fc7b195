/*
 * Checks when a time warning falls due and what the voice then says, down to the Russian word
 * forms. The first table tests the moment, the second the wording, and the last two tests cover
 * breaks and level changes.
 */
import { expect, it } from 'vitest'
import {
  findDueWarning,
  levelStartText,
  nextLevelText,
  tellOfBreak,
  timeWarningText,
  warningMoments,
} from './announcements.ts'
import { level } from './engine/simulation.ts'

/**
 * The switches for thirty and ten seconds are absent, which counts as off.
 */
const ON = { five_minutes: true, two_minutes: true, one_minute: true }
/**
 * 300 and 30 coincide with fixed warnings, while 180 exists just here.
 */
const OWN = [
  { seconds: 300, message: 'Пять минут, господа' },
  { seconds: 30, message: 'Полминуты' },
  { seconds: 180, message: 'Три минуты' },
]

// From 301 to 299 the clock skipped 300 by one second, which still counts; 298 is too far past.
// Starting at 300 is no crossing, and neither is going up from 240.
it.each([
  [301, 300, 300],
  [301, 299, 300],
  [305, 298, undefined],
  [300, 299, undefined],
  [240, 300, undefined],
  [181, 180, 180],
])('from %s to %s seconds left', (before, after, due) => {
  expect(findDueWarning(before, after, 1, warningMoments(OWN), null)?.seconds).toBe(due)
})

it.each([
  [300, 'Пять минут, господа'],
  [120, 'Внимание! До окончания уровня остались две минуты. Скоро блайнд ап!'],
  // Switched off, also with a text of one's own.
  [30, null],
  [180, 'Три минуты'],
  [2, 'Внимание! До окончания уровня осталось две секунды.'],
  [90, 'Внимание! До окончания уровня осталось одна минута.'],
  [1500, 'Внимание! До окончания уровня осталось 25 минут.'],
  [1320, 'Внимание! До окончания уровня осталось 22 минуты.'],
])('says with %s seconds left: %s', (seconds, text) => {
  expect(timeWarningText(seconds, ON, OWN)).toBe(text)
})

// The sentence about rising blinds has to disappear as well, not just the word for the level.
it('warns in a break of its end', () => {
  expect(tellOfBreak(timeWarningText(60, ON) ?? '')).toBe(
    'Внимание! До окончания перерыва осталась одна минута.',
  )
})

it('names the ante of a level that has one, and the length of a break', () => {
  expect(levelStartText({ ...level(3, 600), ante: 50 })).toBe(
    'Новый уровень 3! Малый блайнд 300, большой блайнд 600, анте 50. Блайнды повышены, удачи игрокам!',
  )
  expect(nextLevelText(level(3, 600))).toBe(
    'Внимание! Через 10 секунд переход на уровень 3. Малый блайнд 300, большой блайнд 600',
  )
  // The third argument makes the level a break, announced by its length and without blinds.
  expect(nextLevelText(level(4, 630, true))).toBe('Внимание! Через 10 секунд начинается перерыв на 10 минут')
})
