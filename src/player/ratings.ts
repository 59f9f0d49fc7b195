/** What everybody's rating is before the first game, in each club and over all clubs. */
export const STARTING_RATING = 100

/** A person has three ratings. Each is called the same on all screens: by its name, or with its unit behind the figure. */
export const RATINGS = {
  earned: {
    name: 'Рейтинг',
    unit: 'RPS',
    about:
      'Рейтинг (RPS, ELO) — всё, что игрок заработал в клубах и в онлайн-турнирах. От него зависит статус, и сам он не падает.',
  },
  form: {
    name: 'Global RPS',
    unit: 'Global RPS',
    about:
      'Global RPS — форма игрока: 100 очков и десять лучших результатов за 12 месяцев во всех открытых клубах. Чем результат старше, тем меньше он весит.',
  },
  club: {
    name: 'Club RPS',
    unit: 'Club RPS',
    about: 'Club RPS — рейтинг внутри клуба: то, что игрок заработал в его турнирах.',
  },
} as const

export type Rating = keyof typeof RATINGS
