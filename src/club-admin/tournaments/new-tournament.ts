import type { TablesInsert } from '@/core/backend/database.types.ts'
import { allowsReentry, unusedSettings } from '@/tournament/record/formats.ts'
import { breakFor, gameLevel, numberLevels } from '@/tournament/structures/levels/levels.ts'

/** What somebody says about a tournament that is to open its registration at once. */
export type NewTournament = Omit<TablesInsert<'tournaments'>, 'clan_id' | 'status' | 'is_published'>

const LEVEL_SECONDS = 900
const BREAK_SECONDS = 600

const DEFAULT_CLUB_BLIND_LEVELS: (readonly [small: number, big: number, ante: number] | null)[] = [
  [25, 50, 0],
  [50, 100, 0],
  [75, 150, 0],
  [100, 200, 25],
  null,
  [150, 300, 50],
  [200, 400, 50],
  [300, 600, 75],
  [400, 800, 100],
  null,
  [500, 1000, 100],
  [600, 1200, 200],
]

/** An evening of ten levels, with a break after every four. */
export const clubBlindLevels = (duration: number | null | undefined) =>
  numberLevels(
    DEFAULT_CLUB_BLIND_LEVELS.map((blinds) =>
      blinds ? gameLevel(...blinds, duration || LEVEL_SECONDS) : breakFor(BREAK_SECONDS),
    ),
  )

/** The row of such a tournament: published, registration open, the clock before its first level. */
export function openTournament(given: NewTournament, clubId: string) {
  const { knockout_bounty: _, ...unused } = unusedSettings(given.tournament_format, true)
  return {
    ...given,
    ...(allowsReentry(given.tournament_format)
      ? { additional_x2_enabled: given.additional_x2_enabled === true }
      : unused),
    clan_id: clubId,
    status: 'registration' as const,
    is_published: true,
    current_level: 1,
    current_small_blind: 25,
    current_big_blind: 50,
  }
}
