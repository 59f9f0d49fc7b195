/** Short words for the person at the device. */
export interface Notice {
  title: string
  description?: string
  isError?: boolean
  /** Play has begun, maybe in another tournament than was meant. */
  isStart?: boolean
}

/** What sets the two screens that run a clock apart. */
export interface ClockScreen {
  /** The device's copy of the clock is stored under each of these and the tournament's id. */
  mirrorPrefixes: readonly [string, ...string[]]
  /** After opening, how long a running clock may go without a controller before this device takes control. */
  takesOverAfterMs: number
  /** Phones of club staff come and go: they leave the clock to the desktops for longer. */
  phoneTakesOverAfterMs: number
  /** Turning the controller switch off asks the others to take over at once. */
  switchReleases: boolean
  /** The tournament is started and paused by buttons of its own, so the clock's have other names. */
  hasStatusButtons: boolean
  /** When the last level ends it begins again; otherwise the clock stops at 0. */
  repeatsLastLevel: boolean
  lastLevelNotice: (missing: number) => Notice
}

export const DIRECTOR_PAGE: ClockScreen = {
  mirrorPrefixes: ['timer_'],
  takesOverAfterMs: 3000,
  phoneTakesOverAfterMs: 3000,
  switchReleases: false,
  hasStatusButtons: false,
  repeatsLastLevel: false,
  lastLevelNotice: () => ({
    title: 'Предупреждение',
    description: 'Достигнут максимальный уровень',
    isError: true,
  }),
}

export const CLUB_SCREEN: ClockScreen = {
  mirrorPrefixes: ['club_timer_', 'timer_'],
  takesOverAfterMs: 1500,
  phoneTakesOverAfterMs: 8000,
  switchReleases: true,
  hasStatusButtons: true,
  repeatsLastLevel: true,
  lastLevelNotice: (missing) => ({
    title: 'Достигнут максимальный уровень',
    description: `Уровень ${missing} не найден в структуре блайндов`,
    isError: true,
  }),
}
