import type { Tables } from '@/core/backend/database.types.ts'
import { readLevels, type StructureLevel } from '../levels/levels.ts'

type TournamentTemplate = Tables<'tournament_templates'>
type StructureTemplate = Tables<'blind_structure_templates'>

const copyName = (name: string) => `${name} (копия)`

/** What the editor of a tournament template holds; the list knows whose template it is. */
export type TemplateSettings = Omit<TournamentTemplate, 'id' | 'clan_id' | 'created_at' | 'updated_at'>

export const NEW_TEMPLATE: TemplateSettings = {
  name: '',
  description: '',
  tournament_format: 'freezeout',
  participation_fee: 1000,
  reentry_fee: 0,
  additional_fee: 0,
  starting_chips: 10000,
  reentry_chips: 0,
  additional_chips: 0,
  max_players: 9,
  reentry_end_level: 0,
  additional_start_level: null,
  additional_level: 0,
  additional_x2_enabled: null,
  addon_enabled: false,
  timer_duration: 1200,
  knockout_bounty: 0,
  blind_structure_template_id: null,
  custom_blind_levels: null,
}

export function templateSettings(template: TournamentTemplate): TemplateSettings {
  const { id, clan_id, created_at, updated_at, ...settings } = template
  return settings
}

/** A copy that belongs to the list it is made in. */
export const copyTemplate = (template: TournamentTemplate, clubId: string | null) => ({
  ...templateSettings(template),
  name: copyName(template.name),
  clan_id: clubId,
})

export const copyStructure = (structure: StructureTemplate, clubId: string | null) => ({
  name: copyName(structure.name),
  description: structure.description,
  levels: structure.levels,
  is_default: false,
  clan_id: clubId,
})

/** The standard structures, then the others, the newest first among each. */
export const newestFirst = (structures: readonly StructureTemplate[]) =>
  structures.toSorted(
    (a, b) => Number(b.is_default) - Number(a.is_default) || b.created_at.localeCompare(a.created_at),
  )

type LinkedStructure = Pick<StructureTemplate, 'id' | 'name' | 'levels'>

const linkedStructure = (template: TemplateSettings, structures: readonly LinkedStructure[]) =>
  structures.find(({ id }) => id === template.blind_structure_template_id)

/** A template's own levels, else a copy of the structure it names; an empty list when it has neither. */
export function templateLevels(
  template: TemplateSettings,
  structures: readonly LinkedStructure[],
): StructureLevel[] {
  const own = readLevels(template.custom_blind_levels)
  return own.length > 0 ? own : readLevels(linkedStructure(template, structures)?.levels)
}

/** Levels from the editor become the template's own and take the place of a link. */
export const withTemplateLevels = (settings: TemplateSettings, levels: StructureLevel[]): TemplateSettings =>
  levels.length > 0
    ? { ...settings, custom_blind_levels: levels, blind_structure_template_id: null }
    : { ...settings, custom_blind_levels: null }

/** The line about its structure on a template's card, if it has one. */
export function structureNote(
  template: TemplateSettings,
  structures: readonly LinkedStructure[],
): string | undefined {
  const linked = linkedStructure(template, structures)
  if (linked) return `Структура: ${linked.name}`
  if (!template.custom_blind_levels || template.blind_structure_template_id) return undefined
  return `Кастомная структура (${readLevels(template.custom_blind_levels).length} ур.)`
}

/** Minutes of a level as the template editor shows them; a length of 0 reads as the usual 20. */
export const templateLevelMinutes = (seconds: number) => Math.round(seconds / 60) || 20

/** What the structure editor stores; without a description the column stays empty. */
export const structureToStore = (structure: {
  name: string
  description: string
  levels: StructureLevel[]
  is_default: boolean
}) => ({
  ...structure,
  name: structure.name.trim(),
  description: structure.description.trim() || null,
})
