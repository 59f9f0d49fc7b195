/*
 * Describes the kinds of tournament the demo plays and derives two lists of templates from them,
 * one of blind structures and one of tournaments. The two lists are tied together by name: both
 * sides compute a structure's id from its name, so a tournament template points at its structure
 * without looking it up. Each kind joins its blind levels to the settings of a tournament, and
 * templates take over most of those settings. Rows without a club carry null in clan_id.
 */
import type { TablesInsert } from '../../src/core/backend/database.types.ts'
import { generateBlindStructure } from '../../src/tournament/structures/generator/generator.ts'
import { BLIND_PRESETS, QUICK_BLIND_STRUCTURES } from '../../src/tournament/structures/generator/presets.ts'
import type { StructureLevel } from '../../src/tournament/structures/levels/levels.ts'
import { clubId } from './clubs.ts'
import type { ClubName } from './people.ts'
import { idOf } from './rows.ts'

/**
 * A kind fixes everything except what belongs to one single tournament, its name and its start.
 */
type Settings = Omit<TablesInsert<'tournaments'>, 'name' | 'start_time'>

/** The kinds of tournament that are played here: what they cost, what they bring, and by which blinds. */
export const KINDS = {
  classic: {
    levels: BLIND_PRESETS.classic.levels,
    settings: {
      description: 'Ре-энтри до 9 уровня, на 8 и 9 уровне аддон: можно взять два набора.',
      tournament_format: 'reentry-additional',
      participation_fee: 500,
      starting_chips: 30_000,
      max_players: 45,
      reentry_fee: 500,
      reentry_chips: 30_000,
      reentry_end_level: 9,
      additional_fee: 300,
      additional_chips: 40_000,
      additional_start_level: 8,
      additional_level: 9,
      additional_x2_enabled: true,
      background_image_url: 'preset:poker-green',
    },
  },
  turbo: {
    levels: BLIND_PRESETS.express.levels,
    settings: {
      description: 'Один вход, короткие уровни, финал за три часа.',
      tournament_format: 'freezeout',
      participation_fee: 300,
      starting_chips: 20_000,
      max_players: 27,
      background_image_url: 'preset:neon-orange',
    },
  },
  knockout: {
    levels: BLIND_PRESETS.deep.levels,
    settings: {
      description: 'За каждого выбитого соперника 50 RPS. Ре-энтри до 8 уровня.',
      tournament_format: 'knockout',
      participation_fee: 700,
      starting_chips: 40_000,
      max_players: 45,
      reentry_fee: 700,
      reentry_chips: 40_000,
      reentry_end_level: 8,
      knockout_bounty: 50,
      background_image_url: 'preset:crimson-night',
    },
  },
  evening: {
    levels: QUICK_BLIND_STRUCTURES[1]?.levels ?? [],
    settings: {
      description: 'Недорогой вход и спокойный темп: подойдёт для первого турнира.',
      tournament_format: 'freezeout',
      participation_fee: 200,
      starting_chips: 10_000,
      max_players: 18,
      background_image_url: 'preset:ocean-blue',
    },
  },
} satisfies Record<string, { levels: readonly StructureLevel[]; settings: Settings }>

/**
 * Because KINDS is checked with satisfies and not annotated as a Record, its own keys survive, and
 * this is the union of the four names and not plain string.
 */
export type Kind = keyof typeof KINDS

/** Named unlike the presets, which every list of structures offers beside these. */
const STANDARD = 'Основной турнир недели'
/**
 * Used for the structure and again by the template that points to it, so the two spellings cannot
 * drift apart and break the id.
 */
const LONG = 'Длинный вечер'

/**
 * The id comes from the name alone, without the club, so names must be unique across all clubs:
 * two structures called the same would claim one id. The levels are copied because the presets are
 * readonly, while the row wants an array of its own. With no club the && passes the null on to
 * clan_id.
 */
const structure = (
  name: string,
  description: string,
  levels: readonly StructureLevel[],
  club: ClubName | null = null,
): TablesInsert<'blind_structure_templates'> => ({
  id: idOf('structure', name),
  clan_id: club && clubId(club),
  name,
  description,
  levels: [...levels],
  is_default: name === STANDARD,
})

/**
 * Generated once when the module loads. The Friday structure takes both its levels and its
 * description from this result, so the two come from the same calculation.
 */
const fourHours = generateBlindStructure({
  starting_chips: 30_000,
  reentry_chips: 30_000,
  addon_chips: 40_000,
  double_addon: false,
  reentry_end_level: 8,
  addon_end_level: 8,
  target_duration_hours: 4,
  players_estimate: 30,
})

/**
 * The deep preset appears three times under different names; as the id follows the name, these are
 * three separate rows with equal levels.
 */
export const structureRows = (): TablesInsert<'blind_structure_templates'>[] => [
  structure(STANDARD, 'Спокойный темп и пять перерывов', BLIND_PRESETS.classic.levels),
  structure(LONG, 'Глубокие стеки и шесть перерывов', BLIND_PRESETS.deep.levels),
  structure('Вечер после работы', 'Два часа на 12–18 игроков, уровни по 15 минут', KINDS.evening.levels),
  structure('Пятница: 4 часа', fourHours.description, fourHours.levels, 'Полночь'),
  structure('Охота до утра', 'Глубокие стеки и шесть перерывов', BLIND_PRESETS.deep.levels, 'Полночь'),
  structure('Турбо-среда', 'Короткие уровни, финал до полуночи', BLIND_PRESETS.express.levels, 'Полночь'),
  structure('Длинная вода', 'Глубокие стеки на весь вечер', BLIND_PRESETS.deep.levels, 'Северный берег'),
]

/**
 * structureName has to match a name in structureRows letter for letter. It is typed as a plain
 * string, so the compiler will not notice a misspelling, and the id would then belong to no
 * structure in that list.
 */
const template = (
  name: string,
  description: string,
  kind: Kind,
  structureName: string,
  club: ClubName | null = null,
): TablesInsert<'tournament_templates'> => {
  // The background is taken out here so that the spread below does not carry it into the template
  // row.
  const { background_image_url, ...settings } = KINDS[kind].settings
  // The order of the properties matters: the kind's settings include a description, and the
  // template's own must come after the spread to replace it. addon_enabled tests for the presence
  // of a fee, which is true for classic and false for the other three kinds.
  return {
    clan_id: club && clubId(club),
    ...settings,
    name,
    description,
    addon_enabled: 'additional_fee' in settings,
    timer_duration: KINDS[kind].levels[0]?.duration,
    blind_structure_template_id: idOf('structure', structureName),
  }
}

export const templateRows = (): TablesInsert<'tournament_templates'>[] => [
  template('Классика с ре-энтри', 'Основной турнир недели', 'classic', STANDARD),
  template('Нокаут', 'Очки за каждого выбитого соперника', 'knockout', LONG),
  template('Вечер новичков', 'Недорогой вход и понятный темп', 'evening', 'Вечер после работы'),
  template('Пятничная классика', 'Как каждую пятницу', 'classic', 'Пятница: 4 часа', 'Полночь'),
  template('Турбо-среда', 'Фризаут на три часа', 'turbo', 'Турбо-среда', 'Полночь'),
  template('Нокаут месяца', 'Очки за каждую голову', 'knockout', 'Охота до утра', 'Полночь'),
  template('Большая вода', 'Глубокие стеки по воскресеньям', 'knockout', 'Длинная вода', 'Северный берег'),
]
