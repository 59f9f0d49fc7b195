/*
 * Lays out the demo calendar around the moment it is given, so that its past, present and future
 * move along with the day. Each series yields its played rounds and one round to come, and single
 * tournaments add the states that no series has, such as running, paused or cancelled.
 * `planTournaments` joins them and sorts by start. The plans hold no players or results, only
 * numbers from which these can be made.
 */
import type { TablesInsert } from '../../src/core/backend/database.types.ts'
import { daysUntil, minutesAfter, moscowTime, quarterBefore } from './calendar.ts'
import type { ClubName } from './people.ts'
import type { Kind } from './structures.ts'

/** A tournament as somebody has put it on the calendar, and how far it has come. */
export interface Plan {
  name: string
  kind: Kind
  /** None: the platform's own. */
  club: ClubName | null
  /**
   * For the running and the paused tournament it is simply `now`; how far they are is told by
   * `level` and `playersLeft`.
   */
  start: Date
  status: 'scheduled' | 'registration' | 'running' | 'paused' | 'finished' | 'completed' | 'cancelled'
  /**
   * Those waiting are not among them: the season's final has 18 entrants for its 18 places and 4
   * more in `waiting`.
   */
  entrants: number
  /** Who waits for a place in a full one. */
  waiting?: number
  /** While it is played. */
  playersLeft?: number
  /**
   * Set together with `playersLeft`, for the running and the paused one.
   */
  level?: number
  /** Rounds of one series know who won the last. */
  series?: string
  settings?: Partial<TablesInsert<'tournaments'>>
}

interface Series {
  /**
   * Gets a number for each round. A single tournament may name it as its `series` too, as the
   * marathon does with the Friday classic.
   */
  name: string
  kind: Kind
  club: ClubName | null
  /** 0 is Sunday. Series that share players never share a day. */
  weekday: number
  /**
   * Moscow time.
   */
  time: string
  everyWeeks: number
  /**
   * How many are over already; the coming one gets the next number.
   */
  rounds: number
  /**
   * Both ends can occur.
   */
  entrants: [least: number, most: number]
  /** Who has entered for the next round by now. */
  entered?: number
}

/**
 * Names and rounds are used elsewhere: a picture in pictures.ts opens the fifth round of the first
 * series by its name.
 */
const SERIES: Series[] = [
  {
    name: 'Нокаут месяца',
    kind: 'knockout',
    club: 'Полночь',
    weekday: 0,
    time: '17:00',
    everyWeeks: 4,
    rounds: 5,
    entrants: [26, 36],
  },
  {
    name: 'Тихий стол',
    kind: 'evening',
    club: 'Сретенка, 14',
    weekday: 1,
    time: '21:00',
    everyWeeks: 2,
    rounds: 5,
    entrants: [6, 8],
    entered: 5,
  },
  {
    name: 'Вечер новичков',
    kind: 'evening',
    club: 'Северный берег',
    weekday: 2,
    time: '19:30',
    everyWeeks: 1,
    rounds: 10,
    entrants: [9, 16],
    entered: 7,
  },
  {
    name: 'Турбо-среда',
    kind: 'turbo',
    club: 'Полночь',
    weekday: 3,
    time: '20:00',
    everyWeeks: 1,
    rounds: 14,
    entrants: [11, 20],
    entered: 9,
  },
  {
    name: 'Большая вода',
    kind: 'knockout',
    club: 'Северный берег',
    weekday: 4,
    time: '19:00',
    everyWeeks: 2,
    rounds: 8,
    entrants: [14, 22],
  },
  {
    name: 'Пятничная классика',
    kind: 'classic',
    club: 'Полночь',
    weekday: 5,
    time: '19:00',
    everyWeeks: 1,
    rounds: 20,
    entrants: [19, 31],
    entered: 17,
  },
  {
    name: 'Кубок Tavrello',
    kind: 'classic',
    club: null,
    weekday: 6,
    time: '16:00',
    everyWeeks: 4,
    rounds: 5,
    entrants: [30, 42],
    entered: 21,
  },
  {
    name: 'Суббота в каземате',
    kind: 'knockout',
    club: 'Бастион',
    weekday: 6,
    time: '18:00',
    everyWeeks: 1,
    rounds: 8,
    entrants: [7, 10],
    entered: 4,
  },
  {
    name: 'Первая раздача',
    kind: 'evening',
    club: 'Новая карта',
    weekday: 1,
    time: '20:00',
    everyWeeks: 2,
    rounds: 2,
    entrants: [4, 5],
  },
]

/**
 * Counted back from the latest round of the series, not from today. A series every four weeks with
 * five rounds has its first four archived and the fifth still in view.
 */
