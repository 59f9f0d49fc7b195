/*
 * Follows texts, pictures and settings from the admin console to the visitors who read them.
 * Typically a visitor's page is opened first and the editor's second, and the change is then
 * awaited on the visitor's side without reloading it. Other tests set two editors against each
 * other, or an editor against his own Back button. Names built from the clock tell a run's own
 * entries from what is already stored, while texts without them are looked for as they stand.
 */
import { signIn } from '../accounts.ts'
import { expect, type Page, test } from '../test.ts'

/**
 * Signs in before opening the address, so it can be called on a fresh page. It does not wait for
 * the tab to be drawn; the caller's next step does that.
 */
const openConsole = async (page: Page, tab: string) => {
  await signIn(page, 'admin@tavrello.local')
  await page.goto(`/admin?tab=${tab}`)
}

test('an article appears on the open blog, a draft does not; two editors keep both their articles', async ({
  browser,
}) => {
  // Three separate contexts: the reader stays signed out while both editors hold sessions of their
  // own.
  const [reader, one, other] = await Promise.all([browser.newPage(), browser.newPage(), browser.newPage()])
  await reader.goto('/blog?mode=aggregator')
  const stamp = Date.now()
  const write = async (page: Page, title: string, isDraft = false) => {
    await page.getByLabel('Заголовок', { exact: true }).fill(title)
    // Two hundred paragraphs push the closing word far beyond the beginning, so finding it later
    // proves that the full text was loaded.
    await page.getByLabel('Полное содержание').fill(`${'<p>Слово</p>'.repeat(200)}Конец`)
    // Space flips the checkbox, so this relies on a new article starting out as published.
    if (isDraft) await page.getByLabel('Опубликована').press('Space')
    await page.getByRole('button', { name: 'Добавить статью' }).click()
    await expect(page.getByRole('article', { name: title })).toBeVisible()
  }
  for (const page of [one, other]) {
    await openConsole(page, 'blog-editor')
    await page.getByRole('tab', { name: /Статьи/ }).click()
  }
  // Both are saved at the same time, so an editor that wrote back its whole list would lose the
  // other's article.
  await Promise.all([write(one, `Первый ${stamp}`), write(other, `Второй ${stamp}`)])
  await write(one, `Черновик ${stamp}`, true)
  for (const title of ['Первый', 'Второй'])
    await expect(reader.getByRole('heading', { name: `${title} ${stamp}` }).first()).toBeVisible()
  await expect(one.getByRole('article', { name: `Черновик ${stamp}` })).toContainText('Черновик')
  // The draft was saved last, and the editor's own list has already shown it, so its absence here
  // is not a matter of the order in which things were written.
  await expect(reader.getByText(`Черновик ${stamp}`)).toHaveCount(0)
  // The list knows its first words alone, the form all of them.
  await other.getByRole('button', { name: `Изменить: Черновик ${stamp}` }).click()
  await expect(other.getByLabel('Полное содержание')).toHaveValue(/Конец$/)
})

