/*
 * Follows people who come to the lobby without an account, and one who just watches. Guests give a
 * name, add an address when tickets or their player depend on it, and confirm it by the letter
 * that was sent. Tournaments are made and steered through the backend, so that the tests decide
 * when play starts, stops and ends. The satellite test joins most of this: two guests enter, play
 * one hand, and a ticket from it pays for a live tournament.
 */
import type { APIRequestContext } from '@playwright/test'
import { openLetter } from '../accounts.ts'
import { publishTournament, signInToBackend } from '../backend.ts'
import { type Browser, expect, type Page, PHONE, test } from '../test.ts'

/** Somebody whom nobody knows gives a name in the lobby. */
async function comeAsGuest(browser: Browser, name: string, options = {}) {
  // A fresh context has no session in it, which makes the visitor unknown. Two guests made this
  // way do not share one either.
  const page = await (await browser.newContext(options)).newPage()
  await page.goto('/online-poker')
  await page.getByLabel('Ваше имя').fill(name)
  await page.getByRole('button', { name: 'Начать играть' }).click()
  await expect(page.getByRole('link', { name }).first()).toBeVisible()
  return page
}

/** Tickets are for people who can be told apart. Once the letter is opened beside it, the page goes on by itself. */
async function addEmail(page: Page, request: APIRequestContext) {
  const email = `guest${Date.now()}@example.com`
  const dialog = page.getByRole('dialog', { name: 'Сначала добавьте email' })
  await dialog.getByLabel('Email').fill(email)
  await dialog.getByLabel('Пароль').fill('long-password')
  await dialog.getByRole('button', { name: 'Добавить email' }).click()
  await expect(dialog.getByText(`ушло на ${email}`)).toBeVisible()
  // The letter is opened in the same context, so both pages share the session and the waiting one
  // can notice that the address is confirmed.
  const letter = await page.context().newPage()
  await openLetter(letter, request, email)
  await expect(dialog).toBeHidden()
  await letter.close()
}

