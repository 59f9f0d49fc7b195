/*
 * Checks describeHunt with one open and one claimed target among three entries.
 */
import { expect, it } from 'vitest'
import { describeHunt } from './bounty-hunt.ts'

it('lets somebody be hunted again once his head was claimed', () => {
  const target = (player_id: string, claimed_by: string | null) => ({
    player_id,
    claimed_by,
    is_active: !claimed_by,
    bounty_rps: 50,
  })
  const entries = ['Анна', 'Борис', 'Вера'].map((player_id) => ({ player_id }))
  // Both prices are 50, yet the pool is 50: only Анна's is active. Борис is claimed, so he can be
  // picked again.
  const hunt = describeHunt([target('Анна', null), target('Борис', 'Вера')], entries)
  expect(hunt).toMatchObject({
    pool: 50,
    claimed: [{ player_id: 'Борис' }],
    eligible: [{ player_id: 'Борис' }, { player_id: 'Вера' }],
  })
})