test('a saved page shows what was changed, keeps its hidden texts, and two who change the same one are told', async ({
  browser,
}) => {
  const [one, other] = await Promise.all([browser.newPage(), browser.newPage()])
  await openConsole(one, 'home-editor')
  await one.getByRole('tab', { name: 'Контент' }).click()
  await one.getByRole('button', { name: 'Добавить элемент' }).click()
  const key = `hidden_${Date.now()}`
  await one.getByLabel('Ключ контента').fill(key)
  await one.getByLabel('Содержимое').fill('Спрятано')
  // Flips the entry to inactive, which makes it one of the hidden texts that later saves must not
  // drop.
  await one.getByLabel('Активен').press('Space')
  await one.getByRole('button', { name: 'Сохранить', exact: true }).click()
  await expect(one.getByRole('article', { name: key })).toContainText('Неактивен')

  // Opened only after the hidden entry is stored, so both editors start from the same saved page.
  await openConsole(other, 'home-editor')
  await one.getByRole('tab', { name: 'Герой' }).click()
  const title = (page: Page) => page.getByLabel('Главный заголовок')
  await title(other).fill('Заголовок другого')
  await title(one).fill(`Заголовок первого, ${key}`)
  // The other editor has an unsaved title at this moment. He is told of the change, but his words
  // stay until he asks for the first one's version.
  await one.getByRole('button', { name: 'Сохранить изменения' }).click()
  await expect(other.getByText('Кто-то изменил это одновременно с вами')).toBeVisible()
  await expect(title(other)).toHaveValue('Заголовок другого')
  // Whoever presses before he can have read it meant what lay there before.
  await expect(async () => {
    await other.getByRole('button', { name: 'Загрузить его версию' }).click({ timeout: 500 })
    await expect(title(other)).toHaveValue(`Заголовок первого, ${key}`, { timeout: 500 })
  }).toPass()
  await other.getByRole('tab', { name: 'Контент' }).click()
  // The first editor's save of the title must have carried the inactive entry along, and the
  // other's reading must have brought it.
  await expect(other.getByRole('article', { name: key })).toContainText('Спрятано')
  await other.getByRole('button', { name: `Удалить: ${key}` }).click()
  await other.getByRole('dialog').getByRole('button', { name: 'Удалить' }).click()
  await expect(one.getByRole('article', { name: key })).toHaveCount(0)
  // Nobody else has it any more, so it is offered again until it is back.
  await other.context().setOffline(true)
  await other.getByRole('button', { name: /^Вернуть/ }).click()
  await expect(other.getByText('Не удалось вернуть')).toBeVisible()
  await other.context().setOffline(false)
  await expect(async () => {
    // A line that has just come back may still fail once.
    const offer = other.getByRole('button', { name: /^Вернуть/ })
    // The offer may be gone because the last press succeeded; pressing blindly would then wait for
    // a button that no longer comes.
    if (await offer.isVisible()) await offer.click()
    await expect(other.getByRole('article', { name: key })).toContainText('Спрятано', { timeout: 2000 })
  }).toPass()

  // What nobody has changed stays the page's own, though it was stored with the rest.
  // The server brings the texts with the page, and keeps it for some seconds.
  await other.route('**/rest/v1/cms_content*', (route) => route.abort())
  // The page is opened anew in each attempt, since a copy served too early would not change by
  // waiting.
  await expect(async () => {
    await other.goto('/')
    await expect(other.getByRole('heading', { level: 1 })).toHaveText(`Заголовок первого, ${key}`, {
      timeout: 1000,
    })
  }).toPass()
  await expect(other.getByText('с рейтинговой системой RPS')).toBeVisible()
})

// Both halves flip a checkbox twice, so the picture ends as it began and the integration ends
// inactive.
test('a hidden picture leaves the open gallery; an integration keeps its keys and never shows them', async ({
  browser,
}) => {
  const [visitor, editor] = await Promise.all([browser.newPage(), browser.newPage()])
  await visitor.goto('/gallery?mode=aggregator')
  const picture = visitor.getByRole('main').getByRole('button', { name: 'Бар' })
  // Seen once before the first change, so that its absence afterwards means that it was taken
  // away.
  await expect(picture).toBeVisible()
  await openConsole(editor, 'gallery')
  const card = editor.getByRole('article', { name: 'Бар' })
  // The value is the state expected after the press: first hidden, then shown again.
  for (const isShown of [false, true]) {
    await card.getByRole('button', { name: /Изменить/ }).click()
    await editor.getByLabel('Активно').press('Space')
    await editor.getByRole('button', { name: 'Обновить' }).click()
    await expect(picture).toHaveCount(isShown ? 1 : 0)
  }

  const name = `Касса ${Date.now()}`
  await editor.goto('/admin?tab=integrations')
  await editor.getByRole('button', { name: 'ЮKassa' }).click()
  await editor.getByLabel('Название').fill(name)
  await editor.getByLabel('API ключи').fill('{"shop_id": "1001", "secret_key": "live_777"}')
  await editor.getByRole('button', { name: 'Сохранить' }).click()
  await editor.getByRole('tab', { name: 'Платежная система' }).click()
  const integration = editor.getByRole('article', { name })
  for (const isActive of [true, false]) {
    await integration.getByRole('button', { name: /Изменить/ }).click()
    // The form gives the secret back empty, and in that state it is saved. The masked value below
    // must still be there afterwards, so an empty field has not wiped the stored key.
    await expect(editor.getByLabel('API ключи')).toHaveValue(/"secret_key": ""/)
    await editor.getByLabel('Активна').press('Space')
    await editor.getByRole('button', { name: 'Сохранить' }).click()
    await expect(integration).toContainText(isActive ? 'Не проверена' : 'Неактивна')
    await expect(integration).toContainText('secret_key: ***hidden***')
  }
  // Counted once more at the end, over the whole page, after the integration has been opened and
  // saved twice.
  await expect(editor.getByText('live_777')).toHaveCount(0)
})

