import { useLocalStorage } from '@mantine/hooks'
import { createLogger } from '@/core/logger.ts'
import { recalculateTournament } from '../../actions.ts'

const log = createLogger('RatingManagement')

/** What this device does by itself around the results of a tournament. */
const DEFAULT_RATING_SETTINGS = {
  auto_calculate: true,
  auto_publish: true,
  auto_update_leaderboard: true,
  send_notifications: true,
}

export type RatingAutomation = typeof DEFAULT_RATING_SETTINGS

const storageKey = (clubId?: string) => (clubId ? `ratingSettings_${clubId}` : 'ratingSettings')

/** What is stored counts as a whole: a key that it lacks is off. */
function parseAutomation(stored: string | null | undefined): RatingAutomation {
  try {
    return JSON.parse(stored ?? '') ?? DEFAULT_RATING_SETTINGS
  } catch {
    return DEFAULT_RATING_SETTINGS
  }
}

/** Each club has its own, and so has the platform. */
export const useAutomation = (clubId?: string) =>
  useLocalStorage<RatingAutomation>({
    key: storageKey(clubId),
    defaultValue: DEFAULT_RATING_SETTINGS,
    getInitialValueInEffect: false,
    deserialize: parseAutomation,
  })

export const calculatesAtOnce = () => parseAutomation(localStorage.getItem(storageKey())).auto_calculate

/** For a tournament that was just completed. Where that fails, it waits with those that have no results yet. */
export async function calculateCompleted(id: string) {
  if (calculatesAtOnce())
    await recalculateTournament(id).catch((error) => log.warn('results not counted:', error))
}
