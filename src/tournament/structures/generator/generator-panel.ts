import type { GeneratorParameters } from './generator.ts'

/** One control of a generator panel. */
export interface GeneratorInput {
  parameter: keyof GeneratorParameters
  label: string
  /** A number field, the choice of `TARGET_HOURS`, or a switch that reads «Да» or «Нет». */
  kind: 'number' | 'hours' | 'switch'
  placeholder?: string
}

export const TARGET_HOURS = [2, 3, 4, 5, 6, 7, 8].map((hours) => ({
  value: hours,
  label: `~${hours} ${hours < 5 ? 'часа' : 'часов'}`,
}))

const players: GeneratorInput = { parameter: 'players_estimate', label: 'Кол-во игроков', kind: 'number' }
const hours: GeneratorInput = {
  parameter: 'target_duration_hours',
  label: 'Целевое время (ч)',
  kind: 'hours',
}

const orNone = (parameter: keyof GeneratorParameters, label: string): GeneratorInput => ({
  parameter,
  label,
  kind: 'number',
  placeholder: '0 = нет',
})
const lastLevels = [
  orNone('reentry_end_level', 'Реентри до уровня'),
  orNone('addon_end_level', 'Аддон до уровня'),
]

interface GeneratorSetup {
  inputs: readonly GeneratorInput[]
  /** What the panel starts from. */
  parameters: GeneratorParameters
}

/** In the tournament editor, where the stacks come from the tournament itself. */
export const TOURNAMENT_GENERATOR: GeneratorSetup = {
  inputs: [players, ...lastLevels, hours],
  parameters: {
    starting_chips: 10000,
    reentry_chips: 0,
    addon_chips: 0,
    double_addon: false,
    reentry_end_level: 0,
    addon_end_level: 0,
    target_duration_hours: 4,
    players_estimate: 20,
  },
}

/** In the editor of structure templates, which knows no tournament. */
export const TEMPLATE_GENERATOR: GeneratorSetup = {
  inputs: [
    { parameter: 'starting_chips', label: 'Стартовый стек', kind: 'number' },
    orNone('reentry_chips', 'Реентри стек'),
    orNone('addon_chips', 'Аддон стек'),
    players,
    ...lastLevels,
    hours,
    { parameter: 'double_addon', label: 'Двойной аддон', kind: 'switch' },
  ],
  parameters: {
    starting_chips: 20000,
    reentry_chips: 20000,
    addon_chips: 0,
    double_addon: false,
    reentry_end_level: 6,
    addon_end_level: 0,
    target_duration_hours: 5,
    players_estimate: 25,
  },
}

/** Stacks that the tournament's form holds take the place of the panel's own. */
export function withTournamentStacks(
  parameters: GeneratorParameters,
  form: { starting_chips: number; reentry_chips: number; additional_chips: number },
): GeneratorParameters {
  return {
    ...parameters,
    starting_chips: form.starting_chips || parameters.starting_chips,
    reentry_chips: form.reentry_chips || parameters.reentry_chips,
    addon_chips: form.additional_chips || parameters.addon_chips,
  }
}
