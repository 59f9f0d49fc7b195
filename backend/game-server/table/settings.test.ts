/*
 * Runs readChange over a table of changes: an accepted one comes back as columns with new values,
 * a refused one as a sentence.
 */
import { expect, it } from 'vitest'
import { SETTINGS, settingsOf } from '../../../src/poker/table-settings.ts'
import { readChange } from './settings.ts'

const usual = Object.fromEntries(SETTINGS.map(({ column, usual }) => [column, usual]))

// Sending the usual values along with one other shows that unchanged settings drop out, so a
// tournament accepts them although its blinds are locked.
it.each([
  ['cash', { chatEnabled: false, foreign: 1 }, { chat_enabled: false }],
  ['cash', { ...settingsOf(usual), rakePercent: 2.5 }, { rake_percent: 2.5 }],
  ['cash', { bigBlind: 5 }, 'Малый блайнд больше большого'],
  ['cash', { actionTimeSeconds: 301 }, 'Настройка вне допустимого (actionTimeSeconds): От 5 до 300'],
  ['tournament', { ...settingsOf(usual), chatEnabled: false }, { chat_enabled: false }],
  ['tournament', { smallBlind: 5, chatEnabled: false }, 'Блайнды и время задаёт турнир'],
])('at a %s table the change %j becomes %j', (table_type, change, outcome) => {
  expect(readChange(change, { ...usual, table_type } as never)).toEqual(outcome)
})
