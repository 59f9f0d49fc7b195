import { expect, test } from 'vitest'
import { type ContactKey, contactLink } from './contacts.ts'

test.each<[ContactKey, string, string | undefined]>([
  ['phone', '+7 (999) 123-45-67', 'tel:+79991234567'],
  ['phone', '8 800 555 35 35', 'tel:88005553535'],
  ['whatsapp', '+7 (999) 123-45-67', 'https://wa.me/79991234567'],
  ['telegram', '@poker', 'https://t.me/poker'],
  ['telegram', 'https://t.me/poker', 'https://t.me/poker'],
  ['telegram', '../joinchat?x', 'https://t.me/..%2Fjoinchat%3Fx'],
  ['website', 'club.ru', 'https://club.ru/'],
  ['website', 'javascript:alert(1)', undefined],
  [
    'address',
    'Тверская, 1',
    'https://yandex.ru/maps/?text=%D0%A2%D0%B2%D0%B5%D1%80%D1%81%D0%BA%D0%B0%D1%8F%2C%201',
  ],
  ['email', ' club@example.com ', 'mailto:club@example.com'],
  ['working_hours', 'Пн–Пт', undefined],
  ['vk', ' ', undefined],
])('the contact %s "%s" leads to %s', (key, value, link) => {
  expect(contactLink(key, value)).toBe(link)
})
