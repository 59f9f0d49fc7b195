/*
 * Checks one hand in three places: the exported file, the replay on the screen and the stored
 * rows. The number read from the first row of the list ties them together. The list and the replay
 * are left open on purpose, as the end of the test closes them one by one with the browser's back
 * button.
 */
import { readFile } from 'node:fs/promises'
import { signIn } from '../accounts.ts'
import { signInToBackend } from '../backend.ts'
import { expect, test } from '../test.ts'

/** With or without a space between its thousands. */
const printed = (amount: number) => new RegExp(String(amount).replace(/\B(?=(\d{3})+$)/g, '\\s?'))

test('a player finds a hand, plays it again to the stacks that it left, and keeps all as a file', async ({
  page,
  request,
}) => {
  const { read } = await signInToBackend(request)
  const [table] = await read('poker_tables?name=eq.Главный стол&select=id')
  await signIn(page, 'player@tavrello.local')
  await page.goto(`/table/${table.id}`)
  await page.getByRole('button', { name: 'Меню' }).click()
  await page.getByRole('button', { name: 'История рук' }).click()
  // Starts to wait before the press, as a download that began earlier would be missed.
  const download = page.waitForEvent('download')
  await page.getByRole('button', { name: 'Экспорт' }).click()
  const file = await readFile(await (await download).path(), 'utf8')

  await page.getByRole('combobox', { name: 'Порядок рук' }).selectOption('Большой банк')
  const row = page.getByRole('listitem').first()
  const [number = ''] = /\d+/.exec((await row.getByText('#').textContent()) ?? '') ?? []
  expect(file).toContain(`Hand #${number} - Pot: `)
  await row.getByRole('button', { name: `#${number}` }).click()
  await page.getByRole('button', { name: 'Воспроизвести', exact: true }).click()
  // The stacks match `stack_end` after the last step of the hand, so the slider goes to its end
  // first.
  await page.getByRole('slider', { name: 'Ход раздачи' }).press('End')
  // `!inner` makes the filter on the hand drop the players of other hands. The empty brackets
  // fetch no columns of the hand itself.
  const players = await read(
    `poker_hand_players?select=seat_number,stack_end,poker_hands!inner()&poker_hands.hand_number=eq.${number}`,
  )
  const replayed = page.getByRole('dialog').last()
  // A stack of 12500 becomes the pattern `12\s?500`, which finds both "12500" and "12 500".
  for (const { seat_number, stack_end } of players)
    await expect(replayed.locator(`[data-seat="${seat_number}"]`)).toContainText(printed(stack_end))

  // Loaded anew, both still lie over the table, and close one after another.
  await page.reload()
  await expect(page.getByRole('slider', { name: 'Ход раздачи' })).toBeVisible()
  await page.goBack()
  await expect(page.getByRole('slider', { name: 'Ход раздачи' })).toBeHidden()
  await expect(row).toBeVisible()
  await page.goBack()
  await expect(row).toBeHidden()
  // Two steps back have closed two layers, and the table's own address is still there.
  await expect(page).toHaveURL(new RegExp(table.id))
})
