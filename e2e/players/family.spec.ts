/*
 * Plays two phones against each other for the family, and one alone for the portrait. The two
 * players arrive with fresh names, a rank is given through the backend, and from then on what one
 * does in his page must show in the other's without a reload. The steps build on each other: the
 * rank precedes founding, the family precedes inviting, and membership precedes promotion and
 * expulsion.
 */
import { arrive } from '../accounts.ts'
import { signInToBackend } from '../backend.ts'
import { expect, type Page, PHONE, test } from '../test.ts'

test('a player of the highest ranks founds a family, and a friend joins it', async ({ browser, request }) => {
  const mark = Date.now()
  const names = [`Дон ${mark}`, `Друг ${mark}`] as const
  // Both arrive at the same time. The cast is needed because map yields an array of unknown
  // length, while the destructuring wants exactly two.
  const [{ page: head }, { page: friend }] = await Promise.all(
    names.map((name) => arrive(browser, request, name, '/profile', PHONE)) as [
      ReturnType<typeof arrive>,
      ReturnType<typeof arrive>,
    ],
  )
  for (const [index, page] of [head, friend].entries())
    await expect(page.getByRole('heading', { level: 1 })).toContainText(names[index] ?? '')

  const { read, write } = await signInToBackend(request)
  // Finds a player's id by his name. The name holds a space and Cyrillic letters, so it is encoded
  // for the query, and the mark in it lets the first row be taken as the right one.
  const idOf = async (name: string) =>
    (await read(`players?select=id&name=eq.${encodeURIComponent(name)}`))[0].id
  // Has to come before the next step: the founding button is pressed on the strength of this rank,
  // on a page that is not reloaded.
  await write('rpc/assign_player_rank_safe', { p_player_id: await idOf(names[0]), p_rank: 'don' })

  await head.getByRole('button', { name: 'Создать клан' }).click()
  const wizard = head.getByRole('dialog')
  await wizard.getByLabel('Название клана').fill(`Семья ${mark}`)
  await wizard.getByRole('button', { name: 'Далее: Выбрать герб' }).click()
  await wizard.getByRole('button', { name: 'Железный Волк' }).click()
  await wizard.getByRole('button', { name: 'Далее' }).click()
  await wizard.getByRole('button', { name: 'Предпросмотр' }).click()
  await expect(wizard.getByRole('img', { name: 'Герб: Железный Волк' })).toBeVisible()
  await wizard.getByRole('button', { name: 'Создать', exact: true }).click()
  // The family is among his clubs, too.
  const familyOf = (page: Page) =>
    page
      .getByRole('article')
      .filter({ hasText: `Семья ${mark}` })
      .filter({ hasText: 'Членов' })
  const family = familyOf(head)
  // The founder counts as the first of twenty members.
  await expect(family).toContainText('1/20')

  await head.goto(`/player/${await idOf(names[1])}`)
  // Runs twice, before and after the friend has left. The head's page stays on the friend's
  // profile all the while, so the second run also shows that its invite button came back by
  // itself.
  const join = async () => {
    await head.getByRole('button', { name: 'В семью', exact: true }).click()
    await expect(head.getByRole('button', { name: 'Отменить приглашение' })).toBeVisible()
    await friend.getByRole('button', { name: 'Приглашения в семью: 1' }).click()
    await friend.getByRole('button', { name: 'Принять' }).click()
    await expect(familyOf(friend)).toContainText('Ассоциат')
    await expect(head.getByRole('button', { name: 'В клане' })).toBeVisible()
  }
  await join()
  await familyOf(friend).getByRole('button').click()
  await friend.getByRole('button', { name: 'Покинуть клан' }).click()
  await friend.getByRole('button', { name: 'Покинуть', exact: true }).click()
  await expect(familyOf(friend)).toBeHidden()
  // What he has left is no news to him.
  await expect(friend.getByRole('button', { name: 'Приглашения в семью', exact: true })).toBeVisible()
  await join()

  await head.goto('/profile')
  await family.getByRole('button').click()
  // Its address leads to the open dialog, however far down the page the family stands.
  await head.waitForURL(/family=/)
  await head.goto(head.url())
  await head.getByRole('button', { name: `Действия: ${names[1]}` }).click()
  await head.getByRole('menuitem', { name: 'Капо' }).click()
  // Read on the friend's page, which nobody has touched since he joined again.
  await expect(familyOf(friend)).toContainText('Капо')
  await head.getByRole('button', { name: `Действия: ${names[1]}` }).click()
  await head.getByRole('menuitem', { name: 'Исключить' }).click()
  await head.getByRole('button', { name: 'Исключить' }).click()
  await expect(familyOf(friend)).toBeHidden()
})

test('a player takes one of the pictures, then a photo of his own', async ({ browser, request }) => {
  const { page } = await arrive(browser, request, `Лицо ${Date.now()}`, '/profile', PHONE)
  // Matched by a piece of the image's address, so it finds the portrait before and after the
  // change.
  const portrait = page.locator('header img[src*="avatar"]').first()
  await page.getByRole('button', { name: 'Выбрать аватар' }).click()
  await page.getByRole('button', { name: 'Мафия 3' }).click()
  await page.getByRole('dialog').getByRole('button', { name: 'Выбрать аватар' }).click()
  await expect(page.getByText('Аватар обновлен!')).toBeVisible()
  await expect(portrait).toHaveAttribute('src', /mafia-avatar-3/)

  await page.getByRole('button', { name: 'Выбрать аватар' }).click()
  await page.getByRole('tab', { name: 'Загрузить свой' }).click()
  // The path is taken from the directory the tests are started in, so they have to be run from the
  // one that holds public.
  await page.locator('input[type=file]').setInputFiles('public/assets/poker-avatar-7.png')
  await expect(page.getByText('Изображение загружено успешно!')).toBeVisible()
  await page.getByRole('dialog').getByRole('button', { name: 'Выбрать аватар' }).click()
  // A ready-made picture would not have storage in its address, so this tells the uploaded photo
  // from the one chosen before.
  await expect(portrait).toHaveAttribute('src', /storage.*avatars/)
})
