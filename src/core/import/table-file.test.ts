import { expect, it } from 'vitest'
import { parseTableText } from './table-file.ts'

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
