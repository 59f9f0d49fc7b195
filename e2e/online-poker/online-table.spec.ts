/*
 * Plays poker at a real backend with separate browser contexts for the players, and compares what
 * they see with the stored stacks and wallets. In the first test two people share a table, and
 * one's socket can be silenced in the middle of a hand. Whose turn comes first isn't fixed, so the
 * steps ask for the acting player and work with either. Chips are counted from the balances taken
 * right after both sat down. The second test takes a new profile from its first purchase to a seat
 * and a chat message.
 */
import { signIn } from '../accounts.ts'
import { signInToBackend } from '../backend.ts'
import { type Browser, type BrowserContextOptions, expect, type Page, PHONE, test } from '../test.ts'
import { translateTexts } from '../translator.ts'

// Cards and chips fly as people see them.
test.use({ contextOptions: { reducedMotion: 'no-preference' } })

/**
 * A string matches any part of a button's name, and two matches make the click fail. Patterns with
 * `^` pin down names whose end varies, such as those with an amount.
 */
const press = (page: Page, name: string | RegExp) => page.getByRole('button', { name }).click()
const own = (page: Page) => page.locator('article[data-hero]')
/**
 * Joins the names with commas, so a comma in the result means at least two cards. It doesn't wait
 * for cards to appear.
 */
const ownCards = (page: Page) =>
  own(page)
    .getByRole('img', { name: / / })
    .evaluateAll((cards) => cards.map((card) => card.getAttribute('aria-label')).join())
/** Buttons that were pressed stay until the server has answered. */
const turnOf = (page: Page) =>
  page
    .getByRole('group', { name: 'Ваш ход' })
    .filter({ has: page.getByRole('button', { name: 'Fold', disabled: false }) })

/**
 * The socket's route has to stand before the page loads, since it catches only sockets opened
 * later. Both handlers read `line` at each message, so the caller can change `isDead` while the
 * socket is open. Messages that come meanwhile are dropped, not kept for later.
 */
async function openTable(browser: Browser, email: string, table: string, options?: BrowserContextOptions) {
  const page = await browser.newPage(options)
  // One that translates leaves the figures alone, in dialogs too.
  await page.addInitScript(translateTexts)
  const line = { isDead: false }
  // In a tunnel nothing arrives, and nobody says so.
  await page.routeWebSocket(/\/ws\/poker/, (phone) => {
    const server = phone.connectToServer()
    phone.onMessage((message) => line.isDead || server.send(message))
    server.onMessage((message) => line.isDead || phone.send(message))
  })
  await signIn(page, email)
  await page.goto(`/table/${table}`)
  return { page, line }
}

type Player = Awaited<ReturnType<typeof openTable>>

async function sitDown(page: Page, seat: number) {
  await press(page, `Сесть на место ${seat}`)
  await press(page, /^Сесть за стол/)
  await expect(own(page)).toHaveAccessibleName(`Место ${seat}`)
}

async function leave(page: Page) {
  await press(page, 'Меню')
  await press(page, 'Покинуть стол')
  const confirmation = page.getByRole('dialog', { name: 'Покинуть стол?' })
  // Waits from before the confirmation, because leaving may lead away at once. If it does, the
  // click on the confirmation loses the race, and its later failure is ignored.
  const left = page.waitForURL((url) => !url.pathname.startsWith('/table/'))
  // Only whoever is in a hand is asked.
  await Promise.race([left, confirmation.getByRole('button', { name: 'Покинуть стол' }).click()])
  await left
}

