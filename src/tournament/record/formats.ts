/** The formats that a tournament can be given. */
export const TOURNAMENT_FORMATS = [
  {
    value: 'freezeout',
    label: 'Фризаут',
    description: 'Турнир на вылет без повторных входов',
    category: 'standard',
  },
  {
    value: 'reentry-additional',
    label: 'Реентри + Аддон',
    description: 'С повторными входами и дополнительным набором',
    category: 'standard',
  },
  {
    value: 'knockout',
    label: 'Нокаут',
    description: 'Баунти RPS за каждое выбивание + реентри/аддон',
    category: 'bounty',
  },
] as const

type Format = string | null | undefined

/** Older tournaments carry more words than can be chosen today. */
export const TOURNAMENT_FORMAT_LABELS: Record<string, string> = {
  ...Object.fromEntries(TOURNAMENT_FORMATS.map(({ value, label }) => [value, label])),
  reentry: 'Re-entry',
  additional: 'Addon',
  rebuy: 'Rebuy',
  pko: 'PKO',
  bounty: 'Bounty',
}

/** A missing format is a freezeout. */
export const formatName = (format: Format) => TOURNAMENT_FORMAT_LABELS[format || 'freezeout'] ?? format ?? ''

const FORMAT_CODES: Record<string, string> = { freezeout: 'FO', 'reentry-additional': 'RE+A', knockout: 'KO' }

/** For narrow columns; formats of earlier versions stand there as they are stored. */
export const formatCode = (format: string) => FORMAT_CODES[format] ?? format

/** Every format but the freezeout sells re-entries and may sell an add-on. A missing format is a freezeout. */
export const allowsReentry = (format: Format) => Boolean(format) && format !== 'freezeout'

export const isKnockout = (format: Format) => format === 'knockout'

const NO_REENTRY = { reentry_fee: 0, reentry_chips: 0, reentry_end_level: null }

const NO_ADDON = {
  additional_fee: 0,
  additional_chips: 0,
  additional_start_level: null,
  additional_level: null,
  additional_x2_enabled: false,
}

/** The settings that a format doesn't use, cleared. Goes over the chosen ones whenever a tournament is stored. */
export function unusedSettings(format: Format, offersAddon: boolean) {
  const hasReentry = allowsReentry(format)
  return {
    ...(!hasReentry && NO_REENTRY),
    ...(!(hasReentry && offersAddon) && NO_ADDON),
    ...(!isKnockout(format) && { knockout_bounty: 0 }),
  }
}
