/*
 * Checks what visitors, a club's own people and an owner see of clubs on the portal, which is
 * opened with mode=aggregator: catalogue, photo preview, map, calendar and club pages. One hidden
 * club serves as the counterexample in several tests, and its name is looked for only after
 * something public has appeared, since an empty page would pass as well. Network answers are
 * replaced before the step that asks for them. Data comes from the backend client, and people who
 * must not share a session get pages of their own.
 */
import { arrive, signIn, submitSignIn } from '../accounts.ts'
import { addTournament, signInToBackend } from '../backend.ts'
import { expect, type Page, test } from '../test.ts'

/**
 * The name of a club that isn't published; it is read from the backend by this name and must not
 * show up for strangers.
 */
const PRIVATE = 'Сретенка, 14'

const openPortal = (page: Page) => page.goto('/?mode=aggregator')
const goTo = (page: Page, name: string) => page.getByRole('link', { name, exact: true }).first().click()

test('a visitor finds a club, looks through its photos, goes there and learns how to reach it', async ({
  page,
}) => {
  // One photo is gone from where it was stored.
  await page.route('**/demo/chips.jpg', (route) => route.abort())
  await openPortal(page)
  await goTo(page, 'Клубы')
  const found = page.getByRole('main').getByRole('article')
  // The fifth card proves that the list has loaded, which gives the check for the hidden name its
  // meaning.
  await expect(found.nth(4)).toBeVisible()
  await expect(page.getByText(PRIVATE)).toHaveCount(0)
  // Part of the name in lower case is enough to leave the one club.
  await page.getByLabel('Поиск клуба').fill('полн')
  await expect(found).toHaveCount(1)

  const card = found.getByRole('link', { name: 'Полночь' })
  const preview = page.getByRole('dialog', { name: 'Полночь' })
  await card.click()
  await expect(preview.getByText(/\b1\/\d$/)).toBeInViewport()
  // At the first photo the left arrow does nothing, so the count goes 1, 1, 2, 3. If it wrapped
  // round to the last photo, the two steps right would end at 2.
  for (const key of ['ArrowLeft', 'ArrowRight', 'ArrowRight']) await page.keyboard.press(key)
  await expect(preview.getByText(/\b3\/\d$/)).toBeInViewport()
  // The third photo is the one whose request is aborted; the preview says so in its place and can
  // still be turned.
  await expect(preview.getByText('Фото не загрузилось')).toBeInViewport()
  // The back reference finds the button whose two numbers are equal, such as 5 of 5, so the test
  // needn't know how many photos there are.
  await preview.getByRole('button', { name: /^(\d) из \1$/ }).click()
  await expect(preview.getByRole('button', { name: 'Вперёд' })).toBeDisabled()
  // Past the last photo the key changes nothing either: both numbers stay equal.
  await page.keyboard.press('ArrowRight')
  await expect(preview.getByText(/(\d)\/\1$/)).toBeInViewport()
  // Back closes the preview instead of leaving the catalogue, and the focus returns to the card it
  // was opened from.
  await page.goBack()
  await expect(preview).toHaveCount(0)
  await expect(card).toBeFocused()

  // Enter opens the preview again only because the card has the focus from the step before.
  await page.keyboard.press('Enter')
  await expect(preview.getByRole('button', { name: 'Закрыть' })).toBeFocused()
  await page.keyboard.press('Escape')
  await expect(preview).toHaveCount(0)
  await expect(card).toBeFocused()

  // Where Telegram can't be reached, the other way in is open already.
  await page.route('https://telegram.org/**', (route) => route.fulfill({ body: '' }))
  await card.click()
  await preview.getByRole('link', { name: 'Перейти в клуб' }).click()
  // Before he comes in he reads what they play next.
  await page.getByRole('listitem').getByRole('button').first().click()
  await expect(page.getByRole('dialog').getByRole('link', { name: /Полночный переулок/ })).toBeVisible()
  // Back closes the tournament's dialog and leaves him on the club's page, where he can sign in.
  await page.goBack()
  await page.getByRole('button', { name: 'Войти через Email' }).click()
  await submitSignIn(page, 'player@tavrello.local')
  await page.getByRole('button', { name: 'Контакты' }).first().click()
  await expect(page.getByRole('link', { name: '+7 900 000-70-11' })).toBeVisible()
})

test('a link to something that is gone says so', async ({ page }) => {
  // A fresh id is well formed but belongs to nobody, so the lookup finds nothing rather than
  // failing on its format.
  const gone = crypto.randomUUID()
  for (const [link, words] of [
    [`/clans?club=${gone}`, 'Этого клуба больше нет в каталоге'],
    [`/map?club=${gone}`, 'Этого клуба больше нет в каталоге'],
    [`/rating?player=${gone}`, 'Этого игрока больше нет'],
  ] as const) {
    // The links already have a query, hence the ampersand.
    await page.goto(`${link}&mode=aggregator`)
    await expect(page.getByText(words)).toBeVisible()
    // The dead id is taken out of the address, so a reload doesn't ask for it again.
    await expect(page).not.toHaveURL(/club=|player=/)
  }
})

