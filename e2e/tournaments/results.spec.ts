import { openClubScreen, openDirectorWindow, signInToBackend } from '../director.ts'
import { expect, type Page, test } from '../test.ts'

const press = (page: Page, name: string | RegExp) => page.getByRole('button', { name }).first().click()
const openTab = (page: Page, name: string) =>
  page.getByRole('navigation', { name: 'Разделы турнира' }).getByRole('button', { name }).first().click()

/** The texts of a column, without the figures' signs and spaces. */
const column = (page: Page, table: string, number: number) =>
  page
    .getByRole('table', { name: table })
    .first()
    .locator(`tbody tr > :nth-child(${number})`)
    .evaluateAll((cells) => cells.map((cell) => cell.textContent?.replace(/\D/g, '')))

test('what a club promises for its places is what they bring, on every screen', async ({
  browser,
  request,
}) => {
  const { read, write } = await signInToBackend(request)
  const mark = Date.now()
  const name = `Вечер с призами ${mark}`
  const [club] = await read('clans?select=id&name=eq.Полночь')
  const [{ id }] = await write('tournaments', {
    name,
    clan_id: club.id,
    start_time: new Date().toISOString(),
    status: 'running',
    participation_fee: 1005,
    max_players: 0,
    starting_chips: 10_000,
  })
  const p_people = Array.from({ length: 10 }, (_, index) => ({ name: `Призёр ${mark}-${index}` }))
  await write('rpc/register_players', { p_tournament_id: id, p_people })
  const entries: { id: string }[] = await read(`tournament_registrations?select=id&tournament_id=eq.${id}`)
  const p_changes = entries.map((entry, index) => ({
    id: entry.id,
    seen: { status: 'registered' },
    changes: { status: 'playing', chips: 1000 * (index + 1) },
  }))
  await write('rpc/change_entries', { p_tournament_id: id, p_changes })

  const page = await openClubScreen(browser, 'owner@tavrello.local', name)
  await openTab(page, 'Призы')
  await press(page, 'Добавить призовое место')
  await press(page, 'Редактировать %')
  await page.getByLabel('Процент, 1 место').fill('41.5')
  await expect(page.getByText('101.5%')).toBeVisible()
  await page.getByLabel('Процент, 4 место').fill('12.5')
  await press(page, 'Сохранить структуру')
  await expect(page.getByText('4 призовых места')).toBeVisible()
  expect(await column(page, 'Распределение RPS баллов', 3)).toEqual(['415', '270', '190', '125'])

  await openTab(page, 'Охота')
  await press(page, 'Добавить цель')
  await page.getByPlaceholder('Поиск игрока...').fill(`${mark}-3`)
  await press(page, `Призёр ${mark}-3`)
  await press(page, '200')
  await page.getByRole('dialog').getByRole('button', { name: 'Назначить цель' }).click()
  await expect(page.getByText('Активные цели (1)')).toBeVisible()

  await openTab(page, 'Блайнды')
  await press(page, 'Live Express')
  await press(page, 'Сохранить структуру')
  await expect(page.getByText('Структура блайндов сохранена')).toBeVisible()

  await openTab(page, 'Обзор')
  await press(page, 'Завершить')
  await page.getByRole('dialog').getByRole('button', { name: 'Завершить' }).click()
  await expect(page.getByText('Турнир завершён!')).toBeVisible()
  await openTab(page, 'Результаты')
  await expect(page.getByText('10 финишировавших из 10 участников')).toBeVisible()
  const results = page.getByRole('table', { name: 'Результаты турнира' }).first()
  await expect(results.getByRole('row')).toHaveCount(5)
  expect(await column(page, 'Результаты турнира', 6)).toEqual(['415', '270', '190', '125'])
  await results.getByRole('row').nth(1).getByRole('button').click()
  await expect(page.getByRole('dialog').getByText(/^41,5% от фонда в 1.000 RPS$/)).toBeVisible()

  const platform = await openDirectorWindow(browser, id)
  await platform.goto('/vovivudu?tab=results')
  await expect(platform.getByRole('table', { name: 'Результаты турнира' })).toBeVisible()
  expect(await column(platform, 'Результаты турнира', 5)).toEqual(['415', '270', '190', '125'])
})
