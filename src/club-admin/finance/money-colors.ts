/** What money was paid for has one colour in every chart and list. */
export const MONEY_COLORS = { entries: '#60a5fa', reentries: '#fb923c', addons: '#a78bfa' }
