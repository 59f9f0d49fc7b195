/*
 * Lets two people change the same tournament at once, one in the page and a colleague through the
 * backend. In the first test saves are slowed down, so that typing overlaps with them and a
 * half-typed value meets a change from outside. In the second a question about the fee stands open
 * while the start is moved. In both, a save may change only what its author touched.
 */
import { addTournament, signInToBackend, writeLevels } from '../backend.ts'
import { openClubTournament, openSection } from '../director.ts'
import { expect, type Page, test } from '../test.ts'

const press = (page: Page, name: string | RegExp) =>
  page.getByRole('button', { name, exact: true }).first().click()

test('levels of a running tournament are typed on while they are stored, and its clock keeps its level', async ({
  browser,
  request,
}) => {
  const backend = await signInToBackend(request)
  const name = `Дальше ${Date.now()}`
  // The tournament is paused, so its clock can't change the level, and a move from 3 to 4 can only
  // come from the inserted row.
  const { id } = await addTournament(backend, name, { status: 'paused', current_level: 3 })
  await writeLevels(backend.write, id, 5)
  const page = await openClubTournament(browser, 'owner@tavrello.local', name)
  await openSection(page, 'Блайнды')
  // Each save is held for a second and a half, long enough for the next field to be typed while it
  // is under way.
  await page.route('**/rpc/replace_blind_levels', async (route) => {
    await new Promise((sent) => setTimeout(sent, 1500))
    await route.continue()
  })
  const field = (label: string) => page.getByRole('textbox', { name: label, exact: true })
  await press(page, 'Вставить уровень после: уровень 1')
  await field('SB, уровень 5').fill('1100')
  await page.keyboard.press('Enter')
  await field('SB, уровень 6').fill('2200')
  await page.keyboard.press('Enter')
  // No Enter follows here, so the 50 is still a draft and has to survive the answers to the
  // earlier saves.
  await field('Анте, уровень 6').fill('50')
  await expect(async () => {
    const [tournament] = await backend.read(
      `tournaments?id=eq.${id}&select=current_level,blind_levels(small_blind)&blind_levels.order=level`,
    )
    // The new level with 150 goes between 100 and 200 and moves the later ones down by one. The
    // level being played therefore becomes 4, while the typed 1100 and 2200 stand in rows 5 and 6.
    expect(tournament).toEqual({
      current_level: 4,
      blind_levels: [100, 150, 200, 400, 1100, 2200].map((small_blind) => ({ small_blind })),
    })
  }).toPass()
  await expect(field('Анте, уровень 6')).toHaveValue('50')

  const levels = await backend.read(`blind_levels?tournament_id=eq.${id}&order=level`)
  // The colleague changes the first row alone. Storing the draft afterwards must keep his 250.
  await backend.write('rpc/replace_blind_levels', {
    p_tournament_id: id,
    p_levels: levels.map((row: object, at: number) => (at ? row : { ...row, big_blind: 250 })),
  })
  await expect(field('BB, уровень 1')).toHaveValue('250')
  await field('Анте, уровень 6').press('Enter')
  const both = () =>
    backend.read(`blind_levels?tournament_id=eq.${id}&level=in.(1,6)&order=level&select=big_blind,ante`)
  await expect.poll(both).toMatchObject([{ big_blind: 250 }, { ante: 50 }])
  await expect(page.getByText(/изменил/)).toBeHidden()
})

test('a question that stands open in the editor undoes nothing that a colleague saves, and its answer can be taken back', async ({
  browser,
  request,
}) => {
  const backend = await signInToBackend(request)
  const { read, write, change } = backend
  const name = `Цена ${Date.now()}`
  const start = (hour: number) => `2031-05-01T${hour}:00:00+03:00`
  const { id } = await addTournament(backend, name, { participation_fee: 1000, start_time: start(16) })
  // With a single entry the entry money equals one fee, which shows whether the new price reached
  // those already registered.
  await write('rpc/register_players', { p_tournament_id: id, p_people: [{ name }] })
  const stored = async () => {
    const [{ entry_money }] = await read(`tournament_counts?tournament_id=eq.${id}`)
    const [{ start_time, participation_fee }] = await read(`tournaments?id=eq.${id}`)
    return [start_time, participation_fee, entry_money]
  }
  const page = await openClubTournament(browser, 'owner@tavrello.local', name)
  await press(page, 'К турнирам клуба')
  await page
    .getByRole('article', { name })
    .getByRole('button', { name: /^Действия/ })
    .click()
  await page.getByRole('menuitem', { name: 'Редактировать' }).click()
  await page.getByLabel('Организационный взнос').fill('1500')
  await page.getByRole('dialog').getByRole('button', { name: 'Сохранить' }).click()
  await expect(page.getByText('Для кого новая цена?')).toBeVisible()
  // The start moves an hour earlier behind the open question. Neither the answer nor taking it
  // back may restore 16:00.
  await change(`tournaments?id=eq.${id}`, { start_time: start(15) })
  await press(page, 'Для всех')
  await expect.poll(stored).toEqual([start(15), 1500, 1500])
  await press(page, /^Вернуть/)
  await expect.poll(stored).toEqual([start(15), 1000, 1000])
})
