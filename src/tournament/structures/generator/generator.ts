import { sum } from '@/core/sum.ts'
import { counted } from '@/ui/text/format.ts'
import { BREAKS } from '../levels/level-texts.ts'
import { breakFor, gameLevel, type LevelValues, numberLevels, type StructureLevel } from '../levels/levels.ts'

export interface GeneratorParameters {
  /** Stack of one entry. */
  starting_chips: number
  /** Stack of one re-entry, 0 for none. */
  reentry_chips: number
  /** Stack of one add-on, 0 for none. */
  addon_chips: number
  double_addon: boolean
  /** Last level of re-entries, 0 for none. */
  reentry_end_level: number
  /** Last level of add-ons, 0 for none. */
  addon_end_level: number
  target_duration_hours: number
  players_estimate: number
}

interface GeneratedStructure {
  name: string
  description: string
  levels: StructureLevel[]
}

/** Amounts that read well on a clock and can be paid with the chips of a set. */
const CHIP_VALUE_LADDER = [
  100, 200, 300, 400, 500, 600, 800, 1000, 1200, 1500, 2000, 2500, 3000, 4000, 5000, 6000, 8000, 10000, 12000,
  15000, 20000, 25000, 30000, 40000, 50000, 60000, 80000, 100000, 120000, 150000, 200000, 250000, 300000,
  400000, 500000, 600000, 800000, 1000000, 1200000, 1500000, 2000000, 2500000, 3000000, 4000000, 5000000,
]

const FIRST_BIG_BLIND = 200
/** The main progression ends when all chips in play are worth this many big blinds. */
const FINAL_DEPTH = 60
/** Levels beyond the main progression, for a tournament that lasts longer than planned. */
const SPARE_LEVELS = 8
/** The ante starts once the starting stack is no deeper than this many big blinds. */
const ANTE_DEPTH = 150

/** The nearest amount of the ladder, the smaller one halfway between two. */
export function roundToChipValue(amount: number): number {
  if (amount <= 0) return 0
  return CHIP_VALUE_LADDER.reduce((nearest, value) =>
    Math.abs(value - amount) < Math.abs(nearest - amount) ? value : nearest,
  )
}

const smallBlindFor = (bigBlind: number) => roundToChipValue(bigBlind / 2)

/** Counts on a third of the field re-entering and on somewhat less than half taking the add-on. */
function estimateTotalChips(parameters: GeneratorParameters): number {
  const { players_estimate: players, starting_chips, reentry_chips, addon_chips } = parameters
  const reentries = parameters.reentry_end_level > 0 ? Math.round(players * 0.35) : 0
  const addons = parameters.addon_end_level > 0 ? Math.round(Math.round(players * 0.65) * 0.7) : 0
  const setsEach = parameters.double_addon ? 2 : 1
  return starting_chips * players + reentry_chips * reentries + addon_chips * setsEach * addons
}

/** Minutes of an early, a middle and a late level. */
function levelMinutes(hours: number): readonly [number, number, number] {
  if (hours <= 2.5) return [12, 10, 8]
  if (hours <= 3.5) return [15, 12, 10]
  if (hours <= 7) return [20, 15, 12]
  return [25, 20, 15]
}

/** Seconds of the level at a position in a main progression of `count` levels. */
function levelDurationFor(index: number, count: number, hours: number): number {
  const [early, middle, late] = levelMinutes(hours)
  const progress = index / count
  if (progress < 0.4) return early * 60
  return (progress < 0.75 ? middle : late) * 60
}

function countMainLevels(hours: number, breakLength: number): number {
  const [early, middle, late] = levelMinutes(hours)
  const meanLength = (0.4 * early + 0.35 * middle + 0.25 * late) * 60
  const breaks = Math.max(2, Math.floor(hours / 1.3))
  const count = Math.round((hours * 3600 - breaks * breakLength) / meanLength)
  return Math.min(40, Math.max(15, count))
}

/** Big blinds that grow by a steady ratio, on round amounts, and rise with every level. */
function buildBlindProgression(count: number, final: number): number[] {
  const ratio = (final / FIRST_BIG_BLIND) ** (1 / (count - 1))
  const blinds: number[] = []
  for (let index = 0; index < count; index++) {
    const previous = blinds.at(-1) ?? 0
    const wished = roundToChipValue(FIRST_BIG_BLIND * ratio ** index)
    const higher = CHIP_VALUE_LADDER.find((value) => value > previous) ?? Math.round(previous * 1.5)
    blinds.push(wished > previous ? wished : higher)
  }
  return blinds
}

function addSpareLevels(blinds: readonly number[]): number[] {
  const extended = [...blinds]
  for (let added = 0; added < SPARE_LEVELS; added++) {
    const last = extended.at(-1) ?? 0
    const next = roundToChipValue(last * 1.5)
    if (next <= last) break
    extended.push(next)
  }
  return extended
}

