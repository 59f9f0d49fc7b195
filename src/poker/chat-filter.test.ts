/*
 * Pins down what the chat filter hides, what it must leave alone, and where repetition becomes
 * spam.
 */
import { expect, it } from 'vitest'
import { filterProfanity, isSpamMessage } from './chat-filter.ts'

// Each asterisk stands for one character, so the expected text is as long as the given one.
it.each([
  ['Сука, опять ривер', '****, опять ривер'],
  ['what the FUCK, shit', 'what the ****, ****'],
  ['ну бля, нубля', 'ну ***, ну***'],
  ['неблядь, в ебле, проблядь', 'не***дь, в е***, про***дь'],
  ['отъебись, отебись, неебу, долбоёбы', 'отъ***сь, от***сь, н****, долбо***'],
  ['грёбаный похуй', '*******й по***'],
])('%s: %s', (text, filtered) => {
  expect(filterProfanity(text)).toEqual({ filtered, hasProfanity: true })
})

// Ordinary words that contain the same letters as obscene ones. A new pattern must leave all of
// these unchanged.
it.each([
  'Ребай за 500 рублей без проблем, от рубля',
  'Хороший блеф! Блефую. Блэкджек, таблица, траблы, в дабле',
  'Влюблён, употребляю, ослабляешь, корабля, саблями, углубляться, скобля',
  'Небо, хлеба, ребята, требую, учёба, погреба, колебался, небось, чебурек',
  'Дебаты, дебит, вебинар, стебаться, Ебург',
  'Застрахуй, не психуй, психует барсук',
])('%s', (text) => {
  expect(filterProfanity(text)).toEqual({ filtered: text, hasProfanity: false })
})

// Both limits from either side: five equal characters but not four, a piece three times but not
// twice. A line break ends a run, since the dot in the pattern doesn't match it.
it.each([
  ['ааааа', true],
  ['аааа', false],
  ['все-все-все-', true],
  ['все-все-', false],
  ['а\nа\nа\nа\nа', false],
])('%j is spam: %s', (text, isSpam) => {
  expect(isSpamMessage(text)).toBe(isSpam)
})
