/*
 * Checks the portal's front page against a live evening, and the layout of the schedule on a
 * phone. The first test keeps a newcomer's page open while two tournaments move: one he enters
 * himself, and one the director ends so that it becomes the latest result. It then follows a
 * player's rating from the list to his profile. The second test compares measured positions
 * instead of texts.
 */
import { arrive, signIn } from '../accounts.ts'
import { addTournament, confirmEntries, publishTournament, signInToBackend } from '../backend.ts'
import { openClubTournament } from '../director.ts'
import { expect, test } from '../test.ts'

test('the front page knows a player’s next game and the last results, and the ranking leads to the same figure', async ({
  browser,
  request,
}) => {
  const backend = await signInToBackend(request)
  const mark = Date.now()
  const next = `Скорый старт ${mark}`
  // Sooner than what an attempt that failed has left behind.
  const minutes = 5 - test.info().retry
  // The first attempt starts 5 minutes ahead, the second 4.
  const start_time = new Date(mark + minutes * 60_000).toISOString()
  await publishTournament(backend, next, { start_time, participation_fee: 1000 })
  const played = `Последняя раздача ${mark}`
  const { id } = await addTournament(backend, played, {
    status: 'running',
    is_published: true,
    participation_fee: 1000,
  })
  const winner = `Чемпион ${mark}`
  const p_people = [winner, `Второй ${mark}`, `Третий ${mark}`].map((name) => ({ name }))
  await backend.write('rpc/register_players', { p_tournament_id: id, p_people })
  // The stacks follow the order of the names; the first has 20 000 of 30 000 chips and is the
  // winner expected on the front page.
  await confirmEntries(backend, id, [20_000, 5000, 5000])

  // Nobody else enters him anywhere.
  const { page } = await arrive(browser, request, `Новый ${mark}`, '/?mode=aggregator')
  await page
    .getByRole('listitem')
    .filter({ hasText: next })
    .getByRole('button', { name: 'Записаться' })
    .click()
  // What turns by itself enters nobody.
  const details = page.getByRole('dialog', { name: next })
  // The button in the list has only opened the details; this second press is the one that enters
  // him.
  await details.getByRole('button', { name: 'Записаться' }).click()
  await expect(details.getByText('Вы зарегистрированы')).toBeVisible()
  await details.getByRole('button', { name: 'Закрыть' }).click()
  await expect(page.getByRole('button', { name: new RegExp(`Зарегистрирован.*${next}`) })).toBeVisible()

  const director = await openClubTournament(browser, 'owner@tavrello.local', played)
  await director.getByRole('button', { name: 'Завершить' }).first().click()
  // The first press asks, the one inside the dialog confirms.
  await director.getByRole('dialog').getByRole('button', { name: 'Завершить' }).click()
  await expect(director.getByText('Турнир завершён!')).toBeVisible()
  // Other roads end tournaments, too: for a minute this one stays the last.
  const finished_at = new Date(Date.now() + 60_000).toISOString()
  await backend.change(`tournaments?id=eq.${id}`, { finished_at })
  await page.getByText('Клубы и расписание').scrollIntoViewIfNeeded()
  const results = page.locator('section').filter({ hasText: 'Последние результаты' })
  // The newcomer's page has been open since before the end and isn't reloaded, so the result has
  // to arrive there by itself.
  await expect(results).toContainText(played)
  await results.getByText(played).scrollIntoViewIfNeeded()
  await expect(results.getByRole('listitem').first()).toContainText(winner)

  await page.getByRole('link', { name: 'Кросс-рейтинг' }).first().click()
  await page.getByRole('searchbox').fill('Павел Ривер')
  const row = page.getByRole('main').getByRole('listitem').filter({ hasText: 'Павел Ривер' })
  // Matches a figure in thousands such as 1 250. The space may be a no-break one, which \s covers
  // as well.
  const rating =
    (await row
      .getByText(/^\d+\s\d{3}$/)
      .first()
      .textContent()) ?? ''
  await row.getByRole('link').click()
  await expect(page.getByRole('heading', { name: 'Павел Ривер' })).toBeVisible()
  await expect(page.getByText(`Global RPS ${rating}`)).toBeVisible()
})

test('a phone shows a schedule’s figures, the player and the choices above the list, which begins in sight', async ({
  browser,
}) => {
  const page = await browser.newPage({ viewport: { width: 390, height: 664 } })
  await signIn(page, 'player@tavrello.local')
  // The same schedule is shown on the portal, in Telegram and on a club's own subdomain, and the
  // order has to hold in all three.
  for (const address of [
    '/tournaments?mode=aggregator',
    '/telegram?tab=tournaments',
    '/?subdomain=polnoch&tab=tournaments',
  ]) {
    await page.goto(address)
    const main = page.getByRole('main')
    // Listed in the order they should stand from top to bottom. The navigation comes last: if the
    // first tournament's heading is above it, the list begins in sight.
    const parts = [
      main.getByText('Всего', { exact: true }),
      main.getByText('Павел Ривер'),
      main.getByRole('group', { name: 'Чьи турниры' }),
      main.getByRole('group', { name: 'Формат' }),
      main.getByRole('article').first().getByRole('heading'),
      page.getByRole('navigation').last(),
    ]
    await expect(async () => {
      // The parts move while data loads, so all are measured together and again on failure. The
      // short limit ends an attempt in which a part is missing, leaving time for the next.
      const places = await Promise.all(parts.map((part) => part.boundingBox({ timeout: 5000 })))
      // A part without a box counts as 0 and so breaks the order when it should stand below
      // another.
      const tops = places.map((place) => place?.y ?? 0)
      // Sorting changes an array in place, hence the copy. Tops of 80, 140, 120 fail against 80,
      // 120, 140, and the address tells which page it was.
      expect(tops, address).toEqual([...tops].sort((one, other) => one - other))
    }).toPass()
  }
})
