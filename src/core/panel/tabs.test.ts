/*
 * Checks on four sample tabs who sees what, and in which order tabs come out when picked or
 * grouped.
 */
import { Trophy } from 'lucide-react'
import { expect, it } from 'vitest'
import { groupBySection, pickTabs, tabsForRole } from './tabs.ts'

const tab = (id: string, section?: string, role?: 'owner' | 'admin' | 'vovivudu') => ({
  id,
  label: id,
  section,
  role,
  icon: Trophy,
})
const TABS = [
  tab('home', 'A'),
  tab('audit', 'B', 'vovivudu'),
  tab('staff', 'A', 'admin'),
  tab('seo', 'B', 'owner'),
]
const ids = (tabs: { id: string }[]) => tabs.map(({ id }) => id).join(' ')

it.each([
  ['owner', 'home audit staff seo'],
  ['admin', 'home audit staff'],
  ['vovivudu', 'home audit'],
  ['member', 'home'],
  [null, 'home'],
])('a club’s %s sees %s', (role, seen) => {
  expect(ids(tabsForRole(TABS, role))).toBe(seen)
})

it('keeps the order that is asked for and leaves out what this person doesn’t see', () => {
  // `seo` is for owners, so an admin's list lacks it and the pick passes over it.
  expect(ids(pickTabs(tabsForRole(TABS, 'admin'), ['staff', 'seo', 'home']))).toBe('staff home')
  // `staff` joins `home` although `audit` stands between them; `sounds` has no section and drops
  // out.
  expect(groupBySection([...TABS, tab('sounds')]).map(({ tabs }) => ids(tabs))).toEqual([
    'home staff',
    'audit seo',
  ])
})
