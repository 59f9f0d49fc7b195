import { BLIND_PRESETS } from '../generator/presets.ts'
import { readLevels, type StructureLevel } from '../levels/levels.ts'
import { presetKey } from '../structure-cards.ts'

/** The blind structure that a new tournament will get; without levels it starts without one. */
export interface StructureChoice {
  levels: StructureLevel[]
  /** Key of the card that these levels are from, empty once they are changed. */
  key: string
}

/** Nobody has to choose: a tournament gets the classic structure unless told otherwise. */
export const FIRST_CHOICE: StructureChoice = {
  levels: readLevels(BLIND_PRESETS.classic.levels),
  key: presetKey('classic'),
}

export const NO_STRUCTURE: StructureChoice = { levels: [], key: '' }

/** Levels from elsewhere, or edited ones. */
export const ownStructure = (levels: StructureLevel[]): StructureChoice => ({ levels, key: '' })
