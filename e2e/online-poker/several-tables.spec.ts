import { arrive, arriveWithDiamonds } from '../accounts.ts'
import { signInToBackend } from '../backend.ts'
import { expect, type Page, PHONE, test } from '../test.ts'

const press = (page: Page, name: string | RegExp) => page.getByRole('button', { name }).click()
const own = (page: Page) => page.locator('article[data-hero]')
const ownCards = (page: Page) => own(page).getByRole('img', { name: / / })

async function sitDown(page: Page, table: string, seat: number) {
  await page.goto(`/table/${table}`)
  await press(page, `Сесть на место ${seat}`)
  await press(page, /^Сесть за стол/)
  await expect(own(page)).toHaveAccessibleName(`Место ${seat}`)
}

test('whoever is called from a cash table to two tournaments comes to the right one in a press, and gives up no hand unasked', async ({
  browser,
  request,
}) => {
  const { read, write } = await signInToBackend(request)
  const stamp = Date.now()
  const { page: phone } = await arrive(browser, request, `Занятой ${stamp}`, '/', {
    ...PHONE,
    isMobile: true,
    hasTouch: true,
  })
  const [{ id: player }] = await read(`players?name=eq.${encodeURIComponent(`Занятой ${stamp}`)}&select=id`)
  const laptop = await browser.newPage({ storageState: await phone.context().storageState() })

  const announce = async (name: string) => {
    const id = await write('rpc/create_online_tournament', {
      p_tournament: { name, buy_in: 0 },
      p_levels: [{ level: 1, small_blind: 10, big_blind: 20, duration: 600 }],
    })
    const tournament = { p_tournament_id: id }
    const [bot] = await write('players?select=id', { name: `Сосед ${name}`, bot_kind: 'test' })
    await write('rpc/enter_online_tournament', { ...tournament, p_player_id: bot.id })
    await laptop.goto(`/online-poker?tournament=${id}`)
    await press(laptop, 'Участвовать бесплатно')
    await expect(laptop.getByRole('dialog').getByText('Зарегистрирован', { exact: true })).toBeVisible()
    /** Answers where he sits. */
    return async () => {
      await write('rpc/start_online_tournament_with_seating', tournament)
      await write('rpc/steer_online_tournament', { ...tournament, p_action: 'pause' })
      const [{ table_id }] = await read(
        `online_poker_tournament_participants?tournament_id=eq.${id}&player_id=eq.${player}&select=table_id`,
      )
      return new RegExp(`/table/${table_id}`)
    }
  }
  const startFirst = await announce(`Первый ${stamp}`)
  const startSecond = await announce(`Второй ${stamp}`)

  await write('rpc/admin_diamond_transaction', { p_player_id: player, p_amount: 5000, p_type: 'bonus' })
  const [{ id: cash }] = await write('poker_tables', {
    name: `Кэш ${stamp}`,
    min_buy_in: 400,
    action_time_seconds: 120,
  })
  await sitDown(phone, cash, 1)
  await sitDown(await arriveWithDiamonds(browser, request, `Партнёр ${stamp}`), cash, 2)
  await expect(ownCards(phone)).toHaveCount(2)

  // What he plays on another device he gives up by nothing that he does here.
  await laptop.goto(`/table/${cash}`)
  await expect(phone.getByRole('button', { name: 'Вернуться' })).toBeVisible()
  await expect(phone).toHaveURL(/table\/[^?]*$/)
  await phone.goBack()
  await expect(phone).not.toHaveURL(/table/)
  await phone.goto(`/table/${cash}`)
  await expect(ownCards(phone)).toHaveCount(2)

  const question = phone.getByRole('dialog', { name: 'Покинуть стол?' })
  // In another window he would sign out here, too.
  const opening = phone.waitForEvent('popup')
  await phone.evaluate(() => void window.open('/online-poker'))
  const lobby = await opening
  await lobby.bringToFront()
  await press(lobby, `Профиль: Занятой ${stamp}`)
  await lobby.getByRole('menuitem', { name: 'Выйти' }).click()
  await expect(lobby.getByRole('dialog', { name: 'Покинуть стол?' })).toBeVisible()
  await lobby.close()
  await phone.bringToFront()

  const leave = () => question.getByRole('button', { name: 'Покинуть стол' }).click()
  const first = await startFirst()
  const notice = phone.getByRole('button', { name: 'Войти за стол' })
  await notice.dblclick()
  await expect(question).toContainText('ваши карты будут сброшены')
  await press(phone, 'Остаться')
  await phone.reload()
  await expect(ownCards(phone)).toHaveCount(2)

  await notice.click()
  await leave()
  await expect(phone).toHaveURL(first)
  await expect(own(phone)).toBeVisible()

  const second = await startSecond()
  await notice.click()
  await expect(question).toContainText('Место останется за вами')
  await leave()
  await expect(phone).toHaveURL(second)
  await expect(own(phone)).toBeVisible()
  await expect(notice).toBeHidden()

  await phone.goBack()
  await leave()
  await expect(phone).toHaveURL(first)
  await expect(own(phone)).toBeVisible()
})