test('Back asks before it takes away what was typed', async ({ page }) => {
  await openConsole(page, 'gallery')
  await expect(page.getByRole('heading', { name: 'Управление галереей' })).toBeVisible()
  await page.getByRole('button', { name: 'Отзывы' }).press('Enter')
  const name = page.getByLabel('Имя')
  await name.fill('Анна')
  // Called inside the page, history.back() returns at once, so the test is free to answer the
  // question that holds the step up.
  await page.evaluate(() => history.back())
  await page.getByRole('button', { name: 'Вернуться' }).click()
  await expect(name).toHaveValue('Анна')
  // Staying must have left the history as it was, or this second step would lead elsewhere.
  await page.evaluate(() => history.back())
  await page.getByRole('button', { name: 'Не сохранять' }).click()
  await expect(page.getByRole('heading', { name: 'Управление галереей' })).toBeVisible()
})

test('who answers for the site and how it is reached are entered in the console, and visitors see both', async ({
  browser,
  page,
}) => {
  await openConsole(page, 'settings')
  // The last seven digits of the clock make the number: 1700000123456 gives +7 900 0123456. An
  // earlier run's number is thus not taken for the one just saved.
  const phone = `+7 900 ${String(Date.now()).slice(-7)}`
  await page.getByLabel('Телефон').fill(phone)
  await page.getByRole('button', { name: 'Сохранить' }).click()
  await expect(page.getByText('Настройки сохранены').first()).toBeVisible()
  const visitor = await browser.newPage()
  // Opened before the email is changed and not reloaded, so the new address has to reach a page
  // that is already open.
  await visitor.goto('/')
  await page.goto('/admin?tab=contact-footer')
  await page.getByLabel('Email').fill('hall@example.com')
  await page.getByRole('button', { name: 'Сохранить все изменения' }).click()
  await expect(visitor.getByRole('link', { name: 'hall@example.com' })).toBeVisible()
  await visitor.getByRole('link', { name: 'Оферта' }).first().click()
  await expect(visitor.getByText(phone)).toBeVisible()
})

test('an open «О нас» says what its editor writes, and speaks for itself where he leaves nothing', async ({
  browser,
  page,
}) => {
  const visitor = await browser.newPage()
  await visitor.goto('/about?mode=aggregator')
  await openConsole(page, 'about-editor')
  // The second round clears the field written in the first, and the page must then fall back to
  // its own 1000+ and not show a gap.
  for (const [written, shown] of [
    ['77 клубов', '77 клубов'],
    ['', '1000+'],
  ] as const) {
    await page.getByLabel('Заголовок 1', { exact: true }).fill(written)
    await page.getByRole('button', { name: 'Сохранить изменения' }).click()
    await expect(visitor.getByText(shown)).toBeVisible()
  }
  await page.getByRole('tab', { name: 'Наша история' }).click()
  await page.getByLabel('Первый абзац').fill('Началось с одного стола')
  await page.getByRole('button', { name: 'Сохранить изменения' }).click()
  await expect(visitor.getByText('Началось с одного стола')).toBeVisible()
})
