/*
 * Lets one director end a tournament from a phone-sized window while a backend session changes the
 * same tournament behind him. The backend session first prepares a running tournament with three
 * entries, one of them already out, and then plays the other people. The steps share one open
 * question, and the notice a press gets depends on how often he was turned back since that
 * question opened, so they can't be reordered. Status and places are read from the backend at the
 * end.
 */
import { addTournament, confirmEntries, signInToBackend, writeLevels } from '../backend.ts'
import { openClubTournament } from '../director.ts'
import { expect, test } from '../test.ts'

test('a tournament ends as the director has agreed to, whatever others do while he is asked', async ({
  browser,
  request,
}) => {
  const backend = await signInToBackend(request)
  const { read, write } = backend
  const mark = Date.now()
  const name = `Финиш ${mark}`
  const { id } = await addTournament(backend, name, { max_players: 20 })
  await writeLevels(write, id)
  const [ann = '', boris = '', vera = '', gleb = ''] = ['Анна', 'Борис', 'Вера', 'Глеб'].map(
    (one) => `${one} ${mark}`,
  )
  const enter = (...names: string[]) =>
    write('rpc/register_players', { p_tournament_id: id, p_people: names.map((one) => ({ name: one })) })
  await enter(ann, boris, vera)
  const entries = await confirmEntries(backend, id, [5000, 10_000, 15_000])
  const [annEntry, borisEntry, veraEntry] = entries
  await write('rpc/start_tournament', { tournament_id_param: id })
  await write('rpc/eliminate_player', { p_tournament_id: id, p_player_id: veraEntry?.player_id })

  const hall = await openClubTournament(browser, 'director@tavrello.local', name, {
    viewport: { width: 390, height: 664 },
  })
  const question = hall.getByRole('dialog', { name: 'Завершить турнир?' })
  const end = question.getByRole('button', { name: 'Завершить' })
  const ask = () => hall.getByRole('button', { name: 'Завершить' }).first().click()
  /** Answers the question after somebody else has done something, and is asked again. */
  async function endAfter(deed: () => Promise<unknown>, notice = 'Турнир изменился, пока вы решали') {
    // The deed is awaited first, so the server has already changed when he presses; the other way
    // round the tournament would simply end.
    await deed()
    await end.click()
    await expect(question).toContainText(notice)
  }
  const countBoris = (chips: number) =>
    write('rpc/change_entries', {
      p_tournament_id: id,
      p_changes: [{ id: borisEntry?.id, seen: {}, changes: { chips } }],
    })

  await ask()
  await expect(question).toContainText('Ещё в игре 2 игрока')
  // The field regroups the figure, so the checks below accept any single character between 12 and
  // 000.
  await question.getByLabel(`Стек: ${ann}`).fill('12 000')
  const p_payouts = [{ place: 1, percentage: 100 }]
  await endAfter(() => write('rpc/replace_tournament_payouts', { p_tournament_id: id, p_payouts }))
  // What he has counted isn't lost where nobody else has counted, though somebody comes back.
  await expect(question.getByLabel(`Стек: ${ann}`)).toHaveValue(/^12.000$/)
  await endAfter(
    () => write('rpc/restore_player', { p_tournament_id: id, p_player_id: veraEntry?.player_id }),
    'Турнир всё ещё меняют другие',
  )
  await expect(question).toContainText('3 игрока')
  await expect(question.getByLabel(`Стек: ${ann}`)).toHaveValue(/^12.000$/)

  // Cancelling and asking anew brings back the first, milder notice for each deed. Gleb must be
  // named though he is only registered, and with Ann out three players become two.
  const deeds: [deed: () => Promise<unknown>, shown: string][] = [
    [() => enter(gleb), gleb],
    [
      () => write('rpc/eliminate_player', { p_tournament_id: id, p_player_id: annEntry?.player_id }),
      '2 игрока',
    ],
  ]
  for (const [deed, shown] of deeds) {
    await question.getByRole('button', { name: 'Отмена' }).click()
    await ask()
    await endAfter(deed)
    await expect(question).toContainText(shown)
  }

  // Busy colleagues don't keep him from it for ever.
  await endAfter(() => countBoris(14_000), 'Турнир всё ещё меняют другие')
  const [{ status }] = await read(`tournaments?id=eq.${id}&select=status`)
  expect(status).toBe('running')
  // This change precedes the press as well, but two refusals in a row are the limit: the third
  // press of the same question goes through.
  await countBoris(14_500)
  await end.click()
  const results = hall.getByRole('region', { name: 'Итоги турнира' })
  await expect(results.getByText(vera)).toBeInViewport()
  const places = await read(
    `tournament_registrations?tournament_id=eq.${id}&select=final_position,player:players(name)&order=final_position`,
  )
  // Vera entered with 15 000 and stands above Boris's 14 500, while Ann went out before the end.
  // Gleb was never confirmed and has no row left.
  expect(places.map((one: { player: { name: string } }) => one.player.name)).toEqual([vera, boris, ann])
})