const ARCHIVED_AFTER_WEEKS = 4
/** In minutes: what began later may still be played, also after midnight. */
const LONGEST_EVENING = 8 * 60

/**
 * Expects a `now` that lies `LONGEST_EVENING` in the past. At 02:00 on Saturday that is 18:00 on
 * Friday, so the Friday round that may still be going on isn't given out as finished.
 */
function playedRounds(series: Series, now: Date): Plan[] {
  const { name, kind, club, rounds, everyWeeks, entrants } = series
  // From 1 to 7 and never 0: three days before the weekday the last round was 4 days ago, and on
  // the weekday itself it was a week ago.
  const sinceLast = 7 - (daysUntil(now, series.weekday) % 7)
  return Array.from({ length: rounds }, (_, index) => {
    // Index 0 is the oldest round. Five rounds every four weeks lie 16, 12, 8, 4 and 0 weeks
    // before the last.
    const weeksAgo = (rounds - 1 - index) * everyWeeks
    // Steps of 5 that wrap around within the range vary the turnout without chance: 26 to 36 gives
    // 26, 31, 36, 30 and 35.
    const [least, most] = entrants
    return {
      name: `${name} №${index + 1}`,
      series: name,
      kind,
      club,
      start: moscowTime(now, -sinceLast - weeksAgo * 7, series.time),
      status: club ? 'finished' : 'completed',
      entrants: least + ((index * 5) % (most - least + 1)),
      settings: { is_archived: weeksAgo >= ARCHIVED_AFTER_WEEKS },
    }
  })
}

/**
 * Takes the real `now`, unlike `playedRounds`, because it looks ahead.
 */
function nextRound(series: Series, now: Date): Plan {
  // Without `entered` nobody is in yet, and the round is only scheduled, not open for
  // registration.
  const { name, kind, club, rounds, weekday, time, entered = 0 } = series
  return {
    name: `${name} №${rounds + 1}`,
    series: name,
    kind,
    club,
    start: moscowTime(now, daysUntil(now, weekday), time),
    status: entered ? 'registration' : 'scheduled',
    entrants: entered,
  }
}

/** What stands outside the series: one tournament for each thing that can happen to one. */
const singles = (now: Date): Plan[] => [
  {
    name: 'Марафон длинных стеков',
    series: 'Пятничная классика',
    kind: 'classic',
    club: 'Полночь',
    start: now,
    status: 'running',
    entrants: 34,
    playersLeft: 28,
    level: 8,
    settings: { description: 'Глубокие стеки и финальный стол под софитами.', voice_control_enabled: true },
  },
  {
    name: 'Фризаут у причала',
    kind: 'turbo',
    club: 'Северный берег',
    start: now,
    status: 'paused',
    entrants: 15,
    playersLeft: 9,
    level: 8,
  },
  {
    name: 'Экспресс на три стола',
    kind: 'turbo',
    club: 'Полночь',
    start: quarterBefore(minutesAfter(now, 95)),
    status: 'registration',
    entrants: 12,
    settings: { description: 'Быстрые уровни, и столы закрываются один за другим.' },
  },
  {
    name: 'Финал сезона',
    kind: 'classic',
    club: 'Полночь',
    start: moscowTime(now, 9, '18:00'),
    status: 'registration',
    entrants: 18,
    waiting: 4,
    settings: { description: 'Восемнадцать мест для лучших. Остальные в очереди.', max_players: 18 },
  },
  {
    name: 'Кубок основателей',
    kind: 'knockout',
    club: 'Полночь',
    start: moscowTime(now, 24, '17:00'),
    status: 'scheduled',
    entrants: 0,
    settings: { description: 'Черновик: призы ещё обсуждаем.', is_published: false },
  },
  {
    name: 'Турнир у камина',
    kind: 'evening',
    club: 'Северный берег',
    start: moscowTime(now, -6, '18:00'),
    status: 'cancelled',
    entrants: 4,
  },
  {
    name: 'Большой финал Tavrello',
    kind: 'knockout',
    club: null,
    start: moscowTime(now, 38, '14:00'),
    status: 'scheduled',
    entrants: 0,
    settings: { description: 'Встречаются победители клубов.', max_players: 0 },
  },
]

/** The whole calendar, oldest first: ratings build on one another. */
export const planTournaments = (now: Date): Plan[] =>
  [
    ...SERIES.flatMap((series) => [
      ...playedRounds(series, minutesAfter(now, -LONGEST_EVENING)),
      nextRound(series, now),
    ]),
    ...singles(now),
  ].sort((a, b) => a.start.getTime() - b.start.getTime())
