import { expect, it } from 'vitest'
import { formatRuPhone, readPhoneDigits } from './phone-number.ts'

/** What the field shows after each key. */
const type = (keys: string) =>
  [...keys].reduce((shown, key) => formatRuPhone(readPhoneDigits(shown + key)), '+7 ')

it.each([
  ['', '+7 '],
  ['9', '+7 (9'],
  ['9123', '+7 (912) 3'],
  ['9123456789', '+7 (912) 345-67-89'],
  ['91234567890', '+7 (912) 345-67-89'],
  ['89123456789', '+7 (912) 345-67-89'],
  ['79123456789', '+7 (912) 345-67-89'],
  ['8123456789', '+7 (812) 345-67-89'],
])('shows the typed %s as %s', (keys, shown) => {
  expect(type(keys)).toBe(shown)
})

it('takes a number in any form, wherever the cursor stood', () => {
  for (const typed of [
    '+7 912 345-67-89',
    '8 (912) 345 67 89',
    '9123456789',
    '+7 +7 912 345-67-89',
    '9123456789+7 ',
  ])
    expect(readPhoneDigits(typed)).toBe('79123456789')
})
