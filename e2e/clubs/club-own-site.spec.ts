/*
 * Checks that what an owner changes from a phone-sized page reaches a player's page that is
 * already open, and that the club's bot can be set up from the panel. Both pages stand on the same
 * club, because the player goes to the address that the owner's link led to. A small HTTP server
 * inside the test plays Telegram: it answers the bot calls and keeps them in a list, which is
 * compared after the automatic setup.
 */
import { createServer } from 'node:http'
import { json } from 'node:stream/consumers'
import { signIn } from '../accounts.ts'
import { expect, type Page, PHONE, test } from '../test.ts'

/** As large as a phone's camera makes it, and too detailed to be small. */
const takePhoto = (page: Page) =>
  page.evaluate(async () => {
    // The picture is 200 by 150 squares of 20 pixels, whose colours jump from one to the next: the
    // square at x = 20, y = 40 gets rgb(32 60 60). Such edges at quality 1 keep the JPEG large.
    const canvas = new OffscreenCanvas(4000, 3000)
    const pen = canvas.getContext('2d') as OffscreenCanvasRenderingContext2D
    for (let x = 0; x < 4000; x += 20)
      for (let y = 0; y < 3000; y += 20) {
        pen.fillStyle = `rgb(${(x * y) % 256} ${(x + y) % 256} ${(x ^ y) % 256})`
        pen.fillRect(x, y, 20, 20)
      }
    const photo = await canvas.convertToBlob({ type: 'image/jpeg', quality: 1 })
    // The bytes leave the browser as a plain array of numbers, from which Buffer.from rebuilds the
    // file.
    return [...new Uint8Array(await photo.arrayBuffer())]
  })

test('what the owner changes on his phone, a player sees on the open page; the bot gets its button', async ({
  browser,
}) => {
  const asked: { url?: string; body: unknown }[] = []
  const telegram = createServer(async (request, response) => {
    asked.push({ url: request.url, body: await json(request) })
    // getMe gets an identity, and every other method a bare true. The id equals the part before
    // the colon in the token typed below.
    const result = request.url?.endsWith('getMe') ? { id: 123456789, username: 'club_bot' } : true
    response.setHeader('content-type', 'application/json').end(JSON.stringify({ ok: true, result }))
  }).listen(Number(process.env.E2E_TELEGRAM_PORT), '127.0.0.1')

  const owner = await browser.newPage({ ...PHONE, hasTouch: true })
  const player = await browser.newPage()
  await signIn(owner, 'owner@tavrello.local')
  await owner.goto('/club-admin')
  await owner.getByRole('link', { name: 'Сайт клуба' }).click()
  await expect(owner).toHaveURL(/club\//)
  const site = owner.url()
  await signIn(player, 'player@tavrello.local')
  await player.goto(site)
  const logo = player.locator('aside img').first()
  const before = await logo.getAttribute('src')

  await owner.goto('/club-admin?tab=content')
  const buffer = Buffer.from(await takePhoto(owner))
  // Guards the premise: with a small picture the uploads would pass without trying a large one.
  expect(buffer.length).toBeGreaterThan(2_000_000)
  await owner
    .getByRole('region', { name: 'Логотип клуба' })
    .locator('input[type=file]')
    .setInputFiles({ name: 'logo.jpg', mimeType: 'image/jpeg', buffer })
  // The player's page isn't reloaded, so the new logo has to be pushed to it.
  await expect(logo).not.toHaveAttribute('src', before ?? '')
  await owner.getByRole('tab', { name: 'Новости' }).click()
  const title = `Пятница с призами ${Date.now()}`
  await owner.getByLabel('Заголовок').fill(title)
  await owner.getByLabel('Закрепить').press('Space')
  // 70 times 13 characters and 16 more make 926, which is over the limit of 800. The refusal must
  // leave the typed text as it was.
  const words = `${'Подробности. '.repeat(70)}Вход с паспортом`
  await owner.getByLabel('Текст').fill(words)
  await owner.getByRole('button', { name: 'Добавить запись' }).click()
  await expect(owner.getByText(/^Не больше 800 знаков/)).toBeVisible()
  await expect(owner.getByLabel('Текст')).toHaveValue(words)
  await owner.getByLabel('Текст').fill('Вход с паспортом')
  // The line breaks before the answer is there: it goes out once more, and is one entry.
  await owner.route(
    '**/rest/v1/club_content?*',
    async (route) => {
      await route.fetch()
      await route.abort()
    },
    { times: 1 },
  )
  await owner.getByRole('button', { name: 'Добавить запись' }).click()
  // An emptied form tells that the repeat is over, so the entries are counted after it.
  await expect(owner.getByLabel('Заголовок')).toHaveValue('')
  await expect(owner.getByText(title)).toHaveCount(1)
  await expect(player.getByText(title).first()).toBeVisible()

  await owner.getByRole('tab', { name: 'Галерея' }).click()
  await owner
    .getByRole('region', { name: 'Фотография', exact: true })
    .locator('input[type=file]')
    .setInputFiles({ name: 'hall.jpg', mimeType: 'image/jpeg', buffer })
  const caption = `Зал ${Date.now()}`
  await owner.getByLabel('Подпись').fill(caption)
  await owner.getByRole('button', { name: /^Добавить фото/ }).click()
  await expect(owner.getByRole('img', { name: caption })).toBeVisible()

  await owner.goto('/club-admin?tab=telegram&view=setup&step=bot')
  await owner.getByLabel('Токен бота').fill('123456789:ABCdefGHIjklMNOpqrsTUVwxyz-1239876')
  await owner.getByRole('button', { name: 'Сохранить токен' }).click()
  await expect(owner.getByText('кончается на 9876')).toBeVisible()
  await owner.getByRole('button', { name: /Шаг 4/ }).click()
  await owner.getByRole('button', { name: 'Автонастройка' }).click()
  await expect(owner.getByText('Mini App подключен к боту!')).toBeVisible()
  // Other roads play in this club, too, and its bot tells the channel.
  expect(asked.filter(({ url }) => url?.endsWith('setChatMenuButton'))).toEqual([
    {
      url: expect.stringMatching(/9876\/setChatMenuButton$/),
      body: { menu_button: expect.objectContaining({ type: 'web_app' }) },
    },
  ])
  // After a reload the state comes from what was stored, and the saved token isn't put back into
  // its field.
  await owner.reload()
  await expect(owner.getByText('Mini App активен').first()).toBeVisible()
  await expect(owner.getByLabel('Токен бота')).toHaveValue('')
  telegram.close()
})