test('guests enter a free satellite once they add an address, are seated and dealt, and the ticket that one wins pays for a live entry', async ({
  browser,
  request,
}) => {
  const backend = await signInToBackend(request)
  const name = `Сателлит ${Date.now()}`
  const live = `Живой ${name}`
  // The live tournament has to be there before the ticket is spent, as it is what the ticket pays
  // for.
  await publishTournament(backend, live)
  // The blinds take both stacks, so that the first hand decides.
  const id = await backend.write('rpc/create_online_tournament', {
    p_tournament: {
      name,
      tournament_format: 'satellite',
      buy_in: 0,
      starting_chips: 100,
      max_players: 2,
      tickets_for_top: 2,
      registration_start: '2020-01-01',
      late_registration_enabled: false,
    },
    p_levels: [{ level: 1, small_blind: 100, big_blind: 200, duration: 600 }],
  })

  const phone = await comeAsGuest(browser, `Гость ${name}`, { ...PHONE, isMobile: true, hasTouch: true })
  const desk = await comeAsGuest(browser, `Сосед ${name}`)
  await phone.getByRole('article', { name }).getByRole('button', { name: 'Участвовать бесплатно' }).click()
  // The dialog came up in answer to the press above. When it closes, the entry goes on without a
  // second press, as the 2/2 below shows.
  await addEmail(phone, request)
  await desk.getByRole('article', { name }).getByRole('button', { name: 'Играть' }).click()
  await addEmail(desk, request)
  // Both entries have to be stored before the start, which seats those who are registered.
  await expect(phone.getByRole('article', { name }).getByText('2/2')).toBeVisible()

  await backend.write('rpc/start_online_tournament_with_seating', { p_tournament_id: id })
  // Otherwise it may be over before a slow phone has opened the table.
  await backend.write('rpc/steer_online_tournament', { p_tournament_id: id, p_action: 'pause' })
  await phone.getByRole('button', { name: 'Войти за стол' }).first().click()
  await expect(phone).toHaveURL(/\/table\//)
  await expect(phone.getByText(`Сосед ${name}`).first()).toBeVisible()
  await backend.write('rpc/steer_online_tournament', { p_tournament_id: id, p_action: 'resume' })
  // Blinds of 100/200 against stacks of 100 put both players all in as soon as the cards are
  // dealt.
  await expect(phone.getByText('Блайнды: 100/200').first()).toBeVisible()

  // Nobody has to be there for the end.
  await phone.goto('/online-poker?part=tickets')
  await phone.getByRole('button', { name: 'Записаться на турнир' }).click()
  await phone
    .getByRole('dialog')
    .getByRole('listitem')
    .filter({ hasText: live })
    .getByRole('button', { name: 'Записаться' })
    .click()
  await expect(phone.getByText('Вход использован!')).toBeVisible()
  // Asked of the backend, where the ticket has to have made exactly one entry in the live
  // tournament. The inner join keeps registrations of other tournaments out.
  expect(
    await backend.read(
      `tournament_registrations?select=id,tournaments!inner(name)&tournaments.name=eq.${encodeURIComponent(live)}`,
    ),
  ).toHaveLength(1)
})

test('a guest who signs out is asked first, and with an email he keeps his player', async ({
  browser,
  request,
}) => {
  const name = `Уходящий ${Date.now()}`
  const email = `leaving${Date.now()}@example.com`
  const page = await comeAsGuest(browser, name)
  // Used twice: the first time he chooses to stay and has to be signed in as before, the second
  // time he adds an email.
  const leave = () => page.getByRole('button', { name: 'Выйти', exact: true }).click()
  await leave()
  await page.getByRole('button', { name: 'Остаться' }).click()
  await expect(page.getByRole('link', { name }).first()).toBeVisible()
  await leave()
  const question = page.getByRole('dialog', { name: 'Выйти и потерять игрока?' })
  await question.getByLabel('Email').fill(email)
  await question.getByLabel('Пароль').fill('my-password')
  await question.getByRole('button', { name: 'Добавить email' }).click()
  await expect(question.getByText(`Откройте ссылку из письма, которое ушло на ${email}`)).toBeVisible()
  // The letter is opened in the page itself, which takes it away from the question. He is still
  // signed in afterwards, now with an email.
  await openLetter(page, request, email)
  // Now the player can be found again by his email, so he signs out from the menu and is not
  // asked.
  await page.getByRole('button', { name: `Профиль: ${name}` }).click()
  await page.getByRole('menuitem', { name: 'Выйти' }).click()
  await expect(page.getByRole('link', { name: 'Войти' }).first()).toBeVisible()
})

test('whoever watches a tournament is led on when everybody has left the table', async ({
  page,
  request,
}) => {
  const { read, write } = await signInToBackend(request)
  const id = await write('rpc/create_online_tournament', {
    p_tournament: { name: `Столы ${Date.now()}`, buy_in: 0, players_per_table: 2 },
    p_levels: [{ level: 1, small_blind: 10, big_blind: 20, duration: 600 }],
  })
  // Holds the tournament's id under the name that the calls below expect. The loop over the new
  // players has an id of its own, which hides the outer one there.
  const tournament = { p_tournament_id: id }
  // Four players at two seats a table give two full tables, so one is left to go to when the other
  // empties.
  const names = [1, 2, 3, 4].map((one) => ({ name: `Зритель ${one}`, bot_kind: 'test' }))
  for (const { id } of await write('players?select=id', names))
    await write('rpc/enter_online_tournament', { ...tournament, p_player_id: id })
  await write('rpc/start_online_tournament_with_seating', tournament)
  const [{ table_id: first }] = await read(
    `online_poker_tournament_participants?tournament_id=eq.${id}&select=table_id`,
  )
  await page.goto(`/table/${first}`)
  // Both players have to be seen before they are taken out, so that the page witnesses the table
  // closing and does not open an empty one.
  await expect(page.getByRole('article')).toHaveCount(2)
  // The seats are read once before the loop, so taking out the first player does not change who
  // comes next.
  for (const { player_id } of await read(`poker_table_players?table_id=eq.${first}&select=player_id`))
    await write('rpc/eliminate_online_tournament_player', { ...tournament, p_player_id: player_id })
  await expect(page.getByText('Этот стол закрылся')).toBeVisible()
  await expect(page).not.toHaveURL(new RegExp(first))
  // Two players again, and at another address: the watcher has been brought to the other table,
  // whose pair is still in.
  await expect(page.getByRole('article')).toHaveCount(2)
})
