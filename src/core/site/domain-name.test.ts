/*
 * Runs each pair both ways, so the URL parser's encoding is checked against the hand-written
 * decoder; ace-1.ru shows that plain labels pass unchanged.
 */
import { expect, test } from 'vitest'
import { toSentDomain, toTypedDomain } from './domain-name.ts'

test.each([
  ['клуб.рф', 'xn--90ard6a.xn--p1ai'],
  ['покер-клуб-полночь.рф', 'xn-----blcoychcsbhcbij5c7dse.xn--p1ai'],
  ['poker-туз.club.ru', 'xn--poker--npf1gj.club.ru'],
  ['münchen.de', 'xn--mnchen-3ya.de'],
  ['ace-1.ru', 'ace-1.ru'],
])('%s is sent as %s', (typed, sent) => {
  expect(toSentDomain(typed)).toBe(sent)
  expect(toTypedDomain(sent)).toBe(typed)
})
