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

const PRESET_CARDS: readonly (readonly [preset: BlindPresetKey, description: string])[] = [
  ['express', 'EPT-стиль ~3ч — 12 мин/уровень, анте с 2-го'],
  ['classic', 'WSOP-стиль ~5ч — 20 мин/уровень, анте с 2-го'],
  ['deep', 'EPT Main ~6ч — 25 мин/уровень, анте с 3-го'],
]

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

const CHOICE_BADGES: CardBadges = { preset: 'Пресет', standard: 'Стандартный', own: 'Мой шаблон' }
/** Where a copy is loaded from. */
export const SOURCE_BADGES: CardBadges = { preset: 'Встроенный', standard: 'По умолчанию', own: '' }

/** The structures to choose from: the presets, then one's own templates. */
export const structureCards = (
  templates: readonly Template[],
  badges: CardBadges = CHOICE_BADGES,
): StructureCard[] => [
  ...PRESET_CARDS.map(([preset, description]) => ({
    key: presetKey(preset),
    name: BLIND_PRESETS[preset].name,
    description,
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
