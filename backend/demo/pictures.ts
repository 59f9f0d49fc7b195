/*
 * Describes each marketing screenshot as data: who signs in, which path is opened, which SQL is
 * stored first, and what is pressed or scrolled to before the shot. Small builders supply the
 * parts: some return SQL or paths, others return functions that wait for a page, so nothing
 * happens on import. The texts they look for have to match the interface and the names in the demo
 * calendar, or the step finds nothing and fails.
 */
import type { Page } from '@playwright/test'
import type { ScreenshotName } from '../../src/marketing/screenshots.ts'
import { clubId } from './clubs.ts'

export interface Picture {
  /** Whose screen it is; without an account nobody signs in. */
  of?: 'owner' | 'player'
  path: string
  /** On the club's own host. */
  isClubSite?: true
  /** What has to be stored first, in SQL. */
  store?: string
  /** What is pressed, or scrolled to, before the picture is taken. */
  prepare?(page: Page): Promise<unknown>
}

const CLUB = clubId('Полночь')
/**
 * Goes into SQL unqualified, also where `tournaments` is joined with `blind_levels`, so neither
 * column name may become ambiguous there. The balancing picture uses it in a subquery that may
 * yield only one id: a second running tournament in this club would make that statement fail.
 */
const RUNNING = `clan_id = '${CLUB}' and status = 'running'`

/** The running tournament on a level of its structure, some minutes before its end. */
const atLevel = (level: number, minutesLeft: number) => `
  update tournaments set current_level = level, current_small_blind = small_blind, current_big_blind = big_blind,
      timer_duration = duration, level_started_at = now() - make_interval(secs => duration - ${minutesLeft * 60 - 13})
    from blind_levels where ${RUNNING} and tournament_id = tournaments.id and level = ${level}`

/**
 * `:running` is literal text here, as in `control`, and has to give way to a tournament's id
 * before the path is opened.
 */
const HALL = '/external-timer?tournamentId=:running'
const control = (section: string) => `/club-admin?tab=tournaments&tournament=:running&section=${section}`
/**
 * A string matches any button whose name contains it, so `first()` is needed: Playwright refuses
 * to click when several elements match.
 */
const press = (name: string | RegExp) => (page: Page) => page.getByRole('button', { name }).first().click()
const openPart = (name: string) => (page: Page) => page.getByRole('tab', { name }).click()
/**
 * Puts the text `room` pixels below the upper edge of the window: an element at 700 with a room of
 * 90 scrolls the page by 610. `room` is handed to `evaluate` as an argument because the callback
 * runs in the browser and can't see variables from here.
 */
const scrollTo =
  (text: string, room = 90) =>
  (page: Page) =>
    page
      .getByText(text, { exact: true })
      .first()
      .evaluate((element, room) => window.scrollBy(0, element.getBoundingClientRect().top - room), room)

/**
 * Two statements in one string. On a club that already has secrets, the upsert replaces the token
 * and leaves its channel as it is.
 */
const BOT = `
  insert into clan_secrets (clan_id, telegram_bot_token, telegram_channel_id)
    values ('${CLUB}', '1234567890:a-token-that-opens-nothing-0000000000', '@polnoch_demo')
    on conflict (clan_id) do update set telegram_bot_token = excluded.telegram_bot_token;
  update clans set mini_app_enabled = true where id = '${CLUB}'`

const app = (tab: string, prepare?: Picture['prepare']): Picture => ({
  of: 'player',
  path: `/?tab=${tab}`,
  isClubSite: true,
  prepare,
})

/**
 * The type demands an entry for each screenshot name but the excluded one, so a new name doesn't
 * compile until its picture is described here.
 */
export const PICTURES: Record<Exclude<ScreenshotName, 'club-website-combined'>, Picture> = {
  'timer-fullscreen-live': { path: HALL, store: atLevel(8, 13) },
  'timer-fullscreen-break': { path: HALL, store: atLevel(10, 9) },
  'external-timer-themed': {
    path: HALL,
    store: atLevel(9, 11),
    prepare: press('Светлая тема'),
  },
  'tournament-management': { of: 'owner', path: control('main'), store: atLevel(8, 13) },
  'seating-management': { of: 'owner', path: control('seating'), store: atLevel(8, 13) },
  // Players of the last table fill up the first, so that there is something to balance.
  'table-balancing': {
    of: 'owner',
    path: control('seating'),
    store: `${atLevel(8, 13)};
      with entries as (
        select * from tournament_registrations where tournament_id = (select id from tournaments where ${RUNNING})
      ), free as (
        select seat, row_number() over (order by seat) as place from generate_series(1, 9) as seat
          where seat not in (select seat_number from entries where seat_number is not null)
      ), moved as (
        select id, row_number() over (order by seat_number) as place from entries where seat_number > 27
      )
      update tournament_registrations as entry set seat_number = seat
        from moved join free using (place) where entry.id = moved.id`,
    // The SQL above pairs by `place`: with seats 3 and 7 free at the first table and 28, 30 and 33
    // taken, 28 moves to 3, 30 to 7, and 33 stays.
    prepare: async (page) => {
      await press('Баланс')(page)
      // What is said over the page would cover it.
      await page.getByRole('alert').getByRole('button').click()
    },
  },
  'blind-structure': { of: 'owner', path: control('blinds') },
  'prize-distribution': { of: 'owner', path: control('payouts') },
  'push-notifications-players': {
    of: 'owner',
    path: '/club-admin?tab=push',
    prepare: async (page) => {
      await openPart('Шаблоны')(page)
      await scrollTo('Новый турнир', 72)(page)
    },
  },
  'push-notifications-admin': {
    of: 'owner',
    path: '/club-admin?tab=push',
    prepare: scrollTo('Уведомления для админа'),
  },
  'telegram-integration': { of: 'owner', path: '/club-admin?tab=telegram&view=setup&step=bot', store: BOT },
  'telegram-mini-app': { of: 'owner', path: '/club-admin?tab=telegram&view=setup&step=miniapp', store: BOT },
  'tournament-templates': { of: 'owner', path: '/club-admin?tab=templates' },
  'pwa-home': app('home'),
  'pwa-tournaments': app('tournaments'),
  'pwa-profile': app('profile'),
  'pwa-rating': app('rating', scrollTo('Статусы')),
  'pwa-results': app('results', async (page) => {
    // Round 5 is the last one played because that series has `rounds: 5` in schedule.ts; change it
    // there and the name here has to follow.
    await press(/Нокаут месяца №5/)(page)
    await scrollTo('Нокаут месяца №5', 80)(page)
  }),
  'pwa-leaderboard': app('rating', async (page) => {
    await press('Месяц')(page)
    // The large room keeps 340 pixels of what stands above the column heading in the picture.
    await scrollTo('Никнейм', 340)(page)
  }),
  'pwa-community': app('home', scrollTo('Сообщество')),
  'club-rating-admin': { of: 'owner', path: '/club-admin?tab=leaderboard' },
  'admin-pwa-settings': {
    of: 'owner',
    path: '/club-admin?tab=content&section=pwa',
    prepare: scrollTo('Приложение клуба'),
  },
}
