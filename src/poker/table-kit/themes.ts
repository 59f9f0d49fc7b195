/**
 * Lists what a table's look can be put together from: felt colours, card backs, card faces and
 * glows. Each list is a constant checked against its interface with `satisfies`, so a missing
 * field or an unknown pattern stops the type check, while `as const` keeps the ids as literal
 * types. Entries are told apart by id and not by name, since names repeat between the lists:
 * «Классика» stands in three of them.
 */
interface TableTheme {
  id: string
  name: string
  /** Of the felt. */
  color: string
}

export const TABLE_THEMES = [
  { id: 'navy-gold', name: 'Премиум', color: '#1a2a3a' },
  { id: 'classic-green', name: 'Классика', color: '#0d5c2e' },
  { id: 'royal-blue', name: 'Роял', color: '#1e3a5f' },
  { id: 'midnight', name: 'Полночь', color: '#0a1628' },
  { id: 'crimson', name: 'Кримсон', color: '#5c1a1a' },
  { id: 'purple', name: 'Аметист', color: '#3d1a5c' },
  { id: 'gold', name: 'Золото', color: '#5c4a1a' },
] as const satisfies readonly TableTheme[]

/**
 * The six patterns are each used by one entry of CARD_BACKS. A new one has to be named here first,
 * or `satisfies` refuses the entry.
 */
type CardBackPattern = 'grid' | 'diamonds' | 'dots' | 'diagonal' | 'circles' | 'waves'

export interface CardBack {
  id: string
  name: string
  accentColor: string
  pattern: CardBackPattern
}

export const CARD_BACKS = [
  { id: 'brennick-orange', name: 'Brennick', accentColor: '#ff7a00', pattern: 'grid' },
  { id: 'blue-diamond', name: 'Алмаз', accentColor: '#3b82f6', pattern: 'diamonds' },
  { id: 'red-classic', name: 'Классика', accentColor: '#dc2626', pattern: 'dots' },
  { id: 'green-casino', name: 'Казино', accentColor: '#16a34a', pattern: 'diagonal' },
  { id: 'purple-royal', name: 'Роял', accentColor: '#9333ea', pattern: 'circles' },
  { id: 'gold-vip', name: 'VIP', accentColor: '#ca8a04', pattern: 'waves' },
] as const satisfies readonly CardBack[]

interface CardStyle {
  id: string
  name: string
  description: string
}

export const CARD_STYLES = [
  { id: 'classic', name: 'Классика', description: 'Стандартный дизайн' },
  { id: 'modern', name: 'Модерн', description: 'Современный минимализм' },
  { id: 'fourcolor', name: '4-цвета', description: 'Все масти разного цвета' },
  { id: 'jumbo', name: 'Jumbo', description: 'Крупные индексы' },
] as const satisfies readonly CardStyle[]

/**
 * Read off the list, so it comes out as 'classic' | 'modern' | 'fourcolor' | 'jumbo' and grows
 * with it. Without `as const` above it would be any string.
 */
export type CardStyleId = (typeof CARD_STYLES)[number]['id']

interface TableGlowStyle {
  id: string
  name: string
  description: string
  /** Colour of its swatch. */
  preview: string
}

/**
 * No glow is an entry like the others, with a swatch of its own, so a choice drawn from this list
 * needs no extra case for it.
 */
export const TABLE_GLOW_STYLES = [
  {
    id: 'none',
    name: 'Без подсветки',
    description: 'Классический вид без эффектов',
    preview: '#1a1a2e',
  },
  { id: 'cyberpunk', name: 'Киберпанк', description: 'Hi-tech неоновое свечение', preview: '#00d4ff' },
  { id: 'mafia', name: 'Мафия', description: 'Элегантный золотой стиль', preview: '#d4a574' },
  { id: 'western', name: 'Вестерн', description: 'Тёплый медный салун', preview: '#b87333' },
  { id: 'cosmic', name: 'Космос', description: 'Глубокий космос и туманности', preview: '#9b59b6' },
  { id: 'vegas', name: 'Вегас', description: 'Яркие неоновые огни', preview: '#ff1493' },
  { id: 'matrix', name: 'Матрица', description: 'Цифровой дождь', preview: '#00ff41' },
  { id: 'elegant', name: 'Элегант', description: 'Минималистичная роскошь', preview: '#d4af37' },
] as const satisfies readonly TableGlowStyle[]
