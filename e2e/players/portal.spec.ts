import { arrive } from '../accounts.ts'
import { openClubScreen, signInToBackend } from '../director.ts'
import { expect, test } from '../test.ts'

test('the front page knows a player’s next game and the last results, and the ranking leads to the same figure', async ({
  browser,
  request,
}) => {
  const { read, write } = await signInToBackend(request)
  const [club] = await read('clans?name=eq.Полночь&select=id')
  const mark = Date.now()
  const evening = { clan_id: club.id, is_published: true, participation_fee: 1000, starting_chips: 10_000 }
  const next = `Скорый старт ${mark}`
  // Sooner than what an attempt that failed has left behind.
  const minutes = 5 - test.info().retry
  await write('tournaments', {
    ...evening,
    name: next,
    status: 'registration',
    registration_open: true,
    start_time: new Date(mark + minutes * 60_000).toISOString(),
  })
  const played = `Последняя раздача ${mark}`
  const [{ id }] = await write('tournaments', {
    ...evening,
    name: played,
    status: 'running',
    start_time: new Date(mark).toISOString(),
  })
  const winner = `Чемпион ${mark}`
  const p_people = [winner, `Второй ${mark}`, `Третий ${mark}`].map((name) => ({ name }))
  await write('rpc/register_players', { p_tournament_id: id, p_people })
  const entries = await read(`tournament_registrations?select=id,player:players(name)&tournament_id=eq.${id}`)
  await write('rpc/change_entries', {
    p_tournament_id: id,
    p_changes: entries.map((entry: { id: string; player: { name: string } }) => ({
      id: entry.id,
      seen: { status: 'registered' },
      changes: { status: 'playing', chips: entry.player.name === winner ? 20_000 : 5000 },
    })),
  })

  // Nobody else enters him anywhere.
  const { page } = await arrive(browser, request, `Новый ${mark}`, '/?mode=aggregator')
  await page
    .getByRole('listitem')
    .filter({ hasText: next })
    .getByRole('button', { name: 'Записаться' })
    .click()
  // What turns by itself enters nobody.
  const details = page.getByRole('dialog', { name: next })
  await details.getByRole('button', { name: 'Записаться' }).click()
  await expect(details.getByText('Вы зарегистрированы')).toBeVisible()
  await details.getByRole('button', { name: 'Закрыть' }).click()
  await expect(page.getByRole('button', { name: new RegExp(`Зарегистрирован.*${next}`) })).toBeVisible()

  const director = await openClubScreen(browser, 'owner@tavrello.local', played)
  await director.getByRole('button', { name: 'Завершить' }).first().click()
  await director.getByRole('dialog').getByRole('button', { name: 'Завершить' }).click()
  await expect(director.getByText('Турнир завершён!')).toBeVisible()
  await page.getByText('Клубы и расписание').scrollIntoViewIfNeeded()
  const results = page.locator('section').filter({ hasText: 'Последние результаты' })
  await expect(results).toContainText(played)
  await results.getByText(played).scrollIntoViewIfNeeded()
  await expect(results.getByRole('listitem').first()).toContainText(winner)

  await page.getByRole('link', { name: 'Кросс-рейтинг' }).first().click()
  await page.getByRole('searchbox').fill('Павел Ривер')
  const row = page.getByRole('main').getByRole('listitem').filter({ hasText: 'Павел Ривер' })
  const rating =
    (await row
      .getByText(/^\d+\s\d{3}$/)
      .first()
      .textContent()) ?? ''
  await row.getByRole('link').click()
  await expect(page.getByRole('heading', { name: 'Павел Ривер' })).toBeVisible()
  await expect(page.getByText(`Global RPS ${rating}`)).toBeVisible()
})
