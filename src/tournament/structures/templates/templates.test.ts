/*
 * Checks how templates find, store, copy and describe their levels, using one preset as the source
 * of rows.
 */
import { expect, it } from 'vitest'
import { BLIND_PRESETS } from '../generator/presets.ts'
import { previewLevels } from '../levels/level-texts.ts'
import { numberLevels, readLevels } from '../levels/levels.ts'
import { copyTemplate, NEW_TEMPLATE, structureNote, templateLevels, withTemplateLevels } from './templates.ts'

const classic = readLevels(BLIND_PRESETS.classic.levels)
/**
 * Five rows against the preset's 38, so the expected count alone shows which source the levels
 * came from.
 */
const structures = [{ id: 'deep', name: 'Глубокая', levels: classic.slice(0, 5) }]
const linked = { ...NEW_TEMPLATE, blind_structure_template_id: 'deep' }
const own = { ...NEW_TEMPLATE, custom_blind_levels: classic }
/**
 * Links to an id that is not among `structures`, as after a deletion.
 */
const lost = { ...NEW_TEMPLATE, blind_structure_template_id: 'deleted' }

it.each([
  ['linked', linked, 5, 'Структура: Глубокая'],
  ['own', own, 38, 'Кастомная структура (38 ур.)'],
  ['lost', lost, 0, undefined],
  ['missing', NEW_TEMPLATE, 0, undefined],
])('finds the levels of a template whose structure is %s', (_, template, count, note) => {
  expect(templateLevels(template, structures)).toHaveLength(count)
  expect(structureNote(template, structures)).toBe(note)
})

it('stores edited levels in place of the link, and keeps the link when there are none', () => {
  expect(withTemplateLevels(linked, classic)).toMatchObject({
    custom_blind_levels: classic,
    blind_structure_template_id: null,
  })
  // A dead link is kept as well: with no levels to store, nothing replaces it.
  expect(withTemplateLevels(lost, [])).toEqual(lost)
})

it('copies a template into the list it is copied in', () => {
  const template = { ...own, name: 'Пятница', id: '1', clan_id: null, created_at: '', updated_at: '' }
  // `toEqual` would fail if the id or the dates were still in the copy.
  expect(copyTemplate(template, 'club')).toEqual({ ...own, name: 'Пятница (копия)', clan_id: 'club' })
})

it('previews a structure by its first rows', () => {
  // Five rows are renumbered from 1, with the break taking a number too. Three are shown, and 5 −
  // 3 leaves the 2 in the last line.
  expect(previewLevels(numberLevels(classic.slice(3, 8)))).toEqual([
    'Ур.1: 300/600 (600) — 20 мин',
    'Ур.2: Перерыв 15 мин',
    'Ур.3: 400/800 (800) — 20 мин',
    '...ещё 2 уровня',
  ])
  // Exactly three rows fit, so no closing line is added.
  expect(previewLevels(classic.slice(0, 3))).toHaveLength(3)
})
