/*
 * Checks what holds the application together around its pages: live updates, addresses and access,
 * scroll places, and work without a connection. Where two people are involved, each has a page
 * from browser.newPage, with a context of its own, so sessions, caches and the offline switch do
 * not mix. The offline tests depend on a service worker having taken control of the page before
 * the line is cut. Steps that hang on loading or drawing are polled or repeated rather than timed.
 */
import type { Page } from '@playwright/test'
import { signIn } from '../accounts.ts'
import { signInToBackend } from '../backend.ts'
import { openDirectorPanel } from '../director.ts'
import { expect, test } from '../test.ts'

// The offline tests wait for navigator.serviceWorker.controller, which stays null where workers
// are blocked.
test.use({ serviceWorkers: 'allow' })

// Unlike any other, so that the road can be taken again on the same server.
const name = `Турнир из другого окна ${Date.now()}`

test('a tournament that a director publishes appears before visitors without a reload', async ({
  browser,
  request,
}) => {
  const { write } = await signInToBackend(request)
  // It starts an hour from now, so it is still to come while the test runs.
  await write('tournaments', { name, start_time: new Date(Date.now() + 3600_000).toISOString() })

  const director = await openDirectorPanel(browser)
  const visitor = await browser.newPage()
  await visitor.goto('/tournaments?mode=aggregator')
  // Other roads fill the list, too.
  await visitor.getByPlaceholder(/Поиск турнира/).fill(name)
  const announced = visitor.getByRole('article').filter({ hasText: name })
  // Once a tournament that does not match has gone, the search has taken effect. Only then does
  // the missing name on the next line say something about the unpublished one, and not about a
  // list still loading.
  await expect(visitor.getByText('Финал сезона')).toHaveCount(0)
  await expect(announced).toHaveCount(0)

  await director.goto('/')
  await director.getByRole('link', { name: 'Директор' }).click()
  const panel = director.getByRole('navigation', { name: 'Управление турнирами' })
  await panel.getByRole('button', { name: 'Турниры' }).click()
  const card = director.getByRole('article').filter({ hasText: name })
  await card.getByRole('button', { name: 'Публикация' }).click()
  await expect(announced.first()).toBeVisible()

  // The same button now bears the published state, and pressing it again withdraws the tournament
  // from the visitor's list.
  await card.getByRole('button', { name: 'Опубликован' }).click()
  await expect(announced).toHaveCount(0)
})

test('an address opens where it exists and for whom it is meant', async ({ page }) => {
  await page.goto('/vovivudu?mode=aggregator')
  await expect(page.getByText('404')).toBeVisible()
  await expect(page.getByRole('complementary')).toHaveCount(0)
  // Without the mode in the address, a stranger is sent to sign in, and the path he wanted travels
  // along in next, its slash written as %2F.
  await page.goto('/vovivudu')
  await expect(page).toHaveURL(/\/auth\?next=%2Fvovivudu$/)
  await signIn(page, 'player@tavrello.local')
  await page.goto('/vovivudu')
  await expect(page.getByText('Доступ запрещен')).toBeVisible()
  await page.goto('/terms')
  await expect(page.getByRole('button', { name: 'Выйти' })).toBeVisible()
  // The sign-out button on the line before shows that the account is known by now, so a missing
  // director's link is an answer and not a page half drawn.
  await expect(page.getByRole('link', { name: 'Директор' })).toHaveCount(0)
})

test('a page opens at its top, and Back leads to where one was, also after a reload', async ({ page }) => {
  const placeOf = () => page.evaluate(() => Math.round(window.scrollY))
  await page.goto('/?mode=aggregator')
  const terms = page.getByRole('link', { name: 'Оферта' })
  await expect(page.getByRole('heading', { name: 'Клубы и расписание' })).toBeVisible()
  // The end of the page comes once somebody nears it.
  await expect(async () => {
    // Pressing End may bring in more content, which pushes the link further down, so both steps
    // are repeated until the link can be reached.
    await page.keyboard.press('End')
    await terms.scrollIntoViewIfNeeded({ timeout: 1000 })
  }).toPass()
  const place = await placeOf()
  // The check after Back allows 300 pixels of drift. From a place of 1500 it asks for more than
  // 1200; from 300 or less, even the top of the page could pass.
  expect(place).toBeGreaterThan(300)
  await terms.click()
  await expect(page.getByRole('heading', { name: 'Договор оферты' })).toBeVisible()
  // Read once and without polling, so the heading above has to be visible first.
  expect(await placeOf()).toBe(0)
  await page.reload()
  await expect(page).toHaveURL(/mode=aggregator/)
  await page.goBack()
  // Others may have published something above it meanwhile.
  await expect.poll(placeOf).toBeGreaterThan(place - 300)

  // What is open over a page closes above the same place, each time.
  await page.getByRole('link', { name: 'Турниры', exact: true }).first().click()
  // The page before lists it, too.
  await expect(page.getByRole('heading', { name: 'Турниры', level: 1 })).toBeVisible()
  const open = page.getByRole('button', { name: /Финал сезона/ })
  // What other roads play stands before it, and the list draws only what is near.
  await expect(async () => {
    if (!(await open.isVisible())) await page.mouse.wheel(0, 600)
    await expect(open).toBeVisible({ timeout: 500 })
  }).toPass()
  // The second round starts 100 pixels higher, so a place remembered from the first would not pass
  // for the right one.
  for (const _ of ['first', 'second']) {
    await open.scrollIntoViewIfNeeded()
    await open.click()
    // Measured after the click, because scrolling to the button has moved the page by then.
    const opened = await placeOf()
    await page.getByRole('dialog').getByRole('button', { name: 'Закрыть' }).click()
    await expect(page).not.toHaveURL(/tournamentId=/)
    await expect.poll(placeOf).toBe(opened)
    await page.evaluate(() => window.scrollBy(0, -100))
  }
})

