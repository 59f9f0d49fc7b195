import { expect, it } from 'vitest'
import type { Tables } from '@/core/backend/database.types.ts'
import { entryFee, freePlaces, mapLegacyTournamentFields, reentryCount } from './fields.ts'
import { isFinished } from './statuses.ts'

it('reads the older column where the present one is empty or 0', () => {
  expect(entryFee({ participation_fee: 0, buy_in: 1500 })).toBe(1500)
  expect(entryFee({ participation_fee: 1000, buy_in: 1500 })).toBe(1000)
  expect(entryFee({ participation_fee: null })).toBe(0)
  expect(reentryCount({ reentries: 2, rebuys: 2 })).toBe(2)
})

it('has no limit without a number of players', () => {
  expect(freePlaces({ max_players: 9 }, 10)).toBe(0)
  expect(freePlaces({ max_players: 0 }, 500)).toBe(Number.POSITIVE_INFINITY)
  expect(freePlaces({ max_players: null }, 500)).toBe(Number.POSITIVE_INFINITY)
})

it('takes both words for a finished tournament', () => {
  expect(['finished', 'completed', 'paused'].map(isFinished)).toEqual([true, true, false])
})

it('gives an old row the present names and the values that screens need', () => {
  const row = { clan_id: 'club', starting_chips: 10000, buy_in: 500, addon_level: 8, timer_remaining: 0 }
  const mapped = mapLegacyTournamentFields(row as Tables<'tournaments'>)
  expect(mapped).toMatchObject({
    participation_fee: 500,
    reentry_chips: 10000,
    additional_level: 8,
    current_level: 1,
    current_small_blind: 100,
    timer_remaining: 1200,
  })
  expect(mapped).not.toHaveProperty('clan_id')
})
