/*
 * Describes the editable rating settings as data, so that inputs can be drawn from lists instead
 * of by hand. The key types are derived from `RatingSystemSettings`, which ties each entry to a
 * setting of the right kind, and `typedSetting` supplies the default when a number is left empty.
 */
import { DEFAULT_RATING_PROFILE, type RatingSystemSettings } from '../rating-settings.ts'

/**
 * Maps each setting to its own key or to `never`, and indexing with all keys then drops the
 * `never` ones. What remains is a union of the keys that hold numbers.
 */
type NumberSetting = {
  [Key in keyof RatingSystemSettings]: RatingSystemSettings[Key] extends number ? Key : never
}[keyof RatingSystemSettings]

export type SwitchSetting = {
  [Key in keyof RatingSystemSettings]: RatingSystemSettings[Key] extends boolean ? Key : never
}[keyof RatingSystemSettings]

export interface SettingField {
  key: NumberSetting
  label: string
  description?: string
  /** A decimal number that is changed in such steps; without one a whole number. */
  step?: number
  /** More than this is a mistake. */
  max?: number
}

/** An emptied field gets the usual value, which for most is 0. */
export const typedSetting = (key: NumberSetting, typed: number) => typed || DEFAULT_RATING_PROFILE[key]

export const POOL_FIELD: SettingField = {
  key: 'pool_coefficient',
  label: 'Коэффициент конвертации',
  description:
    'Все взносы (бай-ин + реентри + аддон) умножаются на этот коэффициент для формирования призового пула RPS',
  step: 0.01,
  max: 1,
}

export const BONUS_FIELDS: SettingField[] = [
  { key: 'first_place_bonus', label: '🥇 1 место' },
  { key: 'second_place_bonus', label: '🥈 2 место' },
  { key: 'third_place_bonus', label: '🥉 3 место' },
  { key: 'top_3_bonus', label: 'Топ-3 бонус' },
]

export const LIMIT_FIELDS: SettingField[] = [
  { key: 'base_points', label: 'Базовые очки за турнир', description: 'Очки каждому ITM игроку' },
  { key: 'participation_bonus', label: 'Бонус за участие', description: 'Доп. очки ITM игрокам' },
  { key: 'min_rating', label: 'Мин. рейтинг' },
  { key: 'max_rating', label: 'Макс. рейтинг' },
]

/**
 * With step 0.05 and maximum 1 the input gets 0.05 as its minimum and clamps on blur.
 */
export const DAMPENING_FIELD: SettingField = {
  key: 'high_rating_dampening',
  label: 'Коэффициент сдерживания',
  step: 0.05,
  max: 1,
}

/**
 * Without `max` these get `clampBehavior` 'none'.
 */
export const ENTRY_FIELDS: SettingField[] = [
  { key: 'rebuy_multiplier', label: 'Ребай', step: 0.1 },
  { key: 'addon_multiplier', label: 'Аддон', step: 0.1 },
]
