/*
 * Checks how texts become table lines: first the splitting into cells, then the encodings, and
 * last the choice of headings and the line numbers. Most cases pass a small counting function,
 * which decides what passes for a heading.
 */
import { expect, it } from 'vitest'
import { parseTableText, readTableFile } from './table-file.ts'

it.each([
  [
    'cells with line breaks',
    'Ник;Заметка\r\n"Акула\r\nбелая";"раз; два"\r\nКит;',
    [
      ['Акула белая', 'раз; два'],
      ['Кит', ''],
    ],
  ],
  ['two numbers in a cell', 'Ник,Телефон\nАкула,+7 900; +7 901', [['Акула', '+7 900; +7 901']]],
  ['a line with a separator of its own', 'Ник,Рейтинг\nАкула;1500', [['Акула', '1500']]],
  [
    'quotes in names',
    'Ник;Игры\nВася "Кит" П.;1\n"Кит;2\n"Рак ""младший""";3',
    [
      ['Вася "Кит" П.', '1'],
      ['"Кит', '2'],
      ['Рак "младший"', '3'],
    ],
  ],
  [
    'signs that nobody sees',
    'Ник;Телефон\n\u200bОлег\u00ad\ud83e\u0007;\u202a+7 900\u202c',
    [['Олег', '+7 900']],
  ],
  ['one column', 'Ник\nПетров, Иван', [['Петров, Иван']]],
])('reads %s', (_, text, cells) => {
  // Without a counter no line is a heading, so all filled lines come back and the first is dropped
  // here.
  const [, ...lines] = parseTableText(text)
  expect(lines.map((line) => line.cells)).toEqual(cells)
})

/**
 * The leading mark becomes the bytes FF FE on a little-endian machine, by which the decoder knows
 * this encoding.
 */
const utf16 = (text: string) =>
  new Uint8Array(new Uint16Array([...`\uFEFF${text}`].map((sign) => sign.charCodeAt(0))).buffer)
/**
 * «А» is 0x410, and less 0x350 that is 0xC0, its place in windows-1251. «Ё» and «ё» lie outside
 * the range, so the samples must do without them.
 */
const windows1251 = (text: string) =>
  Uint8Array.from(text, (sign) =>
    sign >= 'А' && sign <= 'я' ? sign.charCodeAt(0) - 0x350 : sign.charCodeAt(0),
  )

it.each([
  ['in two bytes a letter', utf16, 'Ник\tГород\r\nАкула\tТверь'],
  ['in the old encoding', windows1251, 'Ник;Город\r\nАкула;Тверь'],
  ['that names its separator', windows1251, 'sep=;\r\nНик;Город\r\nАкула;Тверь'],
  ['with a title', windows1251, 'Клуб, июль\r\n\r\nНик;Город\r\nАкула;Тверь'],
])('reads a text %s', async (_, encode, text) => {
  const { lines } = await readTableFile(new Blob([encode(text)]), ([first]) => Number(first === 'Ник'))
  expect(lines.map(({ cells }) => cells)).toEqual([
    ['Ник', 'Город'],
    ['Акула', 'Тверь'],
  ])
})

it('takes the line that names most columns for the headings, be they in two lines', () => {
  // Gives 0 without «Имя», so the lower line alone counts for nothing; only joined with the one
  // above does it reach 3, against 1 for the title.
  const count = (cells: readonly string[]) =>
    cells.includes('Имя') ? cells.filter((cell) => /^(Имя|Телефон|Telegram)$/.test(cell)).length : 0
  const lines = parseTableText('Имя\nИмя;Контакты;;Игры\n;Телефон;Telegram;\nАнна;1;2;3', count)
  // The joined headings take the number of the lower line, 3, so the numbers below still match the
  // file.
  expect(lines).toEqual([
    { line: 3, cells: ['Имя', 'Телефон', 'Telegram', 'Игры'] },
    { line: 4, cells: ['Анна', '1', '2', '3'] },
  ])
})

it('reads headings once that stand on each page, and keeps equal lines of a list without any', () => {
  const read = (text: string) =>
    parseTableText(text, ([first]) => Number(first === 'Ник')).map(({ line }) => line)
  expect(read('Ник;Игры\nАнна;1\nНик;Игры\nОлег;1')).toEqual([1, 2, 4])
  // With no headings found there is nothing to compare with, so equal lines stay.
  expect(read('Анна;1\nАнна;1')).toEqual([1, 2])
})
