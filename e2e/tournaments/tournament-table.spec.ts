/*
 * Follows one signed-in player through an online tournament of two tables, from the free entry to
 * the end. The page shows what he sees, while starting, pausing, eliminating and balancing go
 * through backend calls. Four entrants at tables of three make a second table necessary; when one
 * is out, the remaining three fit at one, and the player has to be moved there.
 */
import { signIn } from '../accounts.ts'
import { signInToBackend } from '../backend.ts'
import { expect, test } from '../test.ts'

test('a player is led from table to table, and told how his tournament ended', async ({ page, request }) => {
  const { read, write } = await signInToBackend(request)
  const id = await write('rpc/create_online_tournament', {
    p_tournament: { name: 'Два стола', buy_in: 0, players_per_table: 3 },
    p_levels: [{ level: 1, small_blind: 10, big_blind: 20, duration: 600 }],
  })
  const bots = await write(
    'players?select=id',
    ['Анна', 'Борис', 'Варя'].map((name) => ({ name, bot_kind: 'test' })),
  )
  const tournament = { p_tournament_id: id }
  for (const bot of bots) await write('rpc/enter_online_tournament', { ...tournament, p_player_id: bot.id })

  await signIn(page, 'player@tavrello.local')
  await page.goto(`/online-poker?tournament=${id}`)
  await page.getByRole('dialog').getByRole('button', { name: 'Участвовать бесплатно' }).click()
  await expect(page.getByRole('dialog').getByText('Зарегистрирован', { exact: true })).toBeVisible()
  await write('rpc/start_online_tournament_with_seating', tournament)
  // No cards come in between.
  await write('rpc/steer_online_tournament', { ...tournament, p_action: 'pause' })

  const entries: { player_id: string; table_id: string }[] = await read(
    `online_poker_tournament_participants?tournament_id=eq.${id}&select=player_id,table_id`,
  )
  // The player's own id isn't known here, so he is found as the one entrant who isn't among the
  // bots.
  const isBot = ({ player_id }: { player_id: string }) =>
    bots.some((bot: { id: string }) => bot.id === player_id)
  const own = entries.find((entry) => !isBot(entry))
  // Whoever shares his table must be the one to go first: that leaves him alone there and gives
  // the balancing a reason to move him.
  const neighbour = entries.find((entry) => isBot(entry) && entry.table_id === own?.table_id)
  await page.goto(`/table/${own?.table_id}`)
  await expect(page.getByRole('button', { name: 'Ур.1' })).toBeVisible()

  // Alone at his table, he is sent to the other.
  const sendOff = (player?: string) =>
    write('rpc/eliminate_online_tournament_player', { ...tournament, p_player_id: player })
  await sendOff(neighbour?.player_id)
  await write('rpc/balance_tournament_tables', tournament)
  await expect(page.getByText('Вас переместили!')).toBeVisible()
  // The message alone would not do: the page itself must have left the address of the old table.
  await expect(page).not.toHaveURL(new RegExp(`${own?.table_id}`))
  await expect(page.getByText('Павел Ривер')).toBeVisible()

  // One of four is already out, so going now makes him third.
  await sendOff(own?.player_id)
  await expect(page.getByRole('heading', { name: '3-е место!' })).toBeVisible()
  await page.getByRole('button', { name: 'Наблюдать' }).click()
  await expect(page.getByText('Режим наблюдателя')).toBeVisible()
})