test('two people play for diamonds, one of them through a tunnel, and both wallets are right', async ({
  browser,
  request,
}) => {
  const { read, write } = await signInToBackend(request)
  const [{ id: table }] = await write('poker_tables', {
    name: `Вечерний стол ${Date.now()}`,
    min_buy_in: 400,
    max_buy_in: 2000,
    max_players: 6,
    action_time_seconds: 60,
    auto_start_delay_seconds: 8,
  })
  const phone = await openTable(browser, 'player@tavrello.local', table, {
    ...PHONE,
    hasTouch: true,
  })
  const laptop = await openTable(browser, 'director@tavrello.local', table)
  await sitDown(phone.page, 1)
  await sitDown(laptop.page, 4)
  // Ordered by seat, so the phone at seat 1 comes first and the laptop at seat 4 second. The
  // balances and stacks below are taken apart in the same order.
  const seats: { player_id: string; seat_number: number }[] = await read(
    `poker_table_players?table_id=eq.${table}&select=player_id,seat_number&order=seat_number`,
  )
  const balances = (): Promise<number[]> =>
    Promise.all(
      seats.map(async ({ player_id }) => {
        const [wallet] = await read(`diamond_wallets?player_id=eq.${player_id}&select=balance`)
        return wallet.balance
      }),
    )
  // Taken after both sat down, so the first 400 of each are already gone from these balances.
  const seated = await balances()

  /** Whose turn it is, and the other one. */
  const findActing = async (): Promise<[Player, Player]> => {
    const isPhones = () => turnOf(phone.page).isVisible()
    // Waits until one of the two has live buttons, as between hands and while an answer is pending
    // neither has. The acting player comes first in the pair.
    await expect.poll(async () => (await isPhones()) || turnOf(laptop.page).isVisible()).toBe(true)
    return (await isPhones()) ? [phone, laptop] : [laptop, phone]
  }

  const [first, second] = await findActing()
  await expect(first.page.getByText('Ваш ход, колл 10')).toBeAttached()
  // Back takes the question away, not the player from his hand.
  await press(first.page, 'Меню')
  await press(first.page, 'Покинуть стол')
  // The question has an entry of its own in the history. Going back before it exists would leave
  // the table instead.
  await first.page.waitForFunction(() => history.state.isSecond)
  await first.page.goBack()
  await expect(first.page.getByRole('dialog')).toHaveCount(0)

  // A bet with the slider, and the other one sees what it costs.
  await press(first.page, 'Raise')
  await first.page.getByRole('slider', { name: 'Размер ставки' }).press('ArrowRight')
  // A raise to 50 leaves 350 of 400. The other one already has 20 in the pot, so his call costs
  // 30.
  await press(first.page, /^Confirm 50/)
  await press(second.page, /^Call 30/)
  await expect(own(first.page)).toContainText('350')

  // Through a tunnel and back into the same hand.
  const cards = await ownCards(phone.page)
  expect(cards).toContain(',')
  await expect(phone.page.getByText(/^Флоп/)).toBeAttached()
  phone.line.isDead = true
  // Either player may be the one to check here. Once the line is back, the turn is expected on the
  // phone in both cases.
  const [early] = await findActing()
  await press(early.page, 'Check')
  await expect(phone.page.getByText('Соединение потеряно')).toBeVisible()
  phone.line.isDead = false
  await expect(phone.page.getByText('Соединение потеряно')).toBeHidden()
  await expect(turnOf(phone.page)).toBeVisible()
  // The same cards as before the tunnel show that he came back to his hand and wasn't dealt a new
  // one.
  expect(await ownCards(phone.page)).toBe(cards)
  await press(phone.page, 'Fold')
  await expect(turnOf(phone.page)).toBeHidden()

  // Between two hands there would hardly be time to ask for more chips.
  const [bold, brave] = await findActing()
  await press(phone.page, 'Меню')
  await phone.page.getByRole('dialog').getByRole('button', { name: 'Докупить фишки' }).click()
  await press(phone.page, /^Докупить \+400/)
  await expect(phone.page.getByText('Докупка доступна только между раздачами')).toBeVisible()
  await press(bold.page, 'All-In')
  await press(brave.page, 'All-In')
  await expect(phone.page.getByText('Докупка +400')).toBeVisible()

  // Another hand must have begun before they leave, so that the last stored hand already counts
  // the extra chips.
  await findActing()
  await leave(phone.page)
  await leave(laptop.page)
  const [hand] = await read(`poker_hands?table_id=eq.${table}&select=id&order=hand_number.desc&limit=1`)
  const readStacks = async (): Promise<number[]> => {
    const query = `poker_hand_players?hand_id=eq.${hand.id}&select=stack_end&order=seat_number`
    return (await read(query)).map(({ stack_end }: { stack_end: number }) => stack_end)
  }
  // The rows of the hand may be written a little after both have left.
  await expect.poll(readStacks).toHaveLength(2)
  const [phoneStack = 0, laptopStack = 0] = await readStacks()
  // Two buy-ins of 400 and the 400 bought later: no chip may be lost or made, whoever won.
  expect(phoneStack + laptopStack).toBe(1200)
  const [phoneBalance = 0, laptopBalance = 0] = seated
  // The phone paid 400 more after `seated`, the laptop nothing. If the last stacks were 390 and
  // 810, the phone's wallet would end 10 lower and the laptop's 810 higher.
  await expect.poll(balances).toEqual([phoneBalance - 400 + phoneStack, laptopBalance + laptopStack])
})

test('a newcomer buys the diamonds that he lacks at his seat, and reads and closes what is said there', async ({
  browser,
  request,
}) => {
  const { write } = await signInToBackend(request)
  const [{ id: table }] = await write('poker_tables', { name: `Новички ${Date.now()}`, min_buy_in: 400 })
  // A page with a context of its own starts without a signed-in account, so the newcomer is asked
  // for a name.
  const phone = await browser.newPage({ ...PHONE, hasTouch: true })
  await phone.goto('/online-poker')
  await phone.getByLabel('Ваше имя').fill(`Новичок ${Date.now()}`)
  await press(phone, 'Начать играть')
  await expect(phone.getByText('Профиль создан!')).toBeVisible()
  await phone.goto(`/table/${table}`)
  await press(phone, 'Сесть на место 2')
  // The seat costs at least 400, which a new profile can't pay. The 500 bought next cover it.
  await expect(phone.getByRole('button', { name: /^Сесть за стол/ })).toBeDisabled()
  await press(phone, 'Купить алмазы')
  await press(phone, /^500 💎/)
  await press(phone, 'Купить 500 💎')
  // The click waits until the button is enabled, so the purchase has time to reach the wallet
  // shown here.
  await press(phone, /^Сесть за стол/)
  await expect(own(phone)).toHaveAccessibleName('Место 2')

  const { page: laptop } = await openTable(browser, 'director@tavrello.local', table)
  await sitDown(laptop, 1)
  await press(laptop, 'Чат')
  await laptop.getByPlaceholder('Сообщение').fill('Ребай за 500 рублей')
  await laptop.keyboard.press('Enter')
  // The phone never opened the chat, so the message has to show up at the table by itself.
  await expect(phone.getByText('Ребай за 500 рублей')).toBeVisible()
  await press(phone, 'Скрыть сообщение')
  await expect(phone.getByText('Ребай за 500 рублей')).toBeHidden()
})
