import { type Browser, type BrowserContextOptions, expect, type Page } from '@playwright/test'
import { signIn } from './accounts.ts'
import { ADMINISTRATOR } from './backend.ts'

/**
 * The panel in which the platform runs its tournaments, with the given one chosen. Its context can open more windows, which
 * `browser.newPage` would refuse.
 */
export async function openDirectorPanel(
  browser: Browser,
  tournament?: string,
  options?: BrowserContextOptions,
) {
  const page = await (await browser.newContext(options)).newPage()
  if (tournament)
    await page.addInitScript((id) => localStorage.setItem('selectedTournamentId', id), tournament)
  await signIn(page, ADMINISTRATOR.email)
  await page.goto('/vovivudu')
  return page
}

const sectionsOf = (page: Page) => page.getByRole('navigation', { name: 'Разделы турнира' })

/** One of a club's tournaments, as its director opens it from the club's own panel. */
export async function openClubTournament(
  browser: Browser,
  who: string,
  tournament: string,
  options?: BrowserContextOptions,
) {
  const page = await browser.newPage(options)
  await signIn(page, who)
  await page.goto('/club-admin')
  await page.getByRole('button', { name: 'Турниры' }).first().click()
  // Other roads fill the list, which draws only what is near.
  const card = page.getByRole('button', { name: tournament }).first()
  await page.getByRole('main').getByRole('article').first().hover()
  await expect(async () => {
    if (!(await card.isVisible())) await page.mouse.wheel(0, 600)
    await expect(card).toBeVisible({ timeout: 500 })
  }).toPass()
  await card.click()
  await expect(sectionsOf(page)).toBeVisible()
  return page
}

/** Opens a section of the panel or of the club's tournament: in the bar of a phone, above the content elsewhere. */
export const openSection = (page: Page, name: string) =>
  sectionsOf(page).getByRole('button', { name }).click()

export const rowOf = (page: Page, player: string) => page.getByRole('listitem').filter({ hasText: player })

/** A knockout tournament asks who did it, before an elimination as before a re-entry. */
export async function nameKnocker(page: Page, knocker: string) {
  await page.getByPlaceholder('Выберите игрока...').fill(knocker)
  await page.getByRole('option', { name: knocker, exact: true }).click()
  await page.getByRole('button', { name: '🥊 Подтвердить' }).click()
}

export async function eliminate(page: Page, player: string, knocker: string) {
  await rowOf(page, player).getByRole('button', { name: 'Исключить' }).click()
  await nameKnocker(page, knocker)
}
