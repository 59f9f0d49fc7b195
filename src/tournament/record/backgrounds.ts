/** The built-in pictures for a tournament's card, shipped in the folder of static files. */
export const TOURNAMENT_BACKGROUND_PRESETS = [
  { id: 'poker-green', label: 'Покерный стол', image: '/assets/poker-table-green.jpg' },
  { id: 'gold-luxury', label: 'Золото', image: '/assets/gold-luxury.jpg' },
  { id: 'royal-purple', label: 'Королевский', image: '/assets/royal-purple.jpg' },
  { id: 'crimson-night', label: 'Кровавый', image: '/assets/crimson-night.jpg' },
  { id: 'ocean-blue', label: 'Океан', image: '/assets/ocean-blue.jpg' },
  { id: 'neon-orange', label: 'Неон', image: '/assets/neon-orange.jpg' },
  { id: 'silver-elite', label: 'Серебро', image: '/assets/silver-elite.jpg' },
  { id: 'gold-cards-premium', label: 'Золотые карты', image: '/assets/gold-cards-premium.jpg' },
] as const

type PresetId = (typeof TOURNAMENT_BACKGROUND_PRESETS)[number]['id']

const PRESET_OF_FORMAT: Record<string, PresetId> = {
  rebuy: 'neon-orange',
  reentry: 'crimson-night',
  pko: 'royal-purple',
  bounty: 'gold-luxury',
  freezeout: 'gold-cards-premium',
  default: 'gold-cards-premium',
  satellite: 'ocean-blue',
}

/** Earlier versions stored the second word. */
const PRESET = /^(?:preset|gradient):(.*)$/s

export const presetBackground = (id: string) => `preset:${id}`

/** A picture of one's own: the address that the picker's text field shows. */
export const isOwnBackground = (value: string | null | undefined) =>
  Boolean(value) && !PRESET.test(value ?? '')

/** The picture's address for a stored background or a format, null where there is none. */
export function resolveTournamentBackground(value: string | null | undefined): string | null {
  if (!value) return null
  const presetId = PRESET.exec(value)?.[1] ?? PRESET_OF_FORMAT[value]
  if (presetId !== undefined) {
    return TOURNAMENT_BACKGROUND_PRESETS.find(({ id }) => id === presetId)?.image ?? null
  }
  return /^(?:http|\/)/.test(value) ? value : null
}
