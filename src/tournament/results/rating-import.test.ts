/*
 * Checks the way of a ratings table from text to import choices: cells are read as numbers, lines
 * become rows with a problem where they can't be used, and the rows are then turned into what the
 * backend takes or matched with known players. The row tests go through parseTableText, so they
 * also depend on how it splits lines and cells.
 */
import { expect, it } from 'vitest'
import { parseTableText } from '@/core/table-file.ts'
import { matchImportRows, parseRating, readRatingRows, toWire } from './rating-import.ts'

it.each([
  ['1500', 1500],
  [' 1 500 ', 1500],
  ['1\u00a0500,5', 1500.5],
  ['1,500', 1500],
  ['1500.25', 1500.25],
  ['-20', -20],
  ['1e9', 1e9],
  ['1500 очков', null],
  ['', null],
])('reads «%s» as %s', (cell, rating) => {
  expect(parseRating(cell)).toBe(rating)
})

const read = (text: string) => readRatingRows(parseTableText(text), 99_999)

it('tells the fate of every line', () => {
  const rows = read(`username,rating,name
@PokerFan;1500
12345,1 200,"Петров, Иван"
=2+3,100000000
fan2,много
,900
pokerfan,1600
fan3,1500,5,Анна
`)
  expect(rows.map(({ line, identifier, rating, problem }) => [line, identifier, rating, problem])).toEqual([
    [2, 'PokerFan', 1500, undefined],
    [3, '12345', 1200, undefined],
    [4, '=2+3', 100_000_000, 'Рейтинг должен быть от 0 до 99999'],
    [5, 'fan2', null, 'Рейтинг «много» — не число'],
    [6, '', 900, 'Не указан игрок'],
    [7, 'pokerfan', 1600, 'Повторяет строку 2'],
    [8, 'fan3', 1500.5, undefined],
  ])
  expect(toWire(rows[1] as never)).toMatchObject({ name: 'Петров, Иван', telegram: '12345' })
  expect(toWire(rows[0] as never)).toMatchObject({ name: 'PokerFan', telegram_username: 'PokerFan' })
})

it('finds the columns by their names in both languages, and does without them', () => {
  expect(read('Игрок\tГород\tРейтинг\nАнна\tТверь\t700')).toMatchObject([{ identifier: 'Анна', rating: 700 }])
  // The second cell is a number already, so the first line counts as data and not as a header.
  expect(read('fan,700')).toMatchObject([{ identifier: 'fan', rating: 700 }])
  expect(read('username,rating,name')).toEqual([])
})

it('offers to make new players of those nobody knows', () => {
  const rows = read('username,rating\nfan,700\nnobody,800\nbad,x')
  const fan = { player_id: 'a', name: 'Фан', rating: 100, is_member: true, found_by: 'username' } as const
  expect(matchImportRows(rows, [fan, null, null])).toMatchObject([
    { matchType: 'username', selected: true, willCreate: false },
    { matchType: 'not_found', selected: true, willCreate: true },
    { matchType: 'not_found', selected: false, willCreate: false },
  ])
})
