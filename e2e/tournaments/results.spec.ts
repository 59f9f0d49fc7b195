/*
 * Follows one set of prize shares from the club's settings through the finish to the club's and
 * the platform's tables of results. The club owner edits the shares, sets a target and a blind
 * structure and ends the tournament, and the same four amounts must come up in each table. Columns
 * are compared by their digits alone, so signs and spacing may differ between the screens.
 */
import { addTournament, confirmEntries, signInToBackend } from '../backend.ts'
import { openClubTournament, openDirectorPanel, openSection } from '../director.ts'
import { expect, type Page, test } from '../test.ts'

const press = (page: Page, name: string | RegExp) => page.getByRole('button', { name }).first().click()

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
  const backend = await signInToBackend(request)
  const mark = Date.now()
  const name = `Вечер с призами ${mark}`
  // Ten fees of 1005 make 10 050, yet the fund comes to an even 1000 RPS, so the amounts below
  // also depend on the rounding.
  const { id } = await addTournament(backend, name, {
    status: 'running',
    participation_fee: 1005,
    max_players: 0,
  })
  const p_people = Array.from({ length: 10 }, (_, index) => ({ name: `Призёр ${mark}-${index}` }))
  await backend.write('rpc/register_players', { p_tournament_id: id, p_people })
  // Stacks from 1000 to 10 000, no two alike, leave no doubt about who finishes where.
  const stacks = p_people.map((_, index) => 1000 * (index + 1))
  await confirmEntries(backend, id, stacks)

  const page = await openClubTournament(browser, 'owner@tavrello.local', name)
  await openSection(page, 'Призы')
  await press(page, 'Добавить призовое место')
  await press(page, 'Редактировать %')
  await page.getByLabel('Процент, 1 место').fill('41.5')
  await press(page, 'Сохранить структуру')
  // With 41.5 for the first place the four shares exceed the whole by 1.5. Cancelling saves
  // nothing and leaves the fields open, so the fourth share can be lowered to make up for it.
  const question = page.getByRole('dialog', { name: 'Места получают вместе 101.5%. Сохранить?' })
  await question.getByRole('button', { name: 'Отмена' }).click()
  await page.getByLabel('Процент, 4 место').fill('12.5')
  await press(page, 'Сохранить структуру')
  await expect(page.getByText('4 призовых места')).toBeVisible()
  // The shares 41.5, 27, 19 and 12.5 add up to 100, and of 1000 RPS they bring exactly these
  // amounts.
  expect(await column(page, 'Распределение RPS баллов', 3)).toEqual(['415', '270', '190', '125'])

  await openSection(page, 'Охота')
  await press(page, 'Добавить цель')
  // This player holds 4000, the seventh stack of ten, and so takes none of the four prizes.
  await page.getByPlaceholder('Поиск игрока...').fill(`${mark}-3`)
  await press(page, `Призёр ${mark}-3`)
  await press(page, '200')
  await page.getByRole('dialog').getByRole('button', { name: 'Назначить цель' }).click()
  await expect(page.getByText('Активные цели (1)')).toBeVisible()

  await openSection(page, 'Блайнды')
  await press(page, 'Live Express')
  await press(page, 'Сохранить структуру')
  await expect(page.getByText('Структура блайндов сохранена')).toBeVisible()
  await expect(page.getByRole('heading', { name: 'Структура блайндов' })).toBeInViewport()

  // His fee would be shared by the others.
  const absent = `Не пришёл ${mark}`
  await backend.write('rpc/register_players', { p_tournament_id: id, p_people: [{ name: absent }] })
  await openSection(page, 'Обзор')
  // An eleventh fee raises the fund to 1100 as long as the absent one counts.
  await expect(page.getByRole('strong').filter({ hasText: '1 100 RPS' })).toBeVisible()
  await press(page, 'Завершить')
  // He was registered but not confirmed, and the question has him ticked beforehand. After the
  // finish ten of ten are counted and the fund is back at 1000.
  await expect(page.getByRole('dialog').getByRole('checkbox', { name: absent })).toBeChecked()
  await page.getByRole('dialog').getByRole('button', { name: 'Завершить' }).click()
  await expect(page.getByText('Турнир завершён!')).toBeVisible()
  await openSection(page, 'Результаты')
  await expect(page.getByText('10 финишировавших из 10 участников')).toBeVisible()
  const results = page.getByRole('table', { name: 'Результаты турнира' }).first()
  // A heading and four prize places; the six without a prize have no row here.
  await expect(results.getByRole('row')).toHaveCount(5)
  expect(await column(page, 'Результаты турнира', 6)).toEqual(['415', '270', '190', '125'])
  await results.getByRole('row').nth(1).getByRole('button').click()
  // The share has a decimal comma here, and any one character may separate the thousands.
  await expect(page.getByRole('dialog').getByText(/^41,5% от фонда в 1.000 RPS$/)).toBeVisible()

  const platform = await openDirectorPanel(browser, id)
  await platform.goto('/vovivudu?tab=results')
  await expect(platform.getByRole('table', { name: 'Результаты турнира' })).toBeVisible()
  // The platform's table has the amounts one column earlier than the club's.
  expect(await column(platform, 'Результаты турнира', 5)).toEqual(['415', '270', '190', '125'])
})
