import { signIn } from '../accounts.ts'
import { signInToBackend } from '../backend.ts'
import { expect, PHONE, test } from '../test.ts'

test('whoever waits elsewhere is told that his tournament has begun, moved him, ended or won’t take place, unless he is there', async ({
  browser,
  request,
}) => {
  const { read, write } = await signInToBackend(request)
  const name = `Ожидаемый ${Date.now()}`
  const announce = () =>
    write('rpc/create_online_tournament', {
      p_tournament: { name, buy_in: 0, players_per_table: 3 },
      p_levels: [{ level: 1, small_blind: 10, big_blind: 20, duration: 600 }],
    })
  const id = await announce()
  const tournament = { p_tournament_id: id }
  const names = [1, 2, 3].map((one) => ({ name: `Сосед ${one}`, bot_kind: 'test' }))
  const bots: { id: string }[] = await write('players?select=id', names)
  for (const bot of bots) await write('rpc/enter_online_tournament', { ...tournament, p_player_id: bot.id })

  const openDevice = async (options = {}) => {
    const page = await (await browser.newContext(options)).newPage()
    await signIn(page, 'director@tavrello.local')
    return page
  }
  const phone = await openDevice({ ...PHONE, isMobile: true, hasTouch: true })
  const laptop = await openDevice()
  const asked: string[] = []
  phone.on('request', (question) => asked.push(question.url()))
  await Promise.all([phone.waitForRequest(/FirstOnlineEntry/), phone.goto('/terms')])
  const enter = async (id: string) => {
    await laptop.goto(`/online-poker?tournament=${id}`)
    await laptop.getByRole('dialog').getByRole('button', { name: 'Участвовать бесплатно' }).click()
    await expect(laptop.getByRole('dialog').getByText('Зарегистрирован', { exact: true })).toBeVisible()
  }
  // Who has entered nothing asks nothing.
  expect(asked.filter((url) => /online_poker|OnlinePlay/.test(url))).toEqual([])
  await enter(id)

  await write('rpc/start_online_tournament_with_seating', tournament)
  await write('rpc/steer_online_tournament', { ...tournament, p_action: 'pause' })
  const told = (page: typeof phone, title: string) => page.getByRole('alert').filter({ hasText: title })
  await expect(told(laptop, 'Турнир начался')).toContainText(name)
  await told(phone, 'Турнир начался').getByRole('button', { name: 'Войти за стол' }).click()
  await expect(phone).toHaveURL(/\/table\//)
  await expect(told(laptop, 'Турнир начался')).toBeHidden()

  const entries: { player_id: string; table_id: string }[] = await read(
    `online_poker_tournament_participants?tournament_id=eq.${id}&select=player_id,table_id`,
  )
  const own = entries.find(({ player_id }) => bots.every((bot) => bot.id !== player_id))
  const other = entries.find(({ table_id }) => table_id !== own?.table_id)
  await phone.goto('/profile')
  const isThere = `poker_table_players?player_id=eq.${own?.player_id}&table_id=eq.${own?.table_id}&notes->>isHere=eq.true`
  await expect.poll(() => read(isThere)).toEqual([])
  const seat = { p_player_id: own?.player_id, p_table_id: other?.table_id, p_seat: 2 }
  await write('rpc/move_online_player', { ...tournament, ...seat })
  await expect(told(laptop, 'Вас переместили!')).toBeVisible()
  await told(phone, 'Вас переместили!').getByRole('button', { name: 'Закрыть' }).click()
  await phone.reload()
  await write('rpc/steer_online_tournament', { ...tournament, p_action: 'end' })
  await expect(told(phone, 'закончился').or(told(phone, 'Вы выиграли'))).toContainText(
    'Администратор завершил турнир',
  )

  const cancelled = await announce()
  await enter(cancelled)
  await write('rpc/delete_online_tournament', { p_tournament_id: cancelled })
  await expect(told(laptop, 'Турнир отменён')).toContainText(name)
  await told(phone, 'Турнир отменён').getByRole('button', { name: 'Закрыть' }).click()
  await expect(told(laptop, 'Турнир отменён')).toBeHidden()
})
