/*
 * Checks how addresses, history and keys move a person through the panels: which tab, part or club
 * an address opens, where Back leads, and what Back and Escape close. The tests share no state and
 * each signs in for itself. Many of them lean on the number of history entries, because a single
 * Back has to be enough to reach the place expected.
 */
import { arrive, signIn } from '../accounts.ts'
import { signInToBackend } from '../backend.ts'
import { openClubTournament, openDirectorPanel } from '../director.ts'
import { expect, type Page, PHONE, test } from '../test.ts'

test('a panel’s address leads back to what was open', async ({ browser }) => {
  const page = await openDirectorPanel(browser)
  const strip = page.getByRole('navigation', { name: 'Разделы турнира' }).first()
  const open = (name: RegExp) => strip.getByRole('button', { name }).click()
  const expectOpen = (name: RegExp) =>
    expect(strip.getByRole('button', { name })).toHaveAttribute('aria-current', 'page')
  // The overview, which stays until the other tab has come, has most of them as well.
  const parts = page.getByRole('tablist', { name: 'Игроки турнира' })
  // Being selected is part of the locator, so seeing it means that the seating is open and not
  // merely offered.
  const seating = parts.getByRole('tab', { name: 'Рассадка', selected: true })

  await open(/^Игроки/)
  await expect(parts.getByRole('tab', { name: 'Обзор' })).toBeVisible()
  await parts.getByRole('tab', { name: 'Рассадка' }).click()
  await expect(page).toHaveURL(/\?tab=players&part=seating$/)
  await page.reload()
  await expect(seating).toBeVisible()

  await open(/^Голос/)
  await page.goBack()
  await expect(seating).toBeVisible()
  // Coming back through the strip, and not through history, also has to open the part that was
  // left.
  await open(/^Турниры/)
  await open(/^Игроки/)
  await expect(seating).toBeVisible()

  // A tab that doesn't exist falls back to the overview.
  await page.goto('/vovivudu?tab=gone')
  await expectOpen(/^Обзор/)
})

test('a link to a club of others opens one’s own, and Back leads away from it', async ({ page }) => {
  await signIn(page, 'owner@tavrello.local')
  await page.goto('/profile')
  // A random id is a club he has no rights in. Opening his own club instead must not leave an
  // extra history entry, or the one Back below wouldn't reach the profile.
  await page.goto(`/club-admin?club=${crypto.randomUUID()}`)
  await expect(page.getByText('Клуб из ссылки вам недоступен')).toBeVisible()
  await page.goBack()
  await expect(page).toHaveURL(/profile/)
})

test('each window keeps its own club, and a link to a tournament of another one opens that', async ({
  browser,
  request,
}) => {
  const mark = Date.now()
  const { page: first } = await arrive(browser, request, `Глава ${mark}`, '/')
  // Both windows live in one context with a copy of the login, so they share cookies and local
  // storage. What is stored there can't by itself tell the windows' clubs apart.
  const context = await browser.newContext({ storageState: await first.context().storageState() })
  const { read, write } = await signInToBackend(request)
  const [{ id: player }] = await read(`players?name=eq.${encodeURIComponent(`Глава ${mark}`)}&select=id`)
  const names = [`Закат ${mark}`, `Рассвет ${mark}`]
  const clubs: { id: string }[] = await write(
    'clans',
    names.map((name) => ({ name, don_player_id: player })),
  )
  // The ids are paired with the names by position, so the rows have to come back in the order they
  // were sent.
  const [sunset, sunrise] = clubs.map(({ id }) => id)
  const [tournament] = await write('tournaments', {
    name: 'Утренний',
    clan_id: sunrise,
    start_time: new Date().toISOString(),
  })
  const [page, other] = [await context.newPage(), await context.newPage()]
  // The switcher's label names the club that is open, which makes it the sign of whose panel this
  // is.
  const expectClub = (window: Page, name = '') =>
    expect(window.getByRole('button', { name: `Другой клуб вместо «${name}»` })).toBeVisible()
  await page.goto(`/club-admin?club=${sunset}`)
  await expectClub(page, names[0])
  await other.goto(`/club-admin?club=${sunrise}`)
  await expectClub(other, names[1])
  // The address names no club, and the other window opened its own last. This one must still keep
  // the first.
  await page.goto('/club-admin?tab=players')
  await expectClub(page, names[0])

  // The link names a tournament alone, and the club has to follow from it: the window goes over
  // from the sunset to the sunrise.
  await page.goto(`/club-admin?tab=tournaments&tournament=${tournament.id}`)
  await expect(page.getByRole('heading', { name: 'Утренний' })).toBeVisible()
  await expectClub(page, names[1])
})

