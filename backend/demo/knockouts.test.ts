/*
 * Checks which bounty a knockout is stored with and whether the price on the loser's head is
 * claimed along with it. The cases combine a tournament that pays for knockouts, or doesn't, with
 * a target that is open, claimed or absent.
 */
import { expect, it } from 'vitest'
import { recordKnockout } from './knockouts.ts'

const AT = '2026-03-01T18:00:00Z'
const knockout = { id: 'cup', tournament_format: 'knockout', knockout_bounty: 50 }
const freezeout = { id: 'cup', tournament_format: 'freezeout', knockout_bounty: null }
const target = { id: 'head', player_id: 'loser', bounty_rps: 30, is_active: true }
const claimed = { ...target, is_active: false }

// When both apply, the knockout carries the tournament's 50, not the 30 on the head, yet the
// target is still claimed.
it.each([
  ['the tournament pays for it', knockout, [], 50, false],
  ['a price is on his head', freezeout, [target], 30, true],
  ['both', knockout, [target], 50, true],
  ['his head has been paid for', freezeout, [claimed], 0, false],
  ['no bounty is set', { ...knockout, knockout_bounty: null }, [], 0, false],
])('records one knockout when %s', (_, tournament, targets, bounty, isClaimed) => {
  const record = recordKnockout(tournament, 'winner', 'loser', AT, targets)
  expect(record.knockout).toEqual({
    tournament_id: 'cup',
    eliminator_id: 'winner',
    eliminated_id: 'loser',
    bounty_rps: bounty,
  })
  expect(record.claim?.change).toEqual(
    isClaimed ? { claimed_by: 'winner', claimed_at: AT, is_active: false } : undefined,
  )
})
