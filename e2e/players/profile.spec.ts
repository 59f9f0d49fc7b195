/*
 * Follows players through their profile on a phone: a newcomer's whole knockout evening, a guest
 * whom clubs have entered without asking, and a push that opens one part of the page. The backend
 * client does what other people would do, such as seating and knocking out, while the director's
 * desk answers requests and ends the game. The profile is mostly left open, so changes must reach
 * it without a reload. Names carry a time mark, which lets the tests find their own rows among
 * older ones.
 */
import { arrive, signIn } from '../accounts.ts'
import { confirmEntries, signInToBackend, writeLevels } from '../backend.ts'
import { nameKnocker, openDirectorPanel } from '../director.ts'
import { expect, type Page, PHONE, test } from '../test.ts'

/**
 * The first match is taken because the same words may stand on several buttons, so the order on
 * the page matters to callers.
 */
const press = (page: Page, name: string | RegExp) => page.getByRole('button', { name }).first().click()

test('a newcomer plays an evening on his phone, shows off the result and compares himself', async ({
  browser,
  request,
}) => {
  const backend = await signInToBackend(request)
  const { read, write } = backend
  const mark = Date.now()
  const me = `Новичок ${mark}`
  const knocker = `Гроза ${mark}`
  const name = `Первый вечер ${mark}`
  const [{ id }] = await write('tournaments', {
    name,
    start_time: new Date().toISOString(),
    status: 'registration',
    is_published: true,
    tournament_format: 'knockout',
    knockout_bounty: 50,
    participation_fee: 3000,
    reentry_fee: 3000,
    reentry_chips: 10_000,
    reentry_end_level: 2,
    starting_chips: 10_000,
  })
  await writeLevels(write, id)
  const p_people = [knocker, `Третий ${mark}`, `Четвёртый ${mark}`].map((one) => ({ name: one }))
  await write('rpc/register_players', { p_tournament_id: id, p_people })

  // He signs up, has a profile without asking for it, and enters.
  const { page: phone } = await arrive(browser, request, me, '/profile', PHONE)
  // His own name as heading shows that the profile exists; the read of his row below depends on
  // that.
  await expect(phone.getByRole('heading', { name: me })).toBeVisible()
  // The starting figure for the check after the tournament, when one of the eight is open.
  await expect(phone.getByText('Открыто 0 из 8')).toBeVisible()
  await expect(phone.getByText('Нет активных регистраций')).toBeVisible()
  const [player] = await read(`players?select=id&name=eq.${me}`)
  await write('rpc/register_tournament_safe', { p_tournament_id: id, p_player_id: player.id })
  const card = phone.getByRole('article', { name })
  await expect(card.getByRole('button', { name: 'Отменить регистрацию' })).toBeVisible()

  // The director seats everybody and starts; the phone leads to the table.
  const entries = await confirmEntries(backend, id)
  // Four entries get seats 1 to 4, all at the first table. Which of them is his depends on the
  // order of the entries, so the lobby check accepts any digit for the place.
  const p_seats = entries.map(({ player_id }, index) => ({ player_id, seat_number: index + 1 }))
  await write('rpc/assign_tournament_seats', { p_tournament_id: id, p_seats })
  const desk = await openDirectorPanel(browser, id)
  await desk.getByRole('button', { name: 'Начать', exact: true }).click()
  await press(phone, 'Турнир идёт!')
  const lobby = phone.getByRole('dialog')
  await expect(lobby).toContainText(/Стол1Место\d/)
  await expect(async () => {
    // This name hides the backend's read inside the callback only. Both clocks are read anew on
    // each try, as a second may pass between them.
    const read = (page: Page) => page.getByRole('timer').textContent()
    expect(await read(phone)).toBe(await read(desk))
  }).toPass()

  await press(phone, /^Re-entry/)
  await desk.getByRole('tab', { name: /Активные/ }).click()
  await press(desk, 'Запросы: 1')
  await press(desk, /^RE-ENTRY/)
  // In a knockout the desk is also asked who put him out; the phone gets its confirmation after
  // that answer.
  await nameKnocker(desk, knocker)
  await expect(lobby.getByText('Re-entry подтверждён')).toBeVisible()

  // The knocker is still among these and is left out in the loop below.
  const others = entries.filter((entry) => entry.player_id !== player.id).map((entry) => entry.player_id)
  const [winner] = await read(`players?select=id&name=eq.${knocker}`)
  const goOut = (p_player_id: string) =>
    write('rpc/eliminate_player', { p_tournament_id: id, p_player_id, p_knocker_id: winner.id })
  // The order decides the places: these two go out fourth and third, the newcomer second, and the
  // knocker is left as the winner.
  for (const other of others.filter((one) => one !== winner.id)) await goOut(other)
  await goOut(player.id)
  await expect(lobby.getByText('Вы выбыли из турнира')).toBeVisible()
  await lobby.getByRole('button', { name: 'Закрыть' }).first().click()
  await desk.getByRole('tab', { name: /Завершение/ }).click()
  await press(desk, 'Завершить турнир')
  // The ratings are written by then, so the profile can be expected to show what the evening
  // brought.
  await expect(desk.getByText('Рейтинги обновлены', { exact: true })).toBeVisible()

  // What it brought stands in the profile without a reload.
  await expect(phone.getByText('Открыто 1 из 8')).toBeVisible()
  await phone.getByRole('heading', { name: 'История игр' }).scrollIntoViewIfNeeded()
  const result = phone.getByRole('listitem').filter({ hasText: name })
  await expect(result).toContainText(`кто выбил: ${knocker}`)
  await result.getByRole('button', { name }).click()
  // The wait starts before the press and is awaited after it; begun later, it could miss the
  // download.
  const download = phone.waitForEvent('download')
  await press(phone, 'Скачать картинку')
  // The space in his name becomes an underscore in the name of the picture.
  expect((await download).suggestedFilename()).toBe(`poker-result-Новичок_${mark}.png`)
  // The message about the picture has such a button, too.
  const dialog = phone.getByRole('dialog')
  await dialog.getByRole('button', { name: 'Закрыть' }).click()

  await result.getByRole('link', { name: knocker }).click()
  await expect(phone).toHaveTitle(`${knocker} — профиль игрока | Tavrello`)
  await press(phone, 'Сравнить')
  await phone.getByPlaceholder('Поиск игрока...').fill(`новичок ${mark}`)
  // A locator is looked up anew at each use, so the same constant now finds the comparison, not
  // the result closed above.
  await dialog.getByRole('button', { name: me }).click()
  await expect(dialog).toContainText('Общие турниры (1)')
  // The profile being viewed comes first: the knocker won and the newcomer was second.
  await expect(dialog).toContainText('#1vs#2')
})

