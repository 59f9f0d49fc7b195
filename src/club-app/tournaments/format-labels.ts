/** How a club's app calls the formats. */
export const CLUB_APP_FORMAT_LABELS: Record<string, string> = {
  'reentry-additional': 'Реентри + Аддон',
  knockout: 'Нокаут',
  rebuy: 'Rebuy',
  reentry: 'Re-entry',
  pko: 'PKO',
  bounty: 'Bounty',
  freezeout: 'Фризаут',
}

/** The same for those that are over. */
export const CLUB_RESULT_FORMAT_LABELS: Record<string, string> = {
  freezeout: 'Freezeout',
  reentry: 'Re-entry',
  'reentry-additional': 'Re-entry + Addon',
  rebuy: 'Rebuy',
  bounty: 'Bounty',
  knockout: 'Knockout',
}

/** The first at a desk. */
export const CLUB_DESK_FORMAT_LABELS: Record<string, string> = {
  ...CLUB_APP_FORMAT_LABELS,
  'reentry-additional': 'Ре-энтри + Аддон',
}