test('«Директор» leads a club’s owner from its list into the hall, and Back to the list', async ({
  page,
}) => {
  await signIn(page, 'owner@tavrello.local')
  await page.goto('/club-admin?tab=tournaments')
  const list = page.getByRole('heading', { name: 'Турниры клуба' })
  await expect(list).toBeVisible()
  await page.getByRole('banner').getByRole('button', { name: 'Директор' }).click()
  await expect(page.getByRole('button', { name: 'К турнирам клуба' })).toBeVisible()
  await page.goBack()
  await expect(list).toBeVisible()
})

test('Back and Escape close what lies over a page, one after another, and Back then leaves the page', async ({
  browser,
}) => {
  const page = await openClubTournament(browser, 'director@tavrello.local', 'Марафон длинных стеков', PHONE)
  // Compared after each round: closing a layer must neither leave the page nor change its address.
  const { href } = new URL(page.url())
  const dialogs = page.getByRole('dialog')
  const press = (name: string | RegExp) => page.getByRole('button', { name }).first().click()

  // The same layers are opened twice, closed once by Back and once by Escape. The single Back
  // after the loop still has to leave the page, so Escape must not leave behind history entries of
  // the layers it closed.
  for (const close of [() => page.goBack(), () => page.keyboard.press('Escape')]) {
    await press('Рита Блеф')
    await page.getByRole('dialog').getByRole('button', { name: 'Удалить' }).click()
    await expect(page.getByText('Удалить Рита Блеф?')).toBeVisible()
    await close()
    await expect(page.getByText('Удалить Рита Блеф?')).toBeHidden()
    await press(/^Запросы/)
    // Exactly one dialog means that nothing of the player's dialog remains under the requests.
    await expect(dialogs).toHaveCount(1)
    await close()
    await expect(dialogs).toHaveCount(0)
    await press('Действия: рассадка')
    await expect(page.getByRole('menu')).toBeVisible()
    await close()
    await expect(page.getByRole('menu')).toBeHidden()
    expect(page.url()).toBe(href)
  }

  await page.goBack()
  await expect(page.getByRole('heading', { name: 'Турниры клуба' })).toBeVisible()

  // A question about what was typed leaves the dialog below it alone.
  await press('Новый турнир')
  const name = page.getByLabel('Название мероприятия')
  await name.fill('Ночной')
  const question = page.getByRole('dialog', { name: 'Уйти без сохранения?' })
  // The first closing raises the question and the second dismisses it. The dialog below and the
  // typed name stay, so the next round starts from the same state.
  for (const close of [() => page.goBack(), () => page.keyboard.press('Escape')]) {
    await close()
    await expect(question).toBeVisible()
    await close()
    await expect(question).toBeHidden()
    await expect(name).toHaveValue('Ночной')
  }
})

test('a contrast theme, which takes all grounds away, still shows what is open', async ({ browser }) => {
  // Forced colours replace the page's backgrounds, so the open tab needs a mark of another kind,
  // here an outline.
  const page = await browser.newPage({ forcedColors: 'active' })
  await signIn(page, 'owner@tavrello.local')
  await page.goto('/club-admin')
  const outlineOf = (name: string) =>
    page
      .getByRole('button', { name, exact: true })
      .first()
      .evaluate((tab) => getComputedStyle(tab).outlineStyle)
  // Polled until the panel has drawn its current tab. After that the other tab can be read once,
  // and its missing outline shows that the mark sets one apart.
  await expect.poll(() => outlineOf('Дашборд')).toBe('solid')
  expect(await outlineOf('Турниры')).toBe('none')
})
