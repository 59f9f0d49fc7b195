type LevelTone = 'vip' | 'gold' | 'green' | 'blue' | 'grey'

/** What stands at the picture of a player with a level; nothing for one without. */
export function readLevel(
  level: number | string | undefined,
  isVIP = false,
): { text: string; tone: LevelTone } | undefined {
  if (isVIP) return { text: 'VIP', tone: 'vip' }
  if (!level) return undefined
  const [, years] = /^(\d+)\s*(?:yr|год)$/i.exec(String(level)) ?? []
  if (years) return { text: `${Number(years)}YR`, tone: Number(years) >= 5 ? 'gold' : 'green' }
  const value = Number(level)
  if (Number.isNaN(value)) return { text: String(level).toUpperCase(), tone: 'grey' }
  return { text: `Lv${value}`, tone: value >= 50 ? 'gold' : value >= 20 ? 'blue' : 'grey' }
}

/** After so many rounds without him a player loses his seat. */
export const MOST_ORBITS_OUT = 4

export function readAbsence(orbits: number): 'over' | 'warning' | undefined {
  if (orbits >= MOST_ORBITS_OUT) return 'over'
  return orbits >= MOST_ORBITS_OUT - 1 ? 'warning' : undefined
}
