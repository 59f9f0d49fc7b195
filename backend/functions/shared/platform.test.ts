/*
 * Pins down which club names `signAs` keeps, alters or turns down.
 */
import { expect, it } from 'vitest'
import { signAs } from './platform.ts'

// Four digits pass, as in 1905; the eleven of the phone number give null.
it.each([
  ['Клуб 777', 'Клуб 777'],
  ['Клуб 1905 года', 'Клуб 1905 года'],
  ['Игра 24/7: им. Пушкина', 'Игра 24/7: им. Пушкина'],
  ['Покер24.рф', 'Покер24 рф'],
  ['https://bad.example/a', 'https://bad example/a'],
  ['Звоните 8 800 555-35-35', null],
  ['Ваш счёт закрыт, сообщите код службе', null],
])('a club called «%s» signs as «%s»', (name, signature) => {
  expect(signAs(name)).toBe(signature)
})
