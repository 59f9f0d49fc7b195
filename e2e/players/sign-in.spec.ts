/*
 * Follows people through the ways into an account: e-mail, phone code and Telegram, with password
 * recovery, a changed number, joined accounts and a disputed change of address. The browser acts
 * as the person, while letters and SMS codes are fetched through the request fixture and fed back
 * into the page. Where several ways lead to one account, the roads end by checking the profile or
 * by counting player rows, since a second row would mean that a way in had made a new player.
 * Windows opened through the browser have a context of their own and so share no session with the
 * first one.
 */
import { readSettings } from '../../backend/server/settings.ts'
import { arrive, openLetter, readMessage, signUp, submitSignIn, submitSignUp } from '../accounts.ts'
import { publishTournament, signInToBackend } from '../backend.ts'
import { type APIRequestContext, expect, type Page, PHONE, test } from '../test.ts'

const { backendAnonKey: apikey } = readSettings()

/**
 * Polls until exactly one row bears this name, so a player who is created a moment late still
 * passes, while none or two fail once the poll runs out. The request carries the anonymous key and
 * no session, so it counts what a visitor may read.
 */
async function expectOnePlayer(request: APIRequestContext, name: string) {
  const params = { select: 'id', name: `eq.${name}` }
  const count = async () =>
    (await (await request.get('/rest/v1/players', { headers: { apikey }, params })).json()).length
  await expect.poll(count).toBe(1)
}

