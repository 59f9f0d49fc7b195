/*
 * Checks with in-memory membership records, shared between the tests, which club counts as a
 * player's family, what bars an invitation, and how roles are sorted and ratings weighed.
 */
import { expect, it } from 'vitest'
import { findFamily, findObstacle, getFamilyPower, sortFamily } from './family.ts'

const member = (hierarchy_role: string | null, joined_at: string, shares_contacts = true) => ({
  hierarchy_role,
  joined_at,
  shares_contacts,
})

const soldier = member('soldier', '2026-01-01')
const capo = member('capo', '2026-03-01')
const guests = [member('member', '2026-05-01'), member(null, '2026-05-02')]
/**
 * Joined last of all, so only its false flag keeps it from being chosen over the capo.
 */
const planted = member('consigliere', '2026-06-01', false)

it('finds the family among the clubs that somebody plays in', () => {
  expect(findFamily([...guests, soldier, capo, planted])).toBe(capo)
  expect(findFamily([...guests, planted])).toBeUndefined()
})

it('invites whom no family holds', () => {
  expect(findObstacle([...guests, planted], false)).toBeUndefined()
  expect(findObstacle([...guests, soldier], false)).toBe('Игрок уже состоит в клане')
  expect(findObstacle([member('don', '2026-01-01')], true)).toBe('Игрок является Доном другого клана')
})

it('lists a family from the head down, and weighs it', () => {
  const roles = (['associate', 'don', 'capo'] as const).map((hierarchy_role) => ({ hierarchy_role }))
  expect(sortFamily(roles).map((one) => one.hierarchy_role)).toEqual(['don', 'capo', 'associate'])
  // 200 of 40,000 is 0.5 per cent, which rounds up to 1; 84,776 would give 212 and is capped.
  expect([null, 200, 84_776].map(getFamilyPower)).toEqual([0, 1, 100])
})
