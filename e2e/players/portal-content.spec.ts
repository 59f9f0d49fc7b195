/*
 * Covers what the portal offers to read and look at: blog, gallery and calendar. Visitors go in by
 * its links, and Back is expected to close what they opened and keep their search or filter. For
 * an article and a private club the address is also fetched as plain text, which shows what the
 * server sends before a script has run. The calendar is opened before its tournaments are
 * published, so they must reach a page that is already open.
 */
import { publishTournament, signInToBackend } from '../backend.ts'
import { expect, type Page, test } from '../test.ts'

const openPortal = (page: Page) => page.goto('/?mode=aggregator')

test('an article is found, read and closed with Back; its link introduces it, a draft has none', async ({
  page,
  request,
}) => {
  const { write } = await signInToBackend(request)
  const posts = [
    { id: 'first', title: 'Первая статья', is_featured: true },
    {
      id: 'second',
      title: 'Блеф & вэлью',
      excerpt: 'Когда ставить',
      content: `<p>Читайте <a href="/rating">рейтинг</a> и <a href="javascript:document.title='!'">это</a></p>
        <img src="missing" onerror="document.title = '!'">`,
      image: '/demo/chips.jpg',
      tags: ['Стратегия'],
    },
    { id: 'draft', title: 'Черновик', is_published: false },
  ]
  // The id is split off and the remaining fields travel as the changes, so a post carries just
  // what differs from the defaults.
  for (const { id, ...p_changes } of posts)
    await write('rpc/change_blog_post', { p_id: id, p_changes, p_is_new: true })

  await openPortal(page)
  await page.getByRole('link', { name: 'Блог' }).click()
  await expect(page.getByRole('heading', { name: 'Первая статья' })).toBeVisible()
  await expect(page.getByText('Черновик', { exact: true })).toHaveCount(0)
  await page.getByRole('searchbox').fill('блеф')
  // The search is kept in the address, which is how Back can bring it back below.
  await expect(page).toHaveURL(/[?&]q=/)
  await page.getByRole('article', { name: 'Блеф & вэлью' }).getByRole('link').click()
  const article = page.getByRole('dialog', { name: 'Блеф & вэлью' })
  // A list of texts also fixes the number of links: the one with a script for an address must have
  // stopped being a link.
  await expect(article.getByRole('link')).toHaveText(['рейтинг'])
  // Either script in the content would set the title to an exclamation mark.
  await expect(page).toHaveTitle(/^Блеф & вэлью/)
  // Taken while the article is open, since its id stands in the address then; the draft's address
  // is made from it below.
  const address = page.url()
  await page.goBack()
  await expect(article).toBeHidden()
  await expect(page.getByRole('searchbox')).toHaveValue('блеф')

  const served = await (await request.get(address)).text()
  // In the served HTML the ampersand of the title has to be escaped.
  expect(served).toContain('<title>Блеф &amp; вэлью')
  expect(served).toContain('property="og:description" content="Когда ставить"')
  // The post stores a path without a host, but the preview image must be given with a full
  // address.
  expect(served).toMatch(/property="og:image" content="http[^"]+\/demo\/chips.jpg"/)
  const draft = await request.get(address.replace('second', 'draft'))
  // To a stranger a draft is the same as no article: the status is 404 and the answer doesn't
  // mention its title.
  expect(draft.status()).toBe(404)
  expect(await draft.text()).not.toContain('Черновик')
})

test('photos are turned with the arrow keys and closed with Back', async ({ page }) => {
  await openPortal(page)
  await page.getByRole('link', { name: 'Галерея' }).click()
  await page.getByRole('button', { name: 'Лаунж', exact: true }).click()
  await page.getByRole('main').getByRole('button', { name: 'Бар' }).click()
  const viewer = page.getByRole('dialog')
  // The filter leaves two photos and the chosen one is second, so the viewer counts within the
  // filter, not the whole gallery.
  await expect(viewer.getByText('2 / 2')).toBeVisible()
  await page.keyboard.press('ArrowLeft')
  await expect(viewer.getByText('1 / 2')).toBeVisible()
  await page.goBack()
  await expect(viewer).toBeHidden()
  await expect(page.getByRole('button', { name: 'Лаунж', exact: true })).toHaveAttribute(
    'aria-pressed',
    'true',
  )
})

test('an open calendar hears of a new tournament and puts it on its local day; a private club stays out', async ({
  page,
  request,
}) => {
  const backend = await signInToBackend(request)
  const [hidden] = await backend.write('clans', { name: `Закрытый ${Date.now()}`, is_public: false })
  const tomorrow = Date.now() + 24 * 3_600_000
  // The Swedish locale writes a date as year-month-day, which fits straight into the start time
  // below.
  const day = new Date(tomorrow).toLocaleDateString('sv', { timeZone: 'Europe/Moscow' })
  const named = new Date(tomorrow).toLocaleDateString('ru', {
    timeZone: 'Europe/Moscow',
    day: 'numeric',
    month: 'long',
  })
  // Half past midnight in Moscow is 21:30 UTC of the day before: a start on the 5th would land on
  // the 4th if the calendar went by UTC.
  const start_time = `${day}T00:30:00+03:00`

  await openPortal(page)
  await page.getByRole('link', { name: 'О платформе' }).click()
  await page.getByRole('link', { name: 'Календарь турниров' }).click()
  // The calendar has to be open before anything is published, or the test would show loading
  // instead of listening.
  await expect(page.getByRole('heading', { name: 'Ближайшие' })).toBeVisible()
  const name = `После полуночи ${Date.now()}`
  // The private club's tournament goes first. When the public one has appeared, the other has had
  // its chance, and its absence counts.
  await publishTournament(backend, `Тайный ${name}`, { start_time, clan_id: hidden.id })
  await publishTournament(backend, name, { start_time })
  // The anchor keeps the 5th from matching the 15th or the 25th.
  const cell = page.getByRole('button', { name: new RegExp(`^${named}:`) })
  await expect(cell).toContainText(name)
  await cell.click()
  await page.getByRole('link', { name, exact: true }).click()
  const details = page.getByRole('dialog', { name })
  await expect(details.getByRole('link', { name: 'Войти и записаться' })).toBeVisible()
  await details.getByRole('button', { name: 'Закрыть' }).click()
  await expect(page.getByText('Тайный')).toHaveCount(0)
  const address = `/club/${hidden.id}?mode=aggregator`
  const served = await request.get(address)
  // Compared as a pair, a failure shows both the status and whether the name was given away.
  expect([served.status(), (await served.text()).includes(hidden.name)]).toEqual([404, false])

  // Without a connection a month that was never read isn't shown as one without tournaments.
  await page.context().setOffline(true)
  for (let turned = 0; turned < 3; turned++)
    await page.getByRole('button', { name: 'Следующий месяц' }).click()
  await expect(page.getByText('Нет связи с сервером')).toBeVisible()
  await page.context().setOffline(false)
  // The month fills in by itself once the connection is back; nothing is pressed or reloaded.
  await expect(page.getByText('Статистика месяца')).toBeVisible()
})
