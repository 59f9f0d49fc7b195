/*
 * Checks which tournament `findCommanded` picks and which it offers. Each case gives the
 * tournaments, what was kept from before, the id to be commanded and the offered ids in their
 * order.
 */
import { expect, it } from 'vitest'
import { findCommanded } from './commanded.ts'

const NOW = Date.parse('2027-01-02T22:00:00Z')
const row = (id: string, status: string, start_time: string, finished_at: string | null = null) => ({
  id,
  status,
  start_time,
  finished_at,
  is_forgotten: false,
  is_archived: false,
})
const MAIN = row('main', 'running', '2027-01-02T16:00:00Z')
const SATELLITE = row('satellite', 'paused', '2027-01-02T20:00:00Z')
const NEXT_WEEK = row('next week', 'registration', '2027-01-09T16:00:00Z')
const LATER = row('later', 'scheduled', '2027-01-23T16:00:00Z')
/**
 * Finished an hour before `NOW`, so still within the three hours in which a tournament that has
 * ended may stay commanded.
 */
const ENDED = row('ended', 'finished', '2027-01-02T15:00:00Z', '2027-01-02T21:00:00Z')
/**
 * Finished 25 hours before `NOW`, so being the last one commanded no longer keeps it.
 */
const YESTERDAY = row('yesterday', 'completed', '2027-01-01T15:00:00Z', '2027-01-01T21:00:00Z')
/**
 * Running by its status; only the flag takes it out of the choice.
 */
const FORGOTTEN = { ...row('forgotten', 'running', '2026-12-02T15:00:00Z'), is_forgotten: true }

it.each([
  ['what is played, else the next', [LATER, NEXT_WEEK, MAIN], {}, 'main', 'main next week later'],
  ['the same while another begins', [SATELLITE, MAIN], { lastId: 'main' }, 'main', 'satellite main'],
  ['the same after its end', [MAIN, ENDED], { chosenId: 'ended' }, 'ended', 'main ended'],
  ['another that is played when it is opened anew', [MAIN, ENDED], { lastId: 'ended' }, 'main', 'main'],
  ['what has just ended, for its awards', [LATER, ENDED], { lastId: 'ended' }, 'ended', 'later ended'],
  ['nothing of yesterday', [NEXT_WEEK, YESTERDAY], { lastId: 'yesterday' }, 'next week', 'next week'],
  ['nothing that nobody has ended', [FORGOTTEN, LATER], {}, 'later', 'later'],
])('commands %s', (_, all, kept, id, ids) => {
  // By default nothing was chosen or remembered, and a case overrides only what it is about.
  const { commanded, offered } = findCommanded(all, { chosenId: '', lastId: null, ...kept }, NOW)
  // The ids are joined by spaces, and one of them has a space itself: 'main next week later' means
  // three tournaments.
  expect([commanded?.id, offered.map((one) => one.id).join(' ')]).toEqual([id, ids])
})
