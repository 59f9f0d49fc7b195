import { expect, it } from 'vitest'
import { parseTableText } from '@/core/import/table-file.ts'
import { ASKS_WHO } from '@/core/who-is-meant.ts'
import type { KnownPlayer } from '@/player/search/recognition.ts'
import {
  countRatingHeadings,
  matchImportRows,
  parseRating,
  readRatingRows,
  toStoredRating,
} from './rating-import.ts'

// A comma or point before exactly three digits parts thousands, so «1,500» is 1500, while
// «1500.25» keeps its fraction. A cell with anything besides the number gives null, not the digits
// it starts with.
it.each([
  ['1500', 1500],
  [' 1 500 ', 1500],
  ['1\u00a0500,5', 1500.5],
  ['1,500', 1500],
  ['1.500', 1500],
  ['1500.25', 1500.25],
  ['-20', -20],
  ['1e9', 1e9],
  ['1500 очков', null],
  ['', null],
])('reads «%s» as %s', (cell, rating) => {
  expect(parseRating(cell)).toBe(rating)
})

/**
 * Null for a missing column becomes an empty list here, so the case that expects null calls
 * readRatingRows itself.
 */
const read = (text: string) => readRatingRows(parseTableText(text, countRatingHeadings), 99_999)?.rows ?? []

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
  expect(rows.map(({ id, identifier, rating, problem }) => [id, identifier, rating, problem])).toEqual([
    ['2', 'PokerFan', 1500, undefined],
    ['3', '12345', 1200, undefined],
    ['4', '=2+3', 100_000_000, 'Рейтинг должен быть от 0 до 99999'],
    ['5', 'fan2', null, 'Рейтинг «много» — не число'],
    ['7', '', 900, 'Не указан игрок'],
    ['8', 'pokerfan', 1600, 'Повторяет строку 2'],
    ['9', 'fan3', 1501, undefined],
  ])
  expect(toStoredRating(rows[1] as never)).toMatchObject({ name: 'Петров, Иван', telegram: '12345' })
  expect(toStoredRating(rows[0] as never)).toMatchObject({ name: 'PokerFan', telegram_username: 'PokerFan' })
})

it('finds the columns by their names in both languages, and does without them', () => {
  expect(read('Игрок\tГород\tРейтинг\nАнна\tТверь\t700')).toMatchObject([{ identifier: 'Анна', rating: 700 }])
  expect(read('fan,700')).toMatchObject([{ identifier: 'fan', rating: 700 }])
  expect(read('username,rating,name')).toEqual([])
  const lines = 'Ник;Турниры;Рейтинг ELO;ФИО\nShark;25;1500;Иван Петров\n@shark;3;900;Олег'
  expect(read(lines).map(toStoredRating)).toEqual([
    { player_id: null, name: 'Shark', rating: 1500 },
    { player_id: null, name: 'Олег', rating: 900, telegram_username: 'shark' },
  ])
  // The sign stays, because what follows it cannot be a Telegram user name in Latin letters.
  expect(read('Имя,RPS\n@собака,100').map(toStoredRating)).toMatchObject([{ name: '@собака' }])
  expect(readRatingRows(parseTableText('Ник;Турниры\nАнна;25'), 99_999)).toBeNull()
})

it('finds whom the lines mean, once each, and asks where a name does not tell', () => {
  const rows = read(
    'username,rating\nfan,700\nbad,x\nnobody,800\nФан,900\nОлег,100\nОлег,200\nАнна,1\nАнна,2',
  )
  const found = (...ids: string[]) => ids.map((id) => ({ id, fits: true, found_by: 'name' }) as KnownPlayer)
  // Seven answers for eight rows: «bad» has a problem, so nobody is looked up for it and the
  // answers after it move up by one.
  const answers = [found('a'), found(), found('a'), found('o', 'p'), found('o', 'p'), found(), found()]
  // Two lines for «Олег» may mean two different players, so both ask. Nobody is found for «Анна»,
  // so her second line counts as a repeat of the first.
  expect(matchImportRows(rows, answers).map(({ known, problem }) => problem ?? known?.id)).toEqual([
    'a',
    'Рейтинг «x» — не число',
    undefined,
    'Тот же игрок, что в строке 2',
    ASKS_WHO,
    ASKS_WHO,
    undefined,
    'Повторяет строку 8',
  ])
})
