import {
  type APIRequestContext,
  type Browser,
  type BrowserContextOptions,
  expect,
  type Page,
} from '@playwright/test'
import { readSettings } from '../backend/server/settings.ts'

const { backendAnonKey: apikey, demoPassword: password } = readSettings()
const email = 'admin@tavrello.local'

/** The backend as the demo's administrator sees it. */
export async function signInToBackend(request: APIRequestContext) {
  const data = { email, password }
  const signedIn = await request.post('/auth/v1/token?grant_type=password', { headers: { apikey }, data })
  const { access_token, user } = await signedIn.json()
  const headers = { apikey, Authorization: `Bearer ${access_token}`, Prefer: 'return=representation' }
  return {
    accountId: user.id as string,
    read: async (path: string) => (await request.get(`/rest/v1/${path}`, { headers })).json(),
    async write(path: string, data: object) {
      const answer = await request.post(`/rest/v1/${path}`, { headers, data })
      expect(answer.ok(), await answer.text()).toBe(true)
      return (await answer.text()) && answer.json()
    },
  }
}

type Backend = Awaited<ReturnType<typeof signInToBackend>>

/** A published tournament of the demo's club that begins in an hour and takes entries. */
export async function publishTournament({ read, write }: Backend, name: string, more: object = {}) {
  const [club] = await read('clans?name=eq.Полночь&select=id')
  const [tournament] = await write('tournaments', {
    name,
    clan_id: club.id,
    start_time: new Date(Date.now() + 3_600_000).toISOString(),
    status: 'registration',
    registration_open: true,
    is_published: true,
    tournament_format: 'freezeout',
    participation_fee: 100,
    starting_chips: 10_000,
    ...more,
  })
  return tournament as { id: string; clan_id: string }
}

/** Levels of twenty minutes: 100/200, then twice as much each time. */
export const writeLevels = (write: Backend['write'], tournament_id: string, count = 1) =>
  write(
    'blind_levels',
    Array.from({ length: count }, (_, index) => ({
      tournament_id,
      level: index + 1,
      small_blind: 100 * 2 ** index,
      big_blind: 200 * 2 ** index,
      duration: 1200,
    })),
  )

export async function signIn(page: Page, email: string) {
  await page.goto('/auth')
  await page.getByLabel('Email').fill(email)
  await page.getByLabel('Пароль').fill(password)
  await page.getByRole('button', { name: 'Войти', exact: true }).click()
  await expect(page).not.toHaveURL(/auth/)
}

/** A director's window, on the given tournament if it matters. */
export async function openDirectorWindow(
  browser: Browser,
  tournament?: string,
  options?: BrowserContextOptions,
) {
  const page = await (await browser.newContext(options)).newPage()
  await page.addInitScript((id) => {
    sessionStorage.setItem('brennick_visited', '1')
    if (id) localStorage.setItem('selectedTournamentId', id)
  }, tournament)
  await signIn(page, email)
  await page.goto('/vovivudu')
  return page
}

/** The screen of a club's director, opened from the list of the club's tournaments. */
export async function openClubScreen(
  browser: Browser,
  who: string,
  tournament: string,
  options?: BrowserContextOptions,
) {
  const page = await (await browser.newContext(options)).newPage()
  await page.addInitScript(() => sessionStorage.setItem('brennick_visited', '1'))
  await signIn(page, who)
  await page.goto('/club-admin')
  await page.getByRole('button', { name: 'Турниры' }).first().click()
  await page.getByRole('button', { name: tournament }).first().click()
  await expect(page.getByRole('navigation', { name: 'Разделы турнира' })).toBeVisible()
  return page
}
