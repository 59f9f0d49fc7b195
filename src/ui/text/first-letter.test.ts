/*
 * Checks that the first sign is taken whole, with its skin tone and joined parts, and that only
 * one of two flags is kept.
 */
import { expect, it } from 'vitest'
import { firstLetter } from './first-letter.ts'

it.each([
  ['  барон', 'Б'],
  ['7 бубен', '7'],
  ['Йо', 'Й'],
  ['🦊 Лиса', '🦊'],
  ['👨‍👩‍👧‍👦 Семья', '👨‍👩‍👧‍👦'],
  ['🇷🇺🇰🇿 Сборная', '🇷🇺'],
  ['🏴󠁧󠁢󠁥󠁮󠁧󠁿 Лев', '🏴󠁧󠁢󠁥󠁮󠁧󠁿'],
  ['👋🏽Привет', '👋🏽'],
  ['🤷🏽‍♀️ Не знаю', '🤷🏽‍♀️'],
  ['❤️Червы', '❤️'],
  ['7️⃣ Семёрка', '7️⃣'],
  ['', ''],
])('the first sign of «%s» is %s', (name, letter) => expect(firstLetter(name)).toBe(letter))
