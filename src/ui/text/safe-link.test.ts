/*
 * Checks which typed addresses `safeLink` completes, resolves against a page or refuses.
 */
import { expect, test } from 'vitest'
import { safeLink } from './safe-link.ts'

test.each([
  ['example.com', 'https://example.com/'],
  [' youtube.com/watch?v=1 ', 'https://youtube.com/watch?v=1'],
  ['example.com:8080/a', 'https://example.com:8080/a'],
  ['клуб.рф', 'https://xn--90ard6a.xn--p1ai/'],
  ['club@example.com', 'mailto:club@example.com'],
  ['\u200bhttp://a.ru', 'http://a.ru/'],
  ['/blog', 'https://portal.ru/blog'],
  ['#rules', 'https://portal.ru/about#rules'],
  ['java.script:alert(1)', undefined],
  ['javascript:alert(1)//a.ru', undefined],
  ['data:text/html,a', undefined],
])('the address %s leads to %s', (typed, link) => {
  expect(safeLink(typed, 'https://portal.ru/about')).toBe(link)
})