test('a hidden club is closed on the portal, and its own people come from there to where it is open', async ({
  browser,
  page,
  request,
}) => {
  const { read, write } = await signInToBackend(request)
  // The name holds a comma and a space and must be encoded; the club's tournaments come along in
  // the same answer.
  const [club] = await read(
    `clans?name=eq.${encodeURIComponent(PRIVATE)}&select=id,tournaments(id,name,status)`,
  )
  // One of the club's tournaments must be open for registration, as the member is entered in it
  // below.
  const evening = club.tournaments.find(({ status }: { status: string }) => status === 'registration')
  const link = `/club/${club.id}?tab=rating&mode=aggregator`
  await page.goto(link)
  await expect(page.getByText('Клуб не опубликован')).toBeVisible()

  const name = `Тихоня ${Date.now()}`
  const { page: member } = await arrive(browser, request, name, '/')
  const [player] = await read(`players?name=eq.${encodeURIComponent(name)}&select=id`)
  // He is entered from the club's side, because the portal doesn't list this tournament for him to
  // choose.
  await write('rpc/register_tournament_safe', { p_tournament_id: evening.id, p_player_id: player.id })
  await openPortal(member)
  await member.getByRole('button', { name: 'Посмотреть', exact: true }).click()
  await goTo(member, 'Турниры')
  // Being entered doesn't put the tournament in the general list; it stands among his own.
  await expect(member.getByRole('article', { name: evening.name })).toHaveCount(0)
  await member.getByText('Мои (1)').click()
  await expect(member.getByText(evening.name)).toBeVisible()
  // Whom the club has entered becomes one of its own when he comes to it.
  await member.goto(`/club/${club.id}`)
  for (const document of ['Договор оферты', 'Политика конфиденциальности']) {
    await member.getByLabel(`«${document}»`).check()
    await member.getByRole('button', { name: /^Принимаю/ }).click()
  }
  const isMember = `clan_members?clan_id=eq.${club.id}&player_id=eq.${player.id}&is_own=is.true&select=id`
  // The page records the membership in its own time after the second document is accepted, so the
  // backend is asked until the row is there. Opening the link sooner could still find him a
  // stranger.
  await expect.poll(async () => (await read(isMember)).length).toBe(1)
  await member.goto(link)
  // A string is compared with the whole address, so mode=aggregator must be gone: he has been led
  // from the portal to the club itself.
  await expect(member).toHaveURL(`/club/${club.id}?tab=rating`)
  await expect(member.getByText(PRIVATE).first()).toBeVisible()
})

test('the map shows where the clubs are, also when its streets cannot be loaded', async ({ page }) => {
  const asked: string[] = []
  await page.route(/\.tile\./, (route) => {
    asked.push(route.request().url())
    return route.abort()
  })
  await openPortal(page)
  await goTo(page, 'Карта')
  const list = page.getByRole('complementary').last()
  // Leaflet puts a marker's title on its icon, which tells the pins apart by club.
  const pin = (club: string) => page.locator(`.leaflet-marker-icon[title="${club}"]`)
  await expect(page.getByRole('heading', { name: /^Клубы \(\d+\)$/ })).toBeVisible()
  await expect(page.getByText('Улицы не загрузились')).toBeVisible()
  await expect(page.getByText(PRIVATE)).toHaveCount(0)
  await expect(pin('Новая карта')).toHaveCount(0)

  await pin('Полночь').click()
  const chosen = page.getByRole('article', { name: 'Полночь' })
  await expect(chosen.getByRole('link', { name: 'Маршрут' })).toHaveAttribute('href', /%D0%9F%D0%BE%D0%BB/)
  // Choosing the same club a second time takes the choice back and closes its card.
  await list.getByRole('button', { name: 'Полночь' }).click()
  await expect(chosen).toHaveCount(0)
  await page.getByRole('button', { name: 'Санкт-Петербург' }).click()
  await expect(pin('Бастион')).toBeInViewport()
  // One failed tile is enough: even the move to another city has asked for no more, while the pins
  // keep working.
  expect(asked).toHaveLength(1)
})

test('what an owner publishes stands in the catalogue and in the calendar', async ({ browser, request }) => {
  const backend = await signInToBackend(request)
  const name = `Через минуту ${Date.now()}`
  const start_time = new Date(Date.now() + 10 * 60_000).toISOString()
  await addTournament(backend, name, { start_time, status: 'scheduled' })

  // Each page made from the browser has a context of its own, so the owner's sign-in leaves the
  // other two as visitors.
  const owner = await browser.newPage()
  const catalogue = await browser.newPage()
  const calendar = await browser.newPage()
  await openPortal(catalogue)
  await goTo(catalogue, 'Клубы')
  await calendar.goto('/calendar?mode=aggregator')
  for (const page of [catalogue, calendar]) {
    // Once a public club is in sight the page has loaded, and the two absences below mean
    // something.
    await expect(page.getByText('Полночь').first()).toBeVisible()
    await expect(page.getByText(name)).toHaveCount(0)
    await expect(page.getByText(PRIVATE)).toHaveCount(0)
  }

  await signIn(owner, 'owner@tavrello.local')
  await owner.goto('/club-admin')
  await owner.getByRole('button', { name: 'Турниры' }).first().click()
  await owner.getByRole('article', { name }).getByRole('button', { name: 'Опубликовать' }).click()
  // Neither page is reloaded: both have to hear of the publication while they are open.
  for (const page of [catalogue, calendar]) await expect(page.getByText(name).first()).toBeVisible()
})
