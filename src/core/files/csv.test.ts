/*
 * Each one-cell table pins the order in `toCell`: the apostrophe goes in before quoting, and
 * numbers skip both.
 */
import { expect, it } from 'vitest'
import { toCsv } from './csv.ts'

it.each([
  ['Анна', 'Анна'],
  ['Анна, Борис', '"Анна, Борис"'],
  ['Анна "Акула"', '"Анна ""Акула"""'],
  ['Анна\nБорис', '"Анна\nБорис"'],
  ['=1+1', "'=1+1"],
  ['@sum("a")', `"'@sum(""a"")"`],
  [-5, '-5'],
  [12_500, '12500'],
  [null, ''],
])('%j becomes %s', (value, cell) => {
  expect(toCsv([{ name: value }], ['name'])).toBe(`name\n${cell}`)
})