/** Levels with breaks after a stretch of play, and before the levels at which re-entries and add-ons end. */
function layOut(
  blinds: readonly number[],
  mainCount: number,
  breakLength: number,
  wish: GeneratorParameters,
) {
  const hours = wish.target_duration_hours
  const playBetweenBreaks = (hours <= 3 ? 75 : 90) * 60
  const firstAnte = blinds.findIndex((blind) => wish.starting_chips / blind <= ANTE_DEPTH)
  const anteStart = firstAnte === -1 ? 1 : firstAnte

  const rows: LevelValues[] = []
  let playedSinceBreak = 0
  for (const [index, blind] of blinds.entries()) {
    const ordinal = index + 1
    const endsEntries = ordinal === wish.reentry_end_level || ordinal === wish.addon_end_level
    if (endsEntries || playedSinceBreak >= playBetweenBreaks) {
      rows.push(breakFor(breakLength))
      playedSinceBreak = 0
    }
    const duration = levelDurationFor(index, mainCount, hours)
    rows.push(gameLevel(smallBlindFor(blind), blind, index >= anteStart ? blind : 0, duration))
    playedSinceBreak += duration
  }
  return rows
}

/** Stretches or shortens the levels when the structure misses the wished time by more than a tenth. */
function fitToTime(rows: readonly LevelValues[], hours: number): LevelValues[] {
  const wished = hours * 3600
  const total = sum(rows.map((row) => row.duration))
  if (Math.abs(total - wished) <= wished / 10) return [...rows]

  const breaks = sum(rows.filter((row) => row.is_break).map((row) => row.duration))
  const factor = (wished - breaks) / (total - breaks)
  const fitted = (seconds: number) => Math.max(300, Math.round((seconds * factor) / 30) * 30)
  return rows.map((row) => (row.is_break ? row : { ...row, duration: fitted(row.duration) }))
}

/** How many rounds an average stack lasts when the given share of the levels has been played. */
function computeMRatio(played: readonly LevelValues[], share: number, totalChips: number, players: number) {
  const level = played[Math.floor(share * (played.length - 1))]
  const round = level ? level.small_blind + level.big_blind + level.ante : 0
  if (round <= 0) return 999
  const playersLeft = Math.max(2, Math.round(players * (1 - 0.92 * share) ** 1.3))
  return Math.round(totalChips / playersLeft / round)
}

function meanStep(played: readonly LevelValues[], mainCount: number): string {
  const blinds = played.slice(0, mainCount).map((row) => row.big_blind)
  const steps = blinds.slice(1).map((blind, index) => blind / (blinds[index] ?? blind))
  return (steps.length ? sum(steps) / steps.length : 1.5).toFixed(2)
}

const shortChips = (chips: number) =>
  chips >= 1_000_000 ? `${(chips / 1_000_000).toFixed(1)}M` : `${Math.round(chips / 1000)}k`

function describe(rows: readonly LevelValues[], mainCount: number, wish: GeneratorParameters): string {
  const played = rows.filter((row) => !row.is_break)
  const hours = sum(rows.map((row) => row.duration)) / 3600
  const totalChips = estimateTotalChips(wish)
  const ratios = [0.1, 0.5, 0.85].map((share) =>
    computeMRatio(played, share, totalChips, wish.players_estimate),
  )
  const parts = [
    `${played.length} ур. + ${counted(rows.length - played.length, BREAKS)}`,
    `~${hours.toFixed(1)}ч`,
    `чипы: ${shortChips(totalChips)}`,
    `M: ${ratios.join('→')}`,
    `шаг ×${meanStep(played, mainCount)}`,
  ]
  if (wish.reentry_end_level > 0) parts.push(`ре-энтри до ур.${wish.reentry_end_level}`)
  if (wish.addon_end_level > 0) {
    parts.push(`аддон до ур.${wish.addon_end_level}${wish.double_addon ? ' (x2)' : ''}`)
  }
  return parts.join(' · ')
}

function nameFor({ target_duration_hours: hours, starting_chips }: GeneratorParameters): string {
  const kind = hours <= 3 ? 'Турбо' : hours <= 5 ? 'Классика' : 'Дип Стек'
  return `${kind} ${hours}ч · ${starting_chips / 1000}k стек`
}

/** Proposes a whole structure from what a director knows in advance. */
export function generateBlindStructure(wish: GeneratorParameters): GeneratedStructure {
  const hours = wish.target_duration_hours
  const breakLength = (hours <= 3 ? 10 : 15) * 60
  const mainCount = countMainLevels(hours, breakLength)
  const finalBigBlind = roundToChipValue(estimateTotalChips(wish) / FINAL_DEPTH)
  const blinds = addSpareLevels(buildBlindProgression(mainCount, finalBigBlind))
  const rows = fitToTime(layOut(blinds, mainCount, breakLength, wish), hours)
  return { name: nameFor(wish), description: describe(rows, mainCount, wish), levels: numberLevels(rows) }
}
