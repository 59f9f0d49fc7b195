/*
 * Lets a colleague step in, by way of the backend, while a director on the page is halfway through
 * a decision. In the first test the decision was taken on a state that no longer holds, and it
 * must spare the changed entry. In the second the decision still holds, and must count as of the
 * moment it was begun. Each time the page opens its question or field first, the backend call
 * follows, and then the director confirms.
 */
import { addTournament, confirmEntries, signInToBackend } from '../backend.ts'
import { openClubTournament, openSection, rowOf } from '../director.ts'
import { expect, test } from '../test.ts'

test('what a director has begun to decide holds for nobody whom a colleague has changed meanwhile', async ({
  browser,
  request,
}) => {
  const backend = await signInToBackend(request)
  const { read, write } = backend
  const mark = Date.now()
  const name = `Вдвоём ${mark}`
  const { id } = await addTournament(backend, name, {
    status: 'running',
    tournament_format: 'rebuy',
    starting_chips: 3000,
    additional_chips: 80_000,
    additional_level: 1,
  })
  const bring = (...names: string[]) => {
    const p_people = names.map((person) => ({ name: `${person} ${mark}` }))
    return write('rpc/register_players', { p_tournament_id: id, p_people })
  }
  // Sorted by entry time, so Anna, who was brought in first, is also first in the results compared
  // below.
  const readEntries = (): Promise<{ id: string; status: string; chips: number }[]> =>
    read(`tournament_registrations?tournament_id=eq.${id}&order=created_at`)
  // Plays the colleague. The change goes past the page under test; gained is the number of chips
  // that come with it, 0 unless chips are sold.
  const change = (entry: { id: string } | undefined, changes: object, gained = 0) =>
    write('rpc/change_entries', {
      p_tournament_id: id,
      p_changes: [{ id: entry?.id, seen: {}, changes, gained }],
    })
  await bring('Анна')
  // Confirmed before the other two are brought in, so Anna plays while they still wait under
  // registration.
  await confirmEntries(backend, id)
  await bring('Борис', 'Вера')
  const [anna, boris] = await readEntries()
  const page = await openClubTournament(browser, 'director@tavrello.local', name)
  await openSection(page, 'Игроки')

  // He calls the names of those who haven't come, and one of them is let in at the door.
  await page.getByRole('tab', { name: 'Регистрация (2)' }).click()
  await page.getByText('Выбрать всех').click()
  await page.getByRole('button', { name: 'Удалить', exact: true }).first().click()
  const question = page.getByRole('dialog', { name: 'Удалить 2 регистрации?' })
  await expect(question).toBeVisible()
  await change(boris, { status: 'playing' })
  await question.getByRole('button', { name: 'Удалить' }).click()
  await expect(page.getByText(`Другой директор успел раньше: Борис ${mark}`)).toBeVisible()
  // Two rows are left: Anna, and Boris, who was let in. Vera, whom nobody had changed, has been
  // deleted as asked.
  expect(await readEntries()).toMatchObject([{ status: 'playing' }, { status: 'playing' }])

  // He counts a stack, and the desk sells its owner more chips.
  await page.getByRole('tab', { name: 'Активные (2)' }).click()
  const row = rowOf(page, `Анна ${mark}`)
  await row.getByTitle('Изменить стек').click()
  await row.getByRole('textbox', { name: 'Стек' }).fill('3100')
  await change(anna, { additional_sets: 1 }, 80_000)
  // The page must have heard of the sale before Enter is pressed, while the typed 3100 still
  // stands in the field.
  await expect(row).toContainText('RE + ADD 1')
  await page.keyboard.press('Enter')
  await expect(page.getByText('Входы игрока уже изменил другой директор')).toBeVisible()
  // 3000 to start with and 80 000 bought make 83 000. Had the typed stack been taken, 3100 would
  // stand here and the purchase would be lost. The empty object accepts whatever Boris has.
  expect(await readEntries()).toMatchObject([{ chips: 83_000 }, {}])
})

test('who has knocked a player out, and his place, hold for the moment in which he was excluded', async ({
  browser,
  request,
}) => {
  const backend = await signInToBackend(request)
  const { read, write } = backend
  const mark = Date.now()
  const name = `Нокаут вдвоём ${mark}`
  const { id } = await addTournament(backend, name, { status: 'running', tournament_format: 'knockout' })
  const p_people = ['Анна', 'Борис', 'Вера', 'Глеб'].map((person) => ({ name: `${person} ${mark}` }))
  await write('rpc/register_players', { p_tournament_id: id, p_people })
  const [anna, , vera] = await confirmEntries(backend, id)
  const page = await openClubTournament(browser, 'director@tavrello.local', name)
  await openSection(page, 'Игроки')
  await page.getByRole('tab', { name: 'Активные (4)' }).click()
  await rowOf(page, `Борис ${mark}`).getByRole('button', { name: 'Исключить' }).click()
  await page.getByPlaceholder('Выберите игрока...').fill(`Анна ${mark}`)
  await page.getByRole('option', { name: `Анна ${mark}` }).click()

  // While the question stands there, a colleague excludes the next one: just her who has done it.
  const next = { p_player_id: anna?.player_id, p_knocker_id: vera?.player_id }
  await write('rpc/eliminate_player', { p_tournament_id: id, ...next })
  // An open dialog hides the rest of the page from lookups by role, so the tab behind it is found
  // only with includeHidden.
  await expect(page.getByRole('tab', { name: 'Активные (3)', includeHidden: true })).toBeVisible()
  await page.getByRole('button', { name: '🥊 Подтвердить нокаут' }).click()
  await expect(page.getByText(`начислен: Анна ${mark}`)).toBeVisible()
  const places = await read(
    `tournament_registrations?tournament_id=eq.${id}&order=created_at&select=position`,
  )
  // Boris is 4th, because four were playing when his exclusion was begun, and Anna 3rd, although
  // hers reached the backend first.
  expect(places.slice(0, 2)).toEqual([{ position: 3 }, { position: 4 }])
})
