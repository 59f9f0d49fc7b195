import type { Field } from './queries.ts'

interface Tournament {
  starting_chips: number
}

/** What a player wants to know of the others. Who is out has paid too, so the pool never shrinks. */
export function describeField(tournament: Tournament, field: Field | null, playersPerTable: number) {
  const entries = field?.entries ?? 0
  const playing = field?.playing ?? 0
  // Where no stack is stored, a player has the starting one for each entry.
  const chips = (field?.chips ?? 0) + (field?.missing_stacks ?? 0) * tournament.starting_chips
  return {
    playing,
    entries,
    // Before anybody has a seat, as many as will be needed.
    tables: field?.tables || Math.ceil(playing / playersPerTable),
    averageStack: playing ? Math.round(chips / playing) : 0,
    rpsPool: field?.rps_pool ?? 0,
  }
}
