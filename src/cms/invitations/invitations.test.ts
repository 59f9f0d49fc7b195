/*
 * Checks the path of an invitation from tournament record to fields, from fields to posts, and
 * through a card's address and back. The tests call the real functions without mocks, and each
 * varies one base record or the sample, so an expectation depends only on the fields changed
 * beside it.
 */
import { expect, test } from 'vitest'
import { fitCard, getCardAddress, readInvitation } from './card-address.ts'
import { fillFromTournament } from './from-tournament.ts'
import { contactOf, SAMPLE_INVITATION } from './invitation.ts'
import { buildTelegramPost, buildWhatsAppPost } from './posts.ts'
import type { InvitedTournament } from './queries.ts'

/**
 * The re-entry columns are zero or null while their rebuy counterparts hold values, so the
 * expected 700, 600 and level 8 can only come from the fallback. All the add-on columns are empty,
 * which should leave addonInfo blank.
 */
const TOURNAMENT: InvitedTournament = {
  id: '1',
  name: 'Осенний кубок',
  description: '',
  start_time: '2026-03-05T19:30:00+03:00',
  time_zone: null,
  tournament_format: 'knockout',
  max_players: 50,
  starting_chips: 500,
  timer_duration: 1200,
  break_start_level: null,
  participation_fee: 900,
  buy_in: null,
  reentry_fee: 0,
  rebuy_cost: 700,
  reentry_chips: 0,
  rebuy_chips: 600,
  reentry_end_level: null,
  rebuy_end_level: 8,
  additional_fee: 0,
  addon_cost: null,
  additional_chips: 0,
  addon_chips: null,
  additional_level: null,
  addon_level: null,
  levels: [],
  club: null,
}

test('a tournament fills the invitation with what it has, also in its older columns', () => {
  // The pool is 900 × 50 × 0.9 = 40,500, formatted by toLocaleString here as well, so the test
  // holds whatever separator the runtime's locale uses.
  expect(fillFromTournament(TOURNAMENT)).toMatchObject({
    title: '🏆 Осенний кубок',
    date: '05.03.2026',
    time: '19:30',
    buyIn: '900₽',
    prizePool: `${(40_500).toLocaleString()}₽`,
    format: 'Нокаут',
    description: 'Эксклюзивный рейтинговый турнир',
    timerDuration: '20 мин/уровень',
    breakInfo: 'Перерыв после 4 уровня',
    rebuyInfo: '700₽ = 600 фишек',
    rebuyEndLevel: 'до 8 уровня',
    addonInfo: '',
  })
  // There is no telegram entry, so the phone number has to step in as the contact.
  const contacts = [
    { content_key: 'address', content_value: 'Причальная линия, 3' },
    { content_key: 'phone', content_value: '+7 900 000-00-00' },
  ]
  expect(fillFromTournament({ ...TOURNAMENT, club: { id: '2', name: 'Берег', contacts } })).toMatchObject({
    host: 'Берег',
    location: 'Причальная линия, 3',
    contactInfo: '+7 900 000-00-00',
  })
  // A club without contacts lends its name to the location, while the contact stays empty.
  const silent = { id: '3', name: 'Новая карта', contacts: [] }
  expect(fillFromTournament({ ...TOURNAMENT, club: silent })).toMatchObject({
    host: 'Новая карта',
    location: 'Новая карта',
    contactInfo: '',
  })
  // The result comes from the platform's settings, so changing those changes this expectation.
  expect(contactOf({ contactInfo: '' })).toBe('tavrello.ru')
  // A break at number 6 is told as coming after level 5; a first entry that is no break gives no
  // text.
  const breakAt = (level: number, is_break: boolean) =>
    fillFromTournament({ ...TOURNAMENT, levels: [{ level, is_break }] }).breakInfo
  expect([breakAt(6, true), breakAt(1, false)]).toEqual(['Перерыв после 5 уровня', ''])
  // Zero players means no limit, and without a number of seats no pool can be worked out.
  const unlimited = fillFromTournament({ ...TOURNAMENT, max_players: 0 })
  expect([unlimited.maxPlayers, unlimited.prizePool]).toEqual(['без лимита', 'уточняется'])
})

// Null and freezeout share one branch; the other formats get their names from formatName.
test.each([
  ['freezeout', 'Freezeout'],
  [null, 'Freezeout'],
  ['rebuy', 'Rebuy'],
  ['reentry-additional', 'Реентри + Аддон'],
] as const)('the format %s is announced as %s', (tournament_format, format) =>
  expect(fillFromTournament({ ...TOURNAMENT, tournament_format }).format).toBe(format),
)

test('posts say only what is known of the structure', () => {
  const invitation = { ...SAMPLE_INVITATION, rebuyEndLevel: '', addonInfo: '', lateRegEndLevel: '' }
  // The structure stands between the first and second rule of 21 bars, so the posts must keep that
  // exact length for this split to find it.
  const structureOf = (post: string) => post.split('━'.repeat(21))[1]?.trim().split('\n')
  expect(structureOf(buildWhatsAppPost(invitation))).toEqual([
    '📋 СТРУКТУРА ТУРНИРА:',
    '⏱️ Уровни: 20 мин/уровень',
    '☕ Перерыв после 4 уровня',
  ])
  expect(structureOf(buildTelegramPost(invitation))).toEqual([
    '<b>📋 СТРУКТУРА ТУРНИРА:</b>',
    '<b>⏱️ Уровни:</b> 20 мин/уровень',
    '<b>☕ Перерыв:</b> Перерыв после 4 уровня',
  ])
})

test('a card is read from its address as it was sent, and messengers take the address whole', () => {
  // The title holds characters with a meaning in a query, such as & and +, to show that they
  // survive the trip. Each of the 400 letters kept from the description takes six characters once
  // encoded, 2,400 in all, which leaves room under 4,000.
  const sent = fitCard({
    ...SAMPLE_INVITATION,
    title: '🏆 Ночь & день + «50%»',
    format: '',
    addonInfo: '',
    prizePool: '',
    description: 'Ж'.repeat(5000),
  })
  const address = getCardAddress(sent)
  expect(address.length).toBeLessThan(4000)
  const card = readInvitation(address.split('?')[1] ?? '')
  const { title, description, format, addonInfo, rebuyInfo, prizePool } = card
  // Empty fields return in different ways. An empty format is sent but dropped on reading, so the
  // sample's Rebuy takes its place; an empty addonInfo is not sent at all and is read back as
  // empty, not as the sample's offer.
  expect({ title, description, format, addonInfo, rebuyInfo, prizePool }).toEqual({
    title: sent.title,
    description: sent.description,
    format: 'Rebuy',
    addonInfo: '',
    rebuyInfo: sent.rebuyInfo,
    // Nobody has promised any.
    prizePool: 'уточняется',
  })
})
