import { sum } from '../../../src/core/sum.ts'

/** Of three clubs, by their order. */
export const CLUBS = [0, 1, 2]

/** The highest first. */
export const FAMILY = ['consigliere', 'underboss', 'capo', 'soldier', 'associate']
export const STAFF = ['admin', 'vovivudu', 'member']

export type Figure = 'rating' | 'games' | 'club rating' | 'club games'

interface Result {
  at: number
  club: number
  change: number
  /** The club's rating of both together by then. */
  before: number
  /** What counts it: figures that somebody set by hand leave out what was before. */
  counts: Set<Figure>
}

/** A player who may turn out to be the same person as another: what there has to be of him, told without the database. */
export class Self {
  base = 100
  results: Result[] = []
  stated = new Map<number, { rating: number; games: number }>()
  joined = new Set<number>()
  /** Where he is by his own wish, and from where he has gone. */
  stays = new Set<number>()
  refused = new Set<number>()
  entered = new Set<number>()
  contacts = { phone: new Map<number, string>(), telegram_username: new Map<number, string>() }
  family = new Map<number, number>()
  staff = new Map<number, number>()
  /** What everybody has got. */
  gifts = { diamonds: new Map<string, number>(), credits: new Map<string, number>() }
  diamonds = 0
  credits = 0
  tickets = 0
  rank: string | null = null
  constructor(
    readonly id: string,
    readonly account: string | null,
  ) {}

  resultsIn = (club: number, figure: Figure) =>
    this.results.filter((result) => result.club === club && result.counts.has(figure))
  ratingIn = (club: number) =>
    (this.stated.get(club)?.rating ?? 100) +
    sum(this.resultsIn(club, 'club rating').map(({ change }) => change))
  gamesIn = (club: number) => (this.stated.get(club)?.games ?? 0) + this.resultsIn(club, 'club games').length
  leaveOut(figures: Figure[], club?: number) {
    for (const result of this.results)
      if (club === undefined || result.club === club)
        for (const figure of figures) result.counts.delete(figure)
  }
}

/** Both as the one person who they are. */
export function together(kept: Self, gone: Self, account: string): Self {
  const both = new Self(kept.id, account)
  // What is his own counts before what comes with the other one.
  const selves = [gone, kept]
  both.base = kept.base + gone.base - 100
  both.results = selves.flatMap(({ results }) => results).sort((one, other) => one.at - other.at)
  both.rank = kept.rank ?? gone.rank
  both.tickets = kept.tickets + gone.tickets
  for (const places of ['joined', 'stays', 'entered', 'refused'] as const)
    both[places] = new Set(selves.flatMap((self) => [...self[places]]))
  // Where he has come with one account, he hasn't left with the other.
  for (const club of both.stays) both.refused.delete(club)
  for (const kind of ['phone', 'telegram_username'] as const)
    both.contacts[kind] = new Map(selves.flatMap(({ contacts }) => [...contacts[kind]]))
  for (const roles of ['family', 'staff'] as const)
    for (const self of selves)
      for (const [club, role] of self[roles])
        both[roles].set(club, Math.min(role, both[roles].get(club) ?? role))
  for (const self of selves)
    for (const [club, { rating, games }] of self.stated) {
      const known = both.stated.get(club) ?? { rating: 100, games: 0 }
      both.stated.set(club, { rating: known.rating + rating - 100, games: known.games + games })
    }
  for (const kind of ['diamonds', 'credits'] as const) {
    // What everybody has got, one person has once, if he hasn't spent it.
    const doubled = [...gone.gifts[kind]].map(([key, amount]) => (kept.gifts[kind].has(key) ? amount : 0))
    both[kind] = Math.max(0, kept[kind] + gone[kind] - Math.max(0, sum(doubled)))
    both.gifts[kind] = new Map(selves.flatMap(({ gifts }) => [...gifts[kind]]))
  }
  return both
}

/** What has to be stored of him. */
export function storedOf(self: Self) {
  const inClubs = <T>(find: (club: number) => T) => CLUBS.map(find)
  // Somebody with an account is rated over all clubs by those that he has joined.
  const joined = CLUBS.filter((club) => self.joined.has(club))
  const points = (club: number) => sum(self.resultsIn(club, 'rating').map(({ change }) => change))
  return {
    id: self.id,
    account: self.account,
    rank: self.rank,
    // No club takes away what others gave.
    rating: Math.max(0, self.base + sum(joined.map((club) => Math.max(0, points(club))))),
    games: sum(joined.map((club) => self.resultsIn(club, 'games').length)),
    players: 1,
    diamonds: self.diamonds,
    credits: self.credits,
    debts: 0,
    tickets: self.tickets,
    results: self.results.map(({ before, change }) => [before, before + change]),
    ratings_in_clubs: inClubs(self.ratingIn),
    games_in_clubs: inClubs(self.gamesIn),
    phones_in_clubs: inClubs((club) => self.contacts.phone.get(club) ?? null),
    names_in_clubs: inClubs((club) => self.contacts.telegram_username.get(club) ?? null),
    entered_in_clubs: inClubs((club) => self.entered.has(club)),
    refused_clubs: inClubs((club) => self.refused.has(club)),
    family_in_clubs: inClubs((club) => FAMILY[self.family.get(club) ?? -1] ?? null),
    staff_in_clubs: inClubs((club) => STAFF[self.staff.get(club) ?? -1] ?? null),
    recounted: 0,
    missing: 0,
  }
}
