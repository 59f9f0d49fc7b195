/*
 * Checks contactLink and contactHint on the same typed texts, since the two must agree: a
 * filled-in contact of a kind that can be pressed has either a link or a hint.
 */
import { expect, test } from 'vitest'
import { type ContactKey, contactHint, contactLink } from './contacts.ts'

// A Russian number may start with 8 or with its area code: «8 800 555 35 35» and «(812) 123-45-67,
// доб. 12» both get +7, and the extension is dropped.
test.each<[ContactKey, string, string | undefined]>([
  ['phone', '+7 (999) 123-45-67', 'tel:+79991234567'],
  ['phone', '8 800 555 35 35', 'tel:+78005553535'],
  ['phone', '(812) 123-45-67, доб. 12', 'tel:+78121234567'],
  ['phone', '375 29 123-45-67', 'tel:+375291234567'],
  ['phone', 'в зале', undefined],
  ['whatsapp', '8 921 123-45-67', 'https://wa.me/79211234567'],
  ['whatsapp', 'wa.me/79211234567', 'https://wa.me/79211234567'],
  ['telegram', '@poker', 'https://t.me/poker'],
  ['telegram', 't.me/poker', 'https://t.me/poker'],
  ['telegram', 'https://t.me/+aB1', 'https://t.me/+aB1'],
  ['telegram', '../joinchat?x', undefined],
  ['telegram', 'наш канал', undefined],
  ['vk', 'vk.com/club.1', 'https://vk.com/club.1'],
  ['vk', 'club.1', 'https://vk.com/club.1'],
  ['instagram', 'www.instagram.com/@poker', 'https://www.instagram.com/poker'],
  ['website', 'club.ru', 'https://club.ru/'],
  ['website', 'скоро', undefined],
  ['website', 'javascript:alert(1)', undefined],
  [
    'address',
    'Тверская, 1',
    'https://yandex.ru/maps/?text=%D0%A2%D0%B2%D0%B5%D1%80%D1%81%D0%BA%D0%B0%D1%8F%2C%201',
  ],
  ['email', ' club@example.com ', 'mailto:club@example.com'],
  ['email', 'club@example', undefined],
])('the contact %s "%s" leads to %s', (key, value, link) => {
  expect(contactLink(key, value)).toBe(link)
  // A hint is due exactly where no link is expected, so one column of the table settles both
  // results.
  expect(contactHint(key, value) === undefined).toBe(Boolean(link))
})

// Working hours have no `link` function, and a blank text is trimmed to nothing, so contactHint
// returns before it words a hint.
test.each<[ContactKey, string]>([
  ['working_hours', 'Пн–Пт'],
  ['vk', ' '],
])('%s "%s" leads nowhere, and is no fault', (key, value) => {
  expect([contactLink(key, value), contactHint(key, value)]).toEqual([undefined, undefined])
})
