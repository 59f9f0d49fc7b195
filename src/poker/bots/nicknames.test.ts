/*
 * Fixes the names that bots are shown under, and checks that people keep theirs and that generated
 * names differ.
 */
import { expect, it } from 'vitest'
import {
  generateNicknameForIndex,
  generateUniqueNicknames,
  isBotNickname,
  maskBotName,
  maskBotNameById,
} from './nicknames.ts'

it('gives a bot the same name on every screen and in every window', () => {
  expect(['TestBot_1', 'TestBot_2', 'Bot_7'].map(maskBotName)).toEqual(['xleox', 'FoldWP10', 'LuckyTatiana'])
  // 5 and -5 agree because the seed is the absolute value of the index.
  expect([0, 1, 2, 5, -5].map((index) => generateNicknameForIndex(index))).toEqual([
    'Ivan709',
    'Tom545',
    'Nikita_Hawk',
    'Rich_Pocket',
    'Rich_Pocket',
  ])
})

it('leaves people their names', () => {
  expect(['CashBot_1', 'testbot_1', 'Robotnik'].map(maskBotName)).toEqual([
    'CashBot_1',
    'testbot_1',
    'Robotnik',
  ])
  const first = maskBotNameById('a', 'Bot_7')
  // The id decides here: Bot_8 gets the name stored for Bot_7, while Anna does not look like a bot
  // and skips the store.
  expect(maskBotNameById('a', 'Bot_8')).toBe(first)
  expect(maskBotNameById('a', 'Anna')).toBe('Anna')
})

it('makes as many different names as are asked for, none of them a bot’s', () => {
  const names = generateUniqueNicknames(500)
  expect(new Set(names).size).toBe(500)
  expect(names.some(isBotNickname)).toBe(false)
  expect(generateUniqueNicknames(0)).toEqual([])
})
