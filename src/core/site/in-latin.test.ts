/*
 * Checks whole names: «Щ» capitalises only the first letter of «Shch», «ь» and «ъ» vanish, «ё»
 * becomes «e».
 */
import { expect, it } from 'vitest'
import { inLatin } from './in-latin.ts'

it.each([
  ['Кортаро', 'Kortaro'],
  ['Объём & Щука 24', 'Obem & Shchuka 24'],
  ['Мышь, Юля, Я', 'Mysh, Yulya, Ya'],
  ['Tavrello', 'Tavrello'],
])('writes %s as %s', (name, latin) => {
  expect(inLatin(name)).toBe(latin)
})
