/*
 * Checks `isRepeated` with pairs of taps: each row lays its changes over `first` to make the
 * second tap, and may alter the earlier one too.
 */
import { expect, test } from 'vitest'
import { isRepeated, type Tap } from './one-tap.ts'

const first: Tap = { at: 1000, place: { x: 300, y: 200 }, control: 'Исключить Анну' }

// At 1499 the second tap comes 499 ms later and still repeats; at 1500 it doesn't. On another
// control the distance decides: 0 px repeats, 60 px doesn't.
test.each<[string, Partial<Tap>, boolean, Partial<Tap>?]>([
  ['a double tap', { at: 1150 }, true],
  ['a slow double tap that strays over a wide button', { at: 1499, place: { x: 380, y: 200 } }, true],
  ['a second thought', { at: 1500 }, false],
  [
    'the list has moved: somebody else lies under the finger',
    { at: 1300, control: 'Исключить Бориса' },
    true,
  ],
  ['the next row, pressed fast', { at: 1300, place: { x: 300, y: 260 }, control: 'Исключить Бориса' }, false],
  [
    'a held key, and a question has taken the focus',
    { at: 1030, place: undefined, control: 'Удалить' },
    true,
    { place: undefined },
  ],
  ['a key here, a finger on the next field', { at: 1250, control: 'Подпись' }, false, { place: undefined }],
  ['a stepper', { at: 1150, isStepper: true }, false],
  ['a stepper that has come under the finger', { at: 1150, control: '+1 мин', isStepper: true }, true],
])('%s', (_, second, expected, before) => {
  // A `place: undefined` in a row overwrites the place of `first`, as for a pressed key.
  expect(isRepeated({ ...first, ...second }, { ...first, ...before })).toBe(expected)
})
