/*
 * Converts rating profiles between the form used in the app, a `cms_settings` row and an exported
 * JSON file. New, copied, stored and imported profiles all pass through `makeProfile`, which fills
 * in the derived fields, and each caller then overrides what its source knows better. The current
 * time is passed in, so the results depend on the arguments alone.
 */
import type { Tables } from '@/core/backend/database.types.ts'
import { DEFAULT_RATING_PROFILE, parseRatingSettings, type RatingSystemSettings } from '../rating-settings.ts'

/** A named copy of the rating settings, kept beside others. Nothing is rated by it. */
export interface RatingProfile {
  id: string
  name: string
  description: string
  config: RatingSystemSettings
  tournament_types: string[]
  is_default: boolean
  created_at: string
  updated_at: string
  usage_count: number
  avg_rating_change: number
}

/**
 * This id is what makes a profile the default one: `makeProfile` derives `is_default` from it,
 * also for rows read back from the table.
 */
export const DEFAULT_PROFILE_ID = 'default_profile'

interface NewProfile {
  id: string
  name: string
  description: string
  config: RatingSystemSettings
}

/**
 * Both times start out equal and the usage figures at 0. Tournament types come from the config, or
 * are empty if it has none.
 */
function makeProfile({ config, ...about }: NewProfile, now: Date): RatingProfile {
  const at = now.toISOString()
  return {
    ...about,
    config,
    tournament_types: config.tournament_types ?? [],
    is_default: about.id === DEFAULT_PROFILE_ID,
    created_at: at,
    updated_at: at,
    usage_count: 0,
    avg_rating_change: 0,
  }
}

export const makeDefaultProfile = (now: Date) =>
  makeProfile(
    {
      id: DEFAULT_PROFILE_ID,
      name: 'Профессиональный профиль',
      description: 'Продвинутая конфигурация рейтинговой системы для профессиональных турниров',
      config: DEFAULT_RATING_PROFILE,
    },
    now,
  )

/**
 * The order of the spreads matters: `makeProfile` replaces the id, times, usage figures and
 * default flag of the source, and the last line then puts back the source's tournament types,
 * which may differ from those in its config. The id ends in the milliseconds of `now`.
 */
export const copyProfile = (source: RatingProfile, name: string, now: Date): RatingProfile => ({
  ...source,
  ...makeProfile(
    {
      id: `profile_${now.getTime()}`,
      name,
      description: `Копия профиля: ${source.name}`,
      config: source.config,
    },
    now,
  ),
  tournament_types: source.tournament_types,
})

type ProfileRow = Pick<
  Tables<'cms_settings'>,
  'setting_key' | 'setting_value' | 'description' | 'created_at' | 'updated_at'
>

/** The table has no column for a profile's name, so the name lives in its settings. */
export function readProfile(row: ProfileRow): RatingProfile {
  // A null value reads as an empty config, and the name then falls back to the row's key. Text
  // that is not JSON throws. Unlike `readProfileFile`, this parses the settings as they stand,
  // without `parseRatingSettings`.
  const config: RatingSystemSettings = JSON.parse(row.setting_value ?? '{}')
  return {
    ...makeProfile(
      {
        id: row.setting_key,
        name: config.profile_name || row.setting_key,
        description: row.description ?? '',
        config,
      },
      new Date(row.created_at),
    ),
    updated_at: row.updated_at,
  }
}

/**
 * `profile_name` is written after the config, so a name already inside it is replaced. A copy
 * therefore keeps its own name instead of its source's. Usage figures and times are not part of
 * the row.
 */
export const toProfileRow = ({ id, name, description, config }: RatingProfile) => ({
  setting_key: id,
  setting_value: JSON.stringify({ ...config, profile_name: name }),
  setting_type: 'json' as const,
  category: 'rating_profiles' as const,
  description,
})

/** In place of the one with the same id, or at the end. */
export const withProfile = (profiles: readonly RatingProfile[], profile: RatingProfile): RatingProfile[] =>
  profiles.some(({ id }) => id === profile.id)
    ? profiles.map((other) => (other.id === profile.id ? profile : other))
    : [...profiles, profile]

export const toProfileFile = ({ name, description, config }: RatingProfile, now: Date) => ({
  profile_name: name,
  profile_description: description,
  config,
  export_date: now.toISOString(),
  version: '1.0',
})

/**
 * A run of whitespace becomes one underscore; other characters stay as they are.
 */
export const profileFileName = (name: string) => `rating_profile_${name.replace(/\s+/g, '_')}.json`

/**
 * Throws on text that is not JSON as well as on JSON without a config or a name. The result has a
 * fresh `imported_` id, so it stands beside existing profiles and is not the default, even if the
 * file was exported from the default one.
 */
export function readProfileFile(text: string, now: Date): RatingProfile {
  const file = JSON.parse(text)
  if (!file?.config || !file.profile_name) throw new Error('Неверный формат файла профиля')
  return {
    ...makeProfile(
      {
        id: `imported_${now.getTime()}`,
        name: file.profile_name,
        description: file.profile_description || 'Импортированный профиль',
        config: parseRatingSettings(JSON.stringify(file.config)),
      },
      now,
    ),
    tournament_types: file.config.tournament_types ?? [],
  }
}
