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
  ['one column', 'Ник\nПетров, Иван', [['Петров, Иван']]],
])('reads %s', (_, text, cells) => {
  const [, ...lines] = parseTableText(text)
  expect(lines.map((line) => line.cells)).toEqual(cells)
})

const utf16 = (text: string) =>
  new Uint8Array(new Uint16Array([...`\uFEFF${text}`].map((sign) => sign.charCodeAt(0))).buffer)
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
  const lines = await readTableFile(new Blob([encode(text)]), ([first]) => first === 'Ник')
  expect(lines.map(({ cells }) => cells)).toEqual([
    ['Ник', 'Город'],
    ['Акула', 'Тверь'],
  ])
})
