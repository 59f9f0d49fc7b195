/*
 * Runs `entryState` over a table of cases at a fixed moment and compares the whole answer. Each
 * tournament is a variation on one base, so a row shows just what makes its answer differ.
 */
import { expect, test } from 'vitest'
import { entryState } from './entry-state.ts'

const NOW = Date.parse('2026-12-30T18:00:00Z')
const minutesAgo = (minutes: number) => new Date(NOW - minutes * 60_000).toISOString()

/**
 * 17 of 18 places are taken and none is offered, so exactly one is free.
 */
const registration = {
  status: 'registration',
  is_published: true,
  is_archived: false,
  registration_open: true,
  max_players: 18,
  counts: { entries: 17, reentries: 0, additional_sets: 0, offered: 0 },
}
const full = { ...registration, counts: { ...registration.counts, entries: 18 } }
/**
 * 17 entries and 1 offer fill all 18 places: full for others, though not for the person who holds
 * the offer.
 */
const lastPlaceOffered = { ...registration, counts: { ...registration.counts, offered: 1 } }

// The offers fix the claim window at three minutes: a notice one minute old lasts two more, one
// four minutes old has run out and leaves him in the queue. An offer is checked before
// registration is, so it outlasts a closed one.
test.each([
  ['a free place', registration, {}, { kind: 'open' }],
  ['no limit', { ...full, max_players: 0 }, {}, { kind: 'open' }],
  [
    'announced only',
    { ...registration, status: 'scheduled', registration_open: false },
    {},
    { kind: 'open' },
  ],
  ['late registration', { ...registration, status: 'running' }, {}, { kind: 'open' }],
  [
    'play without late registration',
    { ...registration, status: 'running', registration_open: false },
    {},
    { kind: 'closed' },
  ],
  ['over', { ...registration, status: 'finished' }, {}, { kind: 'closed' }],
  ['no place', full, {}, { kind: 'full' }],
  ['the last place offered to somebody else', lastPlaceOffered, {}, { kind: 'full' }],
  ['waiting', full, { waiting: { place: 3, notified_at: null } }, { kind: 'queued', place: 3 }],
  [
    'offered to him',
    lastPlaceOffered,
    { waiting: { place: 1, notified_at: minutesAgo(1) } },
    { kind: 'offered', until: NOW + 2 * 60_000 },
  ],
  [
    'offered to him, and play has begun since',
    { ...full, status: 'running', registration_open: false },
    { waiting: { place: 1, notified_at: minutesAgo(1) } },
    { kind: 'offered', until: NOW + 2 * 60_000 },
  ],
  [
    'an offer that ran out',
    full,
    { waiting: { place: 1, notified_at: minutesAgo(4) } },
    { kind: 'queued', place: 1 },
  ],
  ['entered', full, { entry: {} }, { kind: 'entered' }],
])('%s', (_, tournament, own, state) => {
  expect(entryState(tournament, own, NOW)).toEqual(state)
})
