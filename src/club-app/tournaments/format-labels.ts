/** How a club's app calls the formats of tournaments that are over. */
export const CLUB_RESULT_FORMAT_LABELS: Record<string, string> = {
  freezeout: 'Freezeout',
  reentry: 'Re-entry',
  'reentry-additional': 'Re-entry + Addon',
  rebuy: 'Rebuy',
  bounty: 'Bounty',
  knockout: 'Knockout',
}

/** Of those to come, at a desk. */
export const CLUB_DESK_FORMAT_LABELS: Record<string, string> = {
  'reentry-additional': 'Ре-энтри + Аддон',
}
