import type { Tables } from '@/core/backend/database.types.ts'
import { BLIND_PRESETS, type BlindPresetKey } from './generator/presets.ts'
import { readLevels, type StructureLevel } from './levels/levels.ts'

/** A whole structure to choose. */
export interface StructureCard {
  key: string
  name: string
  description: string | null
  badge: string
  levels: StructureLevel[]
  /** Somebody has made it and may delete it. */
  isOwn: boolean
}

export const presetKey = (preset: BlindPresetKey) => `__${preset}`

type Template = Pick<
  Tables<'blind_structure_templates'>,
  'id' | 'name' | 'description' | 'levels' | 'is_default'
>

/** What marks a preset, a standard structure and one that somebody has made; an empty mark isn't shown. */
interface CardBadges {
  preset: string
  standard: string
  own: string
}

export const CHOICE_BADGES: CardBadges = { preset: 'Пресет', standard: 'Стандартный', own: 'Мой шаблон' }
/** Where a copy is loaded from. */
export const SOURCE_BADGES: CardBadges = { preset: 'Встроенный', standard: 'По умолчанию', own: '' }

/** The structures to choose from: the presets, in their own words unless others are given, then one's own templates. */
export const structureCards = (
  templates: readonly Template[],
  badges: CardBadges = CHOICE_BADGES,
  words?: Readonly<Record<BlindPresetKey, string>>,
): StructureCard[] => [
  ...(Object.keys(BLIND_PRESETS) as BlindPresetKey[]).map((preset) => ({
    key: presetKey(preset),
    name: BLIND_PRESETS[preset].name,
    description: words?.[preset] ?? BLIND_PRESETS[preset].description,
    badge: badges.preset,
    levels: readLevels(BLIND_PRESETS[preset].levels),
    isOwn: false,
  })),
  ...templates.map(({ id, name, description, levels, is_default }) => ({
    key: id,
    name,
    description,
    badge: is_default ? badges.standard : badges.own,
    levels: readLevels(levels),
    isOwn: !is_default,
  })),
]
