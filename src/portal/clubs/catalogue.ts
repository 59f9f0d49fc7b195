import { sum } from '@/core/sum.ts'

interface Figures {
  total_rating: number
  members: number
  /** Tournaments that are ahead or being played. */
  active: number
}

const FIGURE_OF = { rating: 'total_rating', members: 'members', tournaments: 'active' } as const

export type ClubOrder = keyof typeof FIGURE_OF

/** The largest first; equal ones stay as they came. */
export const sortClubs = <Club extends Figures>(clubs: readonly Club[], order: ClubOrder): Club[] =>
  clubs.toSorted((one, other) => other[FIGURE_OF[order]] - one[FIGURE_OF[order]])

/** What all clubs come to together. */
export const summarise = (clubs: readonly Figures[]) => ({
  clubs: clubs.length,
  players: sum(clubs.map(({ members }) => members)),
  tournaments: sum(clubs.map(({ active }) => active)),
  rating: clubs.length ? Math.round(sum(clubs.map((club) => club.total_rating)) / clubs.length) : 0,
})