/** Whoever is signed in can leave; then the sign-in page is open again. */
async function signOut(page: Page) {
  // The sign-in must have settled first: going to another page while the address still shows auth
  // or a # could cut it short, and there would be no «Выйти» to press.
  await expect(page).not.toHaveURL(/auth|#/)
  await page.goto('/terms')
  await page.getByRole('button', { name: 'Выйти' }).click()
  await page.getByRole('link', { name: 'Войти' }).click()
}

/** Whoever has forgotten his password follows the link to a new one. */
async function openPasswordLetter(page: Page, request: APIRequestContext, email: string) {
  // Begins on the sign-in page, so a caller who is signed in has to go through signOut first. It
  // ends wherever the letter's link leads, and the caller fills in the new password there.
  await page.getByRole('button', { name: 'Забыли пароль?' }).click()
  // Until then «Email» is the field that is just going away.
  await expect(page.getByRole('button', { name: 'Отправить ссылку' })).toBeVisible()
  await page.getByLabel('Email').fill(email)
  await page.getByRole('button', { name: 'Отправить ссылку' }).click()
  await expect(page.getByText('Письмо отправлено')).toBeVisible()
  await openLetter(page, request, email)
}

test('an e-mail account is confirmed, gets a new password and keeps its one player', async ({
  page,
  request,
}) => {
  const name = `Почта ${Date.now()}`
  const email = `player${Date.now()}@example.com`
  // Types the password alone, so the address must already stand in the form: after signUp it does,
  // and after a later signOut the test fills it in again.
  const enter = async (password: string) => {
    await page.getByLabel('Пароль').fill(password)
    await page.getByRole('button', { name: 'Войти', exact: true }).click()
  }

  await signUp(page, name, email, 'first-password')
  await enter('first-password')
  // The password is right here, so the refusal comes from the unconfirmed address alone.
  await expect(page.getByText('Email не подтверждён. Проверьте почту.')).toBeVisible()

  await openLetter(page, request, email)
  // Nobody typed a password after the letter was opened, yet there is a session to leave: the link
  // itself signs in.
  await signOut(page)
  await expectOnePlayer(request, name)

  await openPasswordLetter(page, request, email)
  // The second argument defaults to the first, so a single call can mistype the repetition while
  // the others send a matching pair.
  const save = async (password: string, repeated = password) => {
    await page.getByLabel('Новый пароль').fill(password)
    await page.getByLabel('Подтвердите пароль').fill(repeated)
    await page.getByRole('button', { name: 'Сохранить пароль' }).click()
  }
  await save('second-password', 'mistyped')
  await expect(page.getByText('Пароли не совпадают')).toBeVisible()
  // Matches its repetition and so passes the check before it, but equals the password in force.
  // Both refusals leave the form open for the next attempt.
  await save('first-password')
  await expect(page.getByText('Новый пароль должен отличаться от старого')).toBeVisible()
  await save('second-password')
  await expect(page).not.toHaveURL(/reset/)

  await signOut(page)
  await page.getByLabel('Email').fill(email)
  // The old password is tried before the new one, which shows that the change replaced it and did
  // not merely add another. The address stays in the form after the refusal, so the next attempt
  // needs only a password.
  await enter('first-password')
  await expect(page.getByText('Неверный email или пароль')).toBeVisible()
  await enter('second-password')
  await signOut(page)
  await expectOnePlayer(request, name)
})

test('a visitor enters a tournament: the letter leads him back to it, and from there to his profile and out', async ({
  browser,
  page,
  request,
}) => {
  const name = `Гость ${Date.now()}`
  const email = `guest${Date.now()}@example.com`
  const evening = `Вечер для новых ${Date.now()}`
  // Publishing needs a signed-in backend session, which is separate from the visitor's page; that
  // page stays anonymous until he signs up.
  await publishTournament(await signInToBackend(request), evening)
  await page.goto('/?mode=aggregator')
  await page.getByRole('link', { name: 'Турниры', exact: true }).first().click()
  // Other roads fill the list, too.
  await page.getByPlaceholder(/Поиск турнира/).fill(evening)
  await page.getByRole('tabpanel', { name: 'Расписание' }).getByRole('button', { name: evening }).click()
  await page.getByRole('dialog').getByRole('link', { name: 'Войти и записаться' }).click()
  // The ways in are steps of their own, which lie behind him once he is in.
  await page.getByRole('button', { name: 'Войти по номеру телефона' }).click()
  // One step back must land on the e-mail form again, not on the tournament, or submitSignUp would
  // find no fields to fill.
  await page.goBack()
  await submitSignUp(page, name, email, 'long-password')

  // The letter is opened on another device with no session and no memory of the tournament.
  // Whatever leads back to it has to come with the link, and the password is handed to openLetter
  // as well.
  const phone = await browser.newPage(PHONE)
  await openLetter(phone, request, email, 'long-password')
  // Nothing navigates the phone to the tournament: its dialog must be open already as the result
  // of following the letter.
  const tournament = phone.getByRole('dialog', { name: evening })
  await tournament.getByRole('button', { name: 'Записаться' }).click()
  await expect(tournament.getByText('Вы зарегистрированы')).toBeVisible()
  await tournament.getByRole('button', { name: 'Закрыть' }).click()

  await phone.getByRole('button', { name: `Профиль: ${name}` }).click()
  await phone.getByRole('menuitem', { name: 'Профиль' }).click()
  const entry = phone.getByRole('article', { name: evening })
  await entry.getByRole('button', { name: 'Отменить регистрацию' }).click()
  // Declines the confirmation, so the entry has to survive a cancellation that was begun and not
  // finished.
  await phone.getByRole('button', { name: 'Остаться' }).click()
  await expect(entry).toBeVisible()
  await phone.getByRole('button', { name: `Профиль: ${name}` }).click()
  await phone.getByRole('menuitem', { name: 'Выйти' }).click()
  // The pattern is anchored at the end, so the address may carry nothing beyond the mode after he
  // has left.
  await expect(phone).toHaveURL(/\/\?mode=aggregator$/)
  await expect(phone.getByRole('link', { name: 'Войти', exact: true })).toBeVisible()
})

test('a phone number signs in with the code sent to it, and another one takes its place', async ({
  page,
  request,
}) => {
  const name = `Телефон ${Date.now()}`
  // Makes ten digits out of the clock: at 1700000012345 the last nine are 000012345, which gives
  // 9000012345. It is typed as 89000012345, and the message is looked up under +79000012345.
  const number = `9${String(Date.now()).slice(-9)}`
  await page.goto('/auth')
  await page.getByRole('button', { name: 'Войти по номеру телефона' }).click()
  // Goes key by key, unlike fill, so the field handles the leading 8 and the digits as it would
  // under a person's fingers.
  await page.getByLabel('Номер телефона').pressSequentially(`8${number}`)
  await page.getByRole('button', { name: 'Получить код' }).click()

  const code = page.getByLabel('Код из SMS')
  await expect(code).toBeVisible()
  // Takes the six digits that end the message. Without a match the code is an empty string, and
  // the sign-in below fails instead of this line.
  const [sent = ''] = /\d{6}$/.exec(await readMessage(request, `+7${number}`)) ?? []
  // A small phone has forgotten the page when somebody comes back from his messages.
  await page.reload()
  // A fixed wrong code could by chance be the one sent. If 111111 was sent, 222222 is typed;
  // otherwise 111111 is, so this attempt is sure to be wrong.
  await code.fill(sent === '111111' ? '222222' : '111111')
  await page.getByRole('button', { name: 'Подтвердить' }).click()
  await expect(page.getByText('Неверный или просроченный код')).toBeVisible()
  // The true code still has to work after a wrong attempt and a reload. The locator is looked up
  // anew at each use, so it outlives the reload.
  await code.fill(sent)
  await page.getByRole('button', { name: 'Подтвердить' }).click()

  await page.getByLabel('Никнейм').fill(name)
  await page.getByLabel('Пароль').fill('phone-password')
  await page.getByLabel('Я согласен').check()
  await page.getByRole('button', { name: 'Создать аккаунт' }).click()
  await expect(page).not.toHaveURL(/auth|#/)

  // The clock has moved on since the first number was made, so this one differs and its message
  // can't be mistaken for the earlier one.
  const next = `9${String(Date.now()).slice(-9)}`
  await page.goto('/profile')
  await page.getByRole('button', { name: 'Сменить телефон' }).click()
  // Typing waits for the focus, which shows that the form has opened and taken the cursor by
  // itself.
  await expect(page.getByLabel('Номер телефона')).toBeFocused()
  await page.getByLabel('Номер телефона').pressSequentially(`8${next}`)
  await page.getByRole('button', { name: 'Получить код' }).click()
  // The code field appears once the request for a code has gone through; reading the messages
  // earlier could find none for this number.
  await expect(code).toBeVisible()
  await code.fill(/\d{6}$/.exec(await readMessage(request, `+7${next}`))?.[0] ?? '')
  await page.getByRole('button', { name: 'Подтвердить' }).click()
  await expect(page.getByRole('article', { name: 'Вход в аккаунт' })).toContainText(`+7${next}`)
  await signOut(page)
  // Changing the number must leave the player as he was, so the count is taken after the change.
  await expectOnePlayer(request, name)
})

test('who has forgotten his password and comes by phone gets into his account, which the number opens from then on', async ({
  browser,
  request,
}) => {
  const name = `Забывчивый ${Date.now()}`
  const { page, email } = await arrive(browser, request, name, '/terms')
  await signOut(page)
  const number = `9${String(Date.now()).slice(-9)}`
  // Takes the window as an argument because the same steps run twice: first where the number is
  // still unknown to the account, then in a fresh window where it must open it.
  const enterByPhone = async (phone: Page) => {
    await phone.getByRole('button', { name: 'Войти по номеру телефона' }).click()
    await phone.getByLabel('Номер телефона').pressSequentially(`8${number}`)
    await phone.getByRole('button', { name: 'Получить код' }).click()
    await expect(phone.getByLabel('Код из SMS')).toBeVisible()
    await phone
      .getByLabel('Код из SMS')
      .fill(/\d{6}$/.exec(await readMessage(request, `+7${number}`))?.[0] ?? '')
    await phone.getByRole('button', { name: 'Подтвердить' }).click()
  }
  await enterByPhone(page)
  // The number is confirmed but belongs to no account yet. He chooses to enter the one he has, and
  // the confirmed number must survive the detour through the password letter.
  await page.getByRole('button', { name: 'Войдите в него' }).click()
  await openPasswordLetter(page, request, email)
  await page.getByLabel('Новый пароль').fill('second-password')
  await page.getByLabel('Подтвердите пароль').fill('second-password')
  await page.getByRole('button', { name: 'Сохранить пароль' }).click()
  await expect(page).not.toHaveURL(/reset|auth/)
  await page.goto('/profile')
  await expect(page.getByRole('article', { name: 'Вход в аккаунт' })).toContainText(`+7${number}`)

  // This window has never seen the account, so the number alone has to open it. The heading with
  // his name proves that it is the old account and not a new one.
  const other = await browser.newPage(PHONE)
  await other.goto('/auth?next=/profile')
  await enterByPhone(other)
  await expect(other.getByRole('heading', { name })).toBeVisible()
})

test('Telegram leads back to the same player, and who comes with an address, too, joins both accounts', async ({
  page,
  request,
}) => {
  const enterByTelegram = async () => {
    // The listener is set before the click and awaited after it; a popup that opened in between
    // would otherwise be missed.
    const popup = page.waitForEvent('popup')
    await page.getByRole('button', { name: 'Локальный вход для проверки' }).click()
    const choice = (await popup).getByRole('button', { name: 'Вера' })
    // The window closes itself under the click.
    await choice.evaluate((button: HTMLElement) => void setTimeout(() => button.click()))
    await expect(page.getByText('Добро пожаловать!')).toBeVisible()
  }
  await page.goto('/auth')
  // The first visit may have to create the player, while the second must find him; both end with
  // the same greeting.
  for (const _ of ['first visit', 'second visit']) {
    await enterByTelegram()
    await signOut(page)
  }
  const email = `vera.${Date.now()}@example.com`
  const { read, write } = await signInToBackend(request)
  const [club] = await read('clans?name=eq.Полночь&select=id')
  // Puts the Telegram name and the e-mail address into one person of the club. That links the two
  // ways in, and the profile can later ask whether the other account is his, too.
  await write('rpc/add_club_player', {
    p_clan_id: club.id,
    p_person: { name: 'Вера', telegram_username: 'vera_proba', email },
  })
  await signUp(page, 'Вера по почте', email, 'long-password')
  await openLetter(page, request, email)
  await expect(page).not.toHaveURL(/auth|#/)
  await page.goto('/profile')
  const question = page.getByRole('article', { name: /это тоже вы\?$/i })
  await question.getByRole('button', { name: 'Посмотреть' }).click()
  // Owning the e-mail account is not enough to join them: he has to sign in to the other one as
  // well before «Объединить» is offered.
  await question.getByRole('button', { name: 'Войти в тот аккаунт' }).click()
  await enterByTelegram()
  await page.getByRole('button', { name: 'Объединить' }).click()
  // The session now came through Telegram, so the address on this card shows that the e-mail way
  // has moved over to the joined account.
  await expect(page.getByRole('article', { name: 'Вход в аккаунт' })).toContainText(email)
  await expectOnePlayer(request, 'Вера по почте')
})

test('who holds somebody’s phone can’t take the account: its address says no, and the phone is out', async ({
  browser,
  page: phone,
  request,
}) => {
  const name = `Потерявший ${Date.now()}`
  const email = `lost${Date.now()}@example.com`
  await signUp(phone, name, email, 'first-password')
  await openLetter(phone, request, email)
  await expect(phone).not.toHaveURL(/auth|#/)

  await phone.goto('/profile')
  const account = phone.getByRole('article', { name: 'Вход в аккаунт' })
  await account.getByRole('button', { name: 'Сменить email' }).click()
  await expect(phone.getByRole('dialog').getByLabel('Email')).toBeFocused()
  await phone.getByRole('dialog').getByLabel('Email').fill(`thief-${email}`)
  await phone.getByRole('dialog').getByRole('button', { name: 'Сменить' }).click()
  await expect(phone.getByText('Прежняя почта тоже получила письмо')).toBeVisible()
  // Confirms the change from the new address alone. The letter to the former one stays unanswered,
  // so the change must remain pending, as the profile then shows.
  await openLetter(phone, request, `thief-${email}`)
  await expect(phone.getByText('Осталось второе письмо')).toBeVisible()
  await phone.goto('/profile')
  await expect(account).toContainText(`Почта сменится на thief-${email}`)

  const home = await browser.newPage()
  // Takes the first link out of the letter to the former address and opens it in a window with no
  // session: the owner needs his mailbox and nothing else.
  await home.goto(/http\S+/.exec(await readMessage(request, email))?.[0] ?? '')
  await home.getByRole('button', { name: 'Это не я' }).click()
  await home.getByLabel('Новый пароль').fill('second-password')
  await home.getByLabel('Подтвердите пароль').fill('second-password')
  await home.getByRole('button', { name: 'Сохранить пароль' }).click()
  // Nobody touches the phone here. It must fall back to asking for a password because the owner
  // has set a new one elsewhere.
  await expect(phone.getByLabel('Пароль')).toBeVisible()
  await expect(home).not.toHaveURL(/reset/)
  await home.goto('/profile')
  await expect(home.getByRole('article', { name: 'Вход в аккаунт' })).toContainText(email)
  await expect(home.getByText(`thief-${email}`)).toHaveCount(0)
})

test('a browser that lets no site keep anything lets its owner in and out', async ({ page }) => {
  // Init scripts run before the page's own, so the application meets the refusals from its first
  // line on.
  await page.addInitScript(() => {
    const refuse = () => {
      throw new DOMException('The operation is insecure', 'SecurityError')
    }
    // The getter throws as soon as the property is read, before any getItem, so merely testing
    // whether localStorage exists fails as well.
    for (const name of ['localStorage', 'sessionStorage'])
      Object.defineProperty(window, name, { get: refuse, configurable: true })
    // An arrow function can't be constructed, so `new BroadcastChannel` throws a TypeError here
    // and not the SecurityError.
    window.BroadcastChannel = refuse as never
    IDBFactory.prototype.open = refuse
    IDBFactory.prototype.deleteDatabase = refuse
    // Being async, this one rejects its promise, while the IndexedDB calls above throw at once.
    // The application has to withstand both kinds.
    LockManager.prototype.request = async () => refuse()
  })
  await page.goto('/auth')
  await submitSignIn(page, 'player@tavrello.local')
  await expect(page.getByText('Браузер не запомнит вход')).toBeVisible()
  // Waits from before the click, or a quick answer would be missed. The sign-out must reach the
  // server and succeed although the browser has kept nothing.
  const loggedOut = page.waitForResponse(/\/auth\/v1\/logout/)
  await page.getByRole('button', { name: 'Выйти' }).first().click()
  expect((await loggedOut).ok()).toBe(true)
  await expect(page.getByRole('link', { name: 'Войти' })).toBeVisible()
})
