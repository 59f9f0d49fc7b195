/*
 * Checks the phone field in two ways: `type` plays single key presses through `followTyping`,
 * carrying text and cursor from one key to the next, while pasted forms go straight to
 * `readRuPhone`. The difference matters because a number typed key by key is reformatted after
 * each digit, so a leading 8 or 7 has to be judged before the rest is known.
 */
import { expect, it } from 'vitest'
import { followTyping, readRuPhone } from './phone-number.ts'

/** What the field shows after these keys, < for Backspace. */
function type(keys: string, shown = '+7 ', cursor = shown.length) {
  for (const key of keys) {
    const before = key === '<' ? shown.slice(0, cursor - 1) : shown.slice(0, cursor) + key
    const typed = before + shown.slice(cursor)
    shown = followTyping(typed, before.length)
    // A browser leaves it at the end of a text that the page has changed.
    cursor = shown === typed ? before.length : shown.length
  }
  return shown
}

// In 84951234567 the 8 stays at first, giving +7 (849) 512-34-56 after ten digits; the eleventh
// shows that it was a prefix, and it is dropped.
it.each([
  ['', '+7 '],
  ['9', '+7 (9'],
  ['9123', '+7 (912) 3'],
  ['9123456789', '+7 (912) 345-67-89'],
  ['84951234567', '+7 (495) 123-45-67'],
  ['89123456789', '+7 (912) 345-67-89'],
  ['79123456789', '+7 (912) 345-67-89'],
  ['8123456789', '+7 (812) 345-67-89'],
  ['7771234567', '+7 (777) 123-45-67'],
  ['87771234567', '+7 (777) 123-45-67'],
  ['+7 777 123 45 67', '+7 (777) 123-45-67'],
  ['+998 90 1', '+998901'],
])('shows the typed %s as %s', (keys, shown) => {
  expect(type(keys)).toBe(shown)
})

it('lets a digit be put right where it stands', () => {
  const number = '+7 (912) 345-67-89'
  expect(type('<4', number, number.indexOf('4'))).toBe('+7 (912) 445-67-89')
  // After Backspace the field holds +7 (87) 345-67-89. Reading it then would drop the 8 as a
  // prefix before 7, so the text must stay untouched until the 9 arrives.
  expect(type('<9', '+7 (887) 345-67-89', '+7 (8'.length)).toBe('+7 (987) 345-67-89')
  // With the cursor at 0 the first key gives "9+7 "; the +7 behind the cursor doesn't count as
  // digits being edited.
  expect(type('9123456789', '+7 ', 0)).toBe(number)
})

it('takes a number in any form, wherever the cursor stood', () => {
  // Codes 777 and 701 begin with 7 themselves, so a ten-digit form must keep that 7 while an
  // eleven-digit one loses its first digit.
  const forms = (code: string) => [
    `+7 ${code} 345-67-89`,
    `+7${code}3456789`,
    `8 (${code}) 345 67 89`,
    `8${code}3456789`,
    `7 ${code} 345 67 89`,
    `${code}3456789`,
  ]
  for (const code of ['912', '777', '701'])
    for (const number of forms(code))
      for (const typed of [number, `+7 ${number}`, `${number}+7 `])
        expect([typed, readRuPhone(typed).phone]).toEqual([typed, `7${code}3456789`])
})

it('makes no number of +7 from another, nor from one with a digit too many or too few', () => {
  const others = [
    '+998 90 123 45 67',
    '998901234567',
    '+375 (29) 123-45-67',
    '+852 1234 5678',
    '+65 8123 4567',
    '8 029 123-45-67',
    '050 123 45 67',
  ]
  // In 7912345678 the 7 before a 9 is taken for the country code, which leaves nine digits.
  const wrong = ['+7 (777) 123-45-671', '+7 (912) 345-67-890', '+7 (701) 234-56-7', '7912345678']
  for (const typed of [...others, ...others.map((one) => `+7 ${one}`), ...wrong])
    expect([typed, readRuPhone(typed).phone]).toEqual([typed, undefined])
  // Typed with a 7 of his own, which can't be told from one too many at the end.
  expect(readRuPhone(type('77771234567'))).toMatchObject({ phone: undefined, refusal: expect.any(String) })
})
