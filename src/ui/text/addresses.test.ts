/*
 * Checks that addresses are found in plain text, Markdown and HTML, and that what is already a
 * link or code is left as it was.
 */
import { expect, test } from 'vitest'
import { linkInHtml, linkInMarkdown, splitAtAddresses } from './addresses.ts'

test('finds addresses in a text, without the stop behind them', () => {
  // Addresses stand at the odd places, which is what `TypedText` relies on.
  expect(splitAtAddresses('Зал: https://a.ru/b?c=1&d. Вход (http://e.ru).')).toEqual([
    'Зал: ',
    'https://a.ru/b?c=1&d',
    '. Вход (',
    'http://e.ru',
    ').',
  ])
})

test.each([
  ['Читайте https://a.ru.', 'Читайте <https://a.ru>.'],
  ['[зал](https://a.ru) <https://b.ru>', '[зал](https://a.ru) <https://b.ru>'],
  ['[https://a.ru](https://a.ru)', '[https://a.ru](https://a.ru)'],
  ['**https://a.ru/b_(c)** (https://a.ru)', '**<https://a.ru/b_(c)>** (<https://a.ru>)'],
  ['`https://a.ru` [см. https://a.ru](/b)', '`https://a.ru` [см. https://a.ru](/b)'],
])('lets addresses in Markdown be pressed: %s', (typed, shown) => {
  expect(linkInMarkdown(typed)).toBe(shown)
})

// `&amp;` is part of an address, `&nbsp;` ends it. A relative address names no site, so its link
// says only «Смотреть».
test.each([
  ['<p>https://a.ru/?b=1&amp;c</p>', '<p><a href="https://a.ru/?b=1&amp;c">https://a.ru/?b=1&amp;c</a></p>'],
  ['«https://a.ru&nbsp;— зал»', '«<a href="https://a.ru">https://a.ru</a>&nbsp;— зал»'],
  ['<a href="https://a.ru">https://a.ru</a>', '<a href="https://a.ru">https://a.ru</a>'],
  ['<img src="https://a.ru/b.jpg">', '<img src="https://a.ru/b.jpg">'],
  [
    '<iframe width="560" src="https://www.youtube.com/embed/1" allowfullscreen></iframe>',
    '<p><a href="https://www.youtube.com/embed/1">Смотреть на youtube.com</a></p>',
  ],
  ['<video controls><source src="/a.mp4"></video>', '<p><a href="/a.mp4">Смотреть</a></p>'],
])('leaves links in HTML, and makes them of addresses and frames: %s', (typed, shown) => {
  expect(linkInHtml(typed)).toBe(shown)
})