test('a choice and another view that are pressed at once both stand in the address', async ({ page }) => {
  await page.goto('/tournaments?mode=aggregator')
  // Code run in the page can be handed an element handle but not a locator, so the tab is resolved
  // beforehand.
  const calendar = await page.getByRole('tab', { name: 'Календарь' }).elementHandle()
  await page
    .getByRole('button', { name: 'Полночь', exact: true })
    .first()
    .evaluate((club: HTMLElement, view) => {
      // Both clicks happen in one turn of the page's script. Two separate Playwright clicks would
      // leave time for drawing in between, and the second would no longer meet the old state.
      club.click()
      // Before the first press is drawn.
      ;(view as HTMLElement).click()
    }, calendar)
  // Either choice overwriting the other would leave one of the two parameters out.
  await expect(page).toHaveURL(/club=.+&tab=calendar/)
})

test('a reload without a connection still opens the application, with what was last read', async ({
  context,
  page,
}) => {
  await page.goto('/?mode=aggregator')
  await expect(page.getByRole('heading', { name: 'Клубы и расписание' })).toBeVisible()
  // A page without a controlling worker has nobody to answer its reload once the network is gone.
  await page.waitForFunction(() => navigator.serviceWorker.controller)
  await context.setOffline(true)
  await page.reload()
  await expect(page.getByText('Нет подключения к интернету')).toBeVisible()
  await expect(page.getByRole('heading', { name: 'Клубы и расписание' })).toBeVisible()
  await context.setOffline(false)
  await expect(page.getByText('Соединение восстановлено')).toBeVisible()
})

/**
 * Adds up the entries of all caches of the page's origin: stores holding 3 and 5 requests give 8.
 * It counts across stores, so their names do not matter to it.
 */
const countKept = (page: Page) =>
  page.evaluate(async () => {
    const stores = await Promise.all((await caches.keys()).map((name) => caches.open(name)))
    return (await Promise.all(stores.map((store) => store.keys()))).flat().length
  })

test('a visitor’s phone keeps what he has used, a director’s the whole application', async ({ browser }) => {
  const visitor = await browser.newPage()
  await visitor.goto('/?mode=aggregator')
  // As every device had it in earlier versions.
  await visitor.evaluate(async () => (await caches.open('application')).put('/built/old.js', new Response()))
  await visitor.waitForFunction(() => navigator.serviceWorker.controller)
  // The worker fills its caches in the background, so the count is polled. The number read next
  // becomes the measure for the director's.
  await expect.poll(() => countKept(visitor)).toBeGreaterThan(20)
  const used = await countKept(visitor)
  // The store planted above must be gone by now, though the visitor did nothing about it.
  expect(await visitor.evaluate(() => caches.has('application'))).toBe(false)
  await visitor.context().setOffline(true)
  await visitor.reload()
  await expect(visitor.getByRole('link', { name: 'Турниры' }).first()).toBeVisible()
  await visitor.context().setOffline(false)

  // He turns out to be a director.
  await signIn(visitor, 'director@tavrello.local')
  await visitor.reload()
  // The measure is relative: if the visitor's phone kept 25 entries, the director's must pass 100.
  // That way it need not be rewritten whenever the application gains a file.
  await expect.poll(() => countKept(visitor)).toBeGreaterThan(4 * used)
  // What earlier versions left open asks for the next one by this name, and may be a director's.
  const nameWorker = () =>
    visitor.evaluate(async () => (await navigator.serviceWorker.ready).active?.scriptURL)
  // On a slow line the whole application takes minutes.
  await expect.poll(nameWorker, { timeout: 300_000 }).toMatch(/service-worker\.js$/)
})
