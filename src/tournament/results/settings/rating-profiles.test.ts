/*
 * Checks that a profile survives the trip to a database row and back, and to an exported file and
 * back, and that a sparse file is completed. A fixed `now` makes ids and times predictable.
 */
import { expect, it } from 'vitest'
import {
  copyProfile,
  makeDefaultProfile,
  profileFileName,
  readProfile,
  readProfileFile,
  toProfileFile,
  toProfileRow,
} from './rating-profiles.ts'

const now = new Date('2026-03-01T18:00:00Z')
const at = now.toISOString()

it('gives a profile back as it was stored, its name too', () => {
  const copy = copyProfile(makeDefaultProfile(now), 'Ночная  лига', now)
  expect(copy).toMatchObject({ id: `profile_${now.getTime()}`, is_default: false })
  // The row carries no `usage_count` or `is_default`; both are rebuilt on reading, and the name
  // comes out of the JSON.
  const stored = readProfile({ ...toProfileRow(copy), created_at: at, updated_at: at })
  expect(stored).toMatchObject({ ...copy, config: { ...copy.config, profile_name: 'Ночная  лига' } })
})

it('reads the file that it has written, and one that says little', () => {
  const file = toProfileFile(makeDefaultProfile(now), now)
  expect(readProfileFile(JSON.stringify(file), now)).toMatchObject({
    id: `imported_${now.getTime()}`,
    name: 'Профессиональный профиль',
    config: file.config,
  })
  // A file needs a name and a config; `max_rating` and `decay_rate` are filled in, while the
  // unknown `own_rule` is kept.
  const short = readProfileFile(
    '{"profile_name": "Лига", "config": {"base_points": 7, "own_rule": [1]}}',
    now,
  )
  expect(short).toMatchObject({
    description: 'Импортированный профиль',
    tournament_types: [],
    config: { base_points: 7, max_rating: 99999, decay_rate: 0, own_rule: [1] },
  })
  // The empty config passes the check, so it is the absent name that is refused.
  expect(() => readProfileFile('{"config": {}}', now)).toThrow('Неверный формат файла профиля')
  expect(profileFileName('Ночная  лига 2')).toBe('rating_profile_Ночная_лига_2.json')
})
