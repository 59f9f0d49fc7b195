/*
 * Plays one tournament from two sides at once, the player's phone and the director's desk, and
 * checks that what happens on one shows on the other. The backend client first writes the
 * tournament, its levels and two seated entries; later it stands in for the pause and the
 * knockout, while requests and answers go through the pages. The steps build on each other: the
 * sum in the lobby grows with what is granted, and the last re-entry needs the knockout before it.
 */
import { signIn } from '../accounts.ts'
import { signInToBackend, writeLevels } from '../backend.ts'
import { openDirectorPanel } from '../director.ts'
import { expect, type Page, PHONE, test } from '../test.ts'

const press = (page: Page, name: string | RegExp) => page.getByRole('button', { name }).click()

/** The list of requests closes a moment after its last answer; what comes before that is shown in it at once. */
async function answerRequest(desk: Page, answer: string | RegExp) {
  // The number is part of the button's name, so a request must have arrived before this press goes
  // through.
  await press(desk, 'Запросы: 1')
  await press(desk, answer)
  // Without this wait the next step could meet a dialog that is still closing.
  await expect(desk.getByRole('dialog')).toBeHidden()
}
const readClock = (page: Page) => page.getByRole('timer').textContent()

test('a player follows his tournament on a phone, and the director answers what he asks for', async ({
  browser,
  request,
}) => {
  const { read, write } = await signInToBackend(request)
  const name = `Лобби ${Date.now()}`
  const [{ id: clan_id }] = await read('clans?name=eq.Полночь&select=id')
  const [{ id }] = await write('tournaments', {
    clan_id,
    name,
    start_time: new Date().toISOString(),
    status: 'registration',
    tournament_format: 'reentry-additional',
    participation_fee: 1000,
    reentry_fee: 1000,
    reentry_chips: 10_000,
    reentry_end_level: 2,
    starting_chips: 10_000,
    additional_fee: 500,
    additional_chips: 15_000,
    additional_level: 2,
  })
  await writeLevels(write, id)
  const [{ id: player }] = await read('players?name=eq.Павел Ривер&select=id')
  const [{ id: other }] = await read('players?name=eq.Дядя Миша&select=id')
  // Both entries are written as playing and already seated, so the test needs no registration or
  // seating at the desk.
  await write(
    'tournament_registrations',
    [player, other].map((player_id, index) => ({
      tournament_id: id,
      player_id,
      status: 'playing',
      chips: 10_000,
      seat_number: 14 + index,
    })),
  )

  const desk = await openDirectorPanel(browser, id)
  await desk.getByRole('button', { name: 'Начать', exact: true }).click()
  const phone = await browser.newPage(PHONE)
  await signIn(phone, 'player@tavrello.local')
  await phone.goto('/profile')
  const openLobby = () =>
    phone.getByRole('article', { name }).getByRole('button', { name: 'Лобби игрока' }).click()
  await openLobby()

  const lobby = phone.getByRole('dialog', { name: 'Лобби турнира' })
  // Seat numbers run on through the tables: with nine seats at a table, 14 is seat 5 of table 2,
  // as 14 - 9 = 5.
  await expect(lobby).toContainText(/Стол2Место5/)
  // The clocks are read one after the other and a second may pass in between, so the pair is read
  // again until both agree.
  await expect(async () => {
    expect(await readClock(phone)).toBe(await readClock(desk))
  }).toPass()

  // A pause is part of play, and the time to buy something.
  await write('rpc/pause_tournament', { tournament_id_param: id })
  await expect(lobby.getByText('Пауза')).toBeVisible()

  // The first request is granted, the second refused; both times a reload changes nothing.
  await press(phone, /^Re-entry/)
  await expect(lobby.getByText('Re-entry на рассмотрении')).toBeVisible()
  await phone.reload()
  await expect(lobby.getByText('Re-entry на рассмотрении')).toBeVisible()
  await desk.getByRole('tab', { name: /Активные/ }).click()
  await answerRequest(desk, /^RE-ENTRY/)
  await expect(lobby.getByText('Re-entry подтверждён')).toBeVisible()
  // The fee of 1000 and one re-entry of 1000.
  await expect(lobby.getByText('2 000 ₽')).toBeVisible()

  await press(phone, /^Доп. Набор/)
  await answerRequest(desk, 'Отклонить ДОП. НАБОР')
  await expect(lobby.getByText('Доп. набор отклонён')).toBeVisible()
  await phone.reload()
  await expect(lobby.getByText('Доп. набор отклонён')).toBeVisible()

  await write('rpc/eliminate_player', { p_tournament_id: id, p_player_id: player })
  await expect(lobby.getByText('Вы выбыли из турнира')).toBeVisible()
  // Two were playing, so whoever goes out first is second.
  await expect(lobby.getByText('2 место')).toBeVisible()

  // While re-entries are sold he finds his way back.
  await press(phone, 'Закрыть')
  await openLobby()
  await press(phone, /^Re-entry/)
  await answerRequest(desk, /^RE-ENTRY/)
  // The second re-entry makes it 2000 + 1000; the refused purchase of 500 has added nothing.
  await expect(lobby.getByText('3 000 ₽')).toBeVisible()
  await expect(lobby.getByText('Вы выбыли из турнира')).toBeHidden()
})
