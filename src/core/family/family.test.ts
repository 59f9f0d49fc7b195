/*
 * Checks how a player's memberships settle which family is his and whether another may invite him,
 * then how members are ordered and weighed. The functions take plain arrays, so `member` builds
 * all that the first two tests need.
 */
import { expect, it } from 'vitest'
import { findFamily, findObstacle, getFamilyPower, sortFamily } from './family.ts'

const member = (
  clan_id: string,
  hierarchy_role: string | null,
  joined_at: string,
  shares_contacts = true,
) => ({
  clan_id,
  hierarchy_role,
  joined_at,
  shares_contacts,
})

const soldier = member('family', 'soldier', '2026-01-01')
const guest = member('club', 'member', '2026-05-01')

it('finds the family among the clubs that somebody plays in', () => {
  const planted = member('stranger', 'capo', '2026-06-01', false)
  const next = member('next', 'associate', '2026-03-01')
  const familyOf = (...memberships: (typeof soldier)[]) => findFamily(memberships)?.clan_id
  // `planted` is the newest and a capo, but without `shares_contacts` it is dropped before roles
  // are looked at.
  expect(familyOf(guest, soldier, planted)).toBe('family')
  expect(familyOf(soldier, next)).toBe('next')
  expect(familyOf(guest)).toBe('club')
  expect(familyOf(guest, member('other', null, '2026-02-01'))).toBeUndefined()
})

it.each([
  [[guest], false, undefined],
  [[soldier], false, 'Игрок уже состоит в клане'],
  [[member('mine', 'member', '2026-01-01')], false, 'Игрок уже состоит в клане'],
  [[member('club', 'don', '2026-01-01')], true, 'Игрок является Доном другого клана'],
])('invites whom no family holds: %j', (memberships, isHead, obstacle) => {
  // A don passes the check for being taken, so his refusal hangs on `isHead` alone.
  expect(findObstacle(memberships, 'mine', isHead)).toBe(obstacle)
})

it('lists a family from the head down, and weighs it', () => {
  const roles = ['associate', null, 'don', 'capo'].map((hierarchy_role) => ({ hierarchy_role }))
  expect(sortFamily(roles).map((one) => one.hierarchy_role)).toEqual([null, 'don', 'capo', 'associate'])
  // 200 of 40,000 is 0.5 per cent, rounded up to 1; 84,776 would give 212 and is capped.
  expect([null, 200, 84_776].map(getFamilyPower)).toEqual([0, 1, 100])
})
