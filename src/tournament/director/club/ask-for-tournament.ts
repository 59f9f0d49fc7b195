import { backendTimeKey, measureTime } from '@/core/backend/backend-time.ts'
import { askAhead } from '@/core/reading/ask-ahead.ts'
import { readTournament, tournamentKey } from '../../record/queries.ts'
import { entriesKey, readEntries } from '../../seating/queries.ts'
import { blindLevelsKey, readBlindLevels } from '../../structures/queries.ts'

/** All without which the screen of a tournament shows nothing. */
export function askForTournament(id: string) {
  askAhead(tournamentKey(id), () => readTournament(id))
  askForPlay(id)
}

/** The same where its record comes with the list of all. */
export function askForPlay(id: string) {
  askAhead(entriesKey(id), () => readEntries(id))
  askAhead(blindLevelsKey(id), () => readBlindLevels(id))
  askAhead(backendTimeKey, measureTime)
}
