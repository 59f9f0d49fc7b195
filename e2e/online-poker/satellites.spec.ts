import { publishTournament, signInToBackend } from '../backend.ts'
import { type Browser, expect, PHONE, test } from '../test.ts'

/** Somebody whom nobody knows gives a name in the lobby. */
async function comeAsGuest(browser: Browser, name: string, options = {}) {
  const page = await browser.newPage(options)
  await page.goto('/online-poker')
  await page.getByLabel('Ваше имя').fill(name)
  await page.getByRole('button', { name: 'Начать играть' }).click()
  await expect(page.getByRole('link', { name }).first()).toBeVisible()
  return page
}

test('guests enter a free satellite, are seated and dealt, and the ticket that one wins pays for a live entry', async ({
  browser,
  request,
}) => {
  const backend = await signInToBackend(request)
  const name = `Сателлит ${Date.now()}`
  const live = `Живой ${name}`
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
  await desk.getByRole('article', { name }).getByRole('button', { name: 'Играть' }).click()
  await expect(phone.getByRole('article', { name }).getByText('2/2')).toBeVisible()

  await backend.write('rpc/start_online_tournament_with_seating', { p_tournament_id: id })
  // Otherwise it may be over before a slow phone has opened the table.
  await backend.write('rpc/steer_online_tournament', { p_tournament_id: id, p_action: 'pause' })
  await phone.getByRole('button', { name: 'Войти за стол' }).first().click()
  await expect(phone).toHaveURL(/\/table\//)
  await expect(phone.getByText(`Сосед ${name}`).first()).toBeVisible()
  await backend.write('rpc/steer_online_tournament', { p_tournament_id: id, p_action: 'resume' })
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
  expect(
    await backend.read(
      `tournament_registrations?select=id,tournaments!inner(name)&tournaments.name=eq.${encodeURIComponent(live)}`,
    ),
  ).toHaveLength(1)
})