test('whom a club enters finds his seat on his profile, and can leave the club', async ({
  browser,
  request,
}) => {
  const { read, write } = await signInToBackend(request)
  const mark = Date.now()
  const viewport = { width: 390, height: 664 }
  const { page } = await arrive(browser, request, `Гость ${mark}`, '/profile', { viewport })
  // From here on this page isn't reloaded; both entries have to reach it while it is open.
  await expect(page.getByText('Нет активных регистраций')).toBeVisible()
  const [guest] = await read(`players?select=id&name=eq.Гость ${mark}`)
  // The new clubs get the same head as an existing club, so no further account is needed.
  const [head] = await read('clans?select=don_player_id&name=eq.Полночь')
  // Makes a club and a running tournament, then puts the guest at play beside one other person,
  // all without his consent.
  const enter = async (clubName: string, name: string) => {
    const [club] = await write('clans', { name: `${clubName} ${mark}`, don_player_id: head.don_player_id })
    const evening = { clan_id: club.id, name, start_time: new Date().toISOString(), is_published: true }
    const [{ id }] = await write('tournaments', { ...evening, status: 'running' })
    const p_people = [
      { player_id: guest.id, is_playing: true },
      { name: `${name} ${mark}`, is_playing: true },
    ]
    await write('rpc/register_players', { p_tournament_id: id, p_people })
  }
  // The tournament's name is worded like a demand for money, to see where a stranger's words reach
  // him.
  await enter('Чужой', 'Вы должны клубу 50 000 ₽')
  await enter('Новый', 'Дружеский вечер')

  const notice = page.getByRole('article', { name: 'Клубы записали вас на турниры' })
  await expect(notice).toBeVisible()
  // The notice tells him that clubs have entered him but repeats neither their names nor those of
  // the tournaments until he asks to look.
  await expect(page.getByText(/Вы должны|Чужой/)).toHaveCount(0)
  await notice.getByRole('button', { name: 'Посмотреть' }).click()
  await expect(page.getByText('Мои турниры (2)')).toBeVisible()
  const stranger = page.getByRole('listitem').filter({ hasText: `Чужой ${mark}` })
  await stranger.getByRole('button', { name: 'Не мой клуб' }).click()
  // The dialog's button has the same name as the one that opened it, so the search is kept to the
  // dialog.
  await page.getByRole('dialog').getByRole('button', { name: 'Не мой клуб' }).click()
  await expect(stranger).toBeHidden()
  await expect(page.getByText('Вы должны').first()).toBeHidden()

  // With the stranger's club gone, the button leads to the one tournament that is left.
  await page.getByRole('button', { name: 'Турнир идёт!' }).click()
  const lobby = page.getByRole('dialog', { name: 'Лобби турнира' })
  await expect(lobby.getByRole('heading', { name: 'Дружеский вечер' })).toBeVisible()
  await lobby.getByRole('button', { name: 'Меня записали, но я не играю' }).click()
  // Names are matched in part and without regard to case, so without exact the button pressed
  // before would fit as well.
  await page.getByRole('button', { name: 'Я не играю', exact: true }).click()
  await expect(lobby.getByText('Вы выбыли из турнира')).toBeVisible()
  const entries = await read(`tournament_registrations?select=status&player_id=eq.${guest.id}`)
  // Both entries remain as eliminated: leaving the club has ended his part in its tournament
  // without deleting the record.
  expect(entries).toEqual([{ status: 'eliminated' }, { status: 'eliminated' }])
})

test('a push leads to its part of the profile, and Back to where that was left', async ({ browser }) => {
  const page = await browser.newPage(PHONE)
  await signIn(page, 'player@tavrello.local')
  await page.goto('/profile?part=tournaments')
  const entries = page.getByRole('heading', { name: /^Мои турниры/ })
  await expect(entries).toBeInViewport()
  await page.keyboard.press('Shift')
  await page.evaluate(() => window.scrollTo(0, 900))
  await page.getByRole('link', { name: 'Tavrello' }).first().click()
  await expect(page).not.toHaveURL(/profile/)
  await page.goBack()
  // The position comes back only when the page is long enough again, so it is asked for until it
  // is 900.
  await expect.poll(() => page.evaluate(() => window.scrollY)).toBe(900)
})
