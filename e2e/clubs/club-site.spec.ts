/*
 * Follows a club from opening its own subdomain to letting visitors in, in one long test with
 * three people. The owner changes settings, papers and content; a visitor on a phone registers at
 * the club's address and accepts its papers; a neighbour reaches the same papers from the common
 * tournament list. The order matters, since later steps count on what is already accepted, hidden
 * or saved, and the backend is read in between to see what was really stored.
 */
import { arrive, openLetter } from '../accounts.ts'
import { publishTournament, signInToBackend } from '../backend.ts'
import { expect, type Page, test } from '../test.ts'

/**
 * Asks for nothing but getByRole, so a dialog or a region can stand in for the page and narrow the
 * search.
 */
const press = (page: Pick<Page, 'getByRole'>, name: string | RegExp) =>
  page.getByRole('button', { name }).first().click()
const openTab = (page: Page, name: string) =>
  page.locator('aside').getByRole('button', { name, exact: true }).click()

async function saveDocument(owner: Page, name: string) {
  await owner.getByRole('tab', { name }).click()
  await owner.getByRole('article', { name }).getByRole('button', { name: 'Сохранить' }).click()
  // The message is awaited so that a visitor who reloads afterwards meets the saved paper.
  await expect(owner.getByText(`${name} сохранена`)).toBeVisible()
}

/**
 * Takes one paper, on a page or in a dialog. The title has to match in full, with its count if
 * there is one, so calls in a row also check the order of the papers.
 */
async function accept(player: Pick<Page, 'getByRole'>, title: string) {
  await expect(player.getByRole('heading', { level: 1 }).first()).toHaveText(title)
  // The text grows while it is formatted, so its end may move away once more.
  await expect(async () => {
    // The checkbox stays disabled until the end of the text is reached. Each try gives it one
    // second, and then End is pressed again.
    await player.getByRole('region').press('End')
    await expect(player.getByRole('checkbox')).toBeEnabled({ timeout: 1000 })
  }).toPass()
  await player.getByRole('checkbox').check()
  await press(player, /^Принимаю/)
}

test('a club opens its own address, and a visitor registers there, accepts its papers and is in', async ({
  browser,
  request,
  baseURL,
}) => {
  const mark = Date.now()
  const { page: owner } = await arrive(browser, request, `Хозяин ${mark}`, '/club-admin')
  await press(owner, 'Создать клуб бесплатно')
  await owner.getByLabel('Название клуба').fill(`Дом ${mark}`)
  await press(owner, /^Создать клуб$/)
  await openTab(owner, 'Настройки')
  await owner.getByLabel('Адрес поддомена').fill(`dom-${mark}`)
  await press(owner, 'Сохранить поддомен')
  await expect(owner.getByText(/^Поддомен .* сохранён/)).toBeVisible()
  await openTab(owner, 'Юр. документы')
  // With this on, a newcomer has to get through the papers before he sees the club.
  await owner.getByRole('switch', { name: 'Требовать согласие при входе' }).press('Space')
  await expect(owner.getByText('Согласие включено')).toBeVisible()

  const site = baseURL?.replace('127.0.0.1', `dom-${mark}.localhost`)
  const phone = { baseURL: site, viewport: { width: 390, height: 844 } } as const
  const player = await browser.newPage(phone)
  // He asks for the rating first, and has to land there after the registration, the letter and
  // both papers.
  await player.goto('/?tab=rating')
  await press(player, 'Войти через Email')
  await player.getByRole('tab', { name: 'Регистрация' }).click()
  const [name, email] = [`Гость ${mark}`, `${mark}@example.com`]
  await player.getByLabel('Имя игрока').fill(name)
  await player.getByLabel('Email').fill(email)
  await player.getByLabel('Пароль').fill('long-password')
  await player.getByLabel('Я согласен').check()
  await press(player, 'Создать аккаунт')
  await expect(player.getByText('Проверьте email для подтверждения регистрации')).toBeVisible()
  await openLetter(player, request, email)
  await accept(player, 'Договор оферты (1 из 2)')
  await accept(player, 'Политика конфиденциальности (2 из 2)')
  await expect(player.getByRole('heading', { level: 1, name: 'Рейтинг' })).toBeVisible()

  // One paper is saved anew, so he is asked for that one again and its title carries no count.
  await saveDocument(owner, 'Договор оферты')
  await player.reload()
  await accept(player, 'Договор оферты')
  await expect(player.getByRole('heading', { level: 1, name: 'Рейтинг' })).toBeVisible()

  // What a club has written and hidden isn't replaced by words that it never wrote.
  await openTab(owner, 'Контент')
  await owner.getByRole('tab', { name: 'Преимущества' }).click()
  await press(owner, 'Добавить')
  await owner.getByLabel('Заголовок').fill('Бар до утра')
  await owner.getByLabel('Активно').press('Space')
  await press(owner, 'Сохранить')
  await expect(owner.getByRole('heading', { name: 'Бар до утра' })).toContainText('Скрыто')
  await player.goto('/?tab=about')
  // The rules are awaited first: before the page is drawn, the stock phrase would be absent in any
  // case.
  await expect(player.getByRole('heading', { name: 'Правила клуба' })).toBeVisible()
  await expect(player.getByText('Станьте частью клуба')).toHaveCount(0)
  // Back on the rating, which the sidebar check further down expects to be current.
  await player.goBack()
  const backend = await signInToBackend(request)
  const { read } = backend
  const [known, ...others] = await read(`players?name=eq.${name}&select=clan_members(clan_id,role)`)
  // Exactly one player has this name, and accepting the papers has made him a plain member.
  expect(others).toEqual([])
  const [{ clan_id, role }] = known.clan_members
  expect(role).toBe('member')

  // Who has never seen the club's own site reads its papers before the club sees his contacts.
  await backend.change(`clans?id=eq.${clan_id}`, { is_public: true })
  const { id } = await publishTournament(backend, `Первый вечер ${mark}`, { clan_id })
  const { page: other } = await arrive(
    browser,
    request,
    `Сосед ${mark}`,
    `/tournaments?tournamentId=${id}&mode=aggregator`,
  )
  const details = other.getByRole('dialog', { name: `Первый вечер ${mark}` })
  const papers = other.getByRole('dialog', { name: 'Условия клуба' })
  await press(details, 'Записаться')
  // Declining the papers stops the registration, and the next attempt has to start with the first
  // paper again.
  await press(papers, 'Отмена')
  await expect(other.getByText('Сначала примите условия клуба')).toBeVisible()
  await press(details, 'Записаться')
  await accept(papers, 'Договор оферты (1 из 2)')
  await accept(papers, 'Политика конфиденциальности (2 из 2)')
  // He doesn't press the button a second time: accepting the last paper completes the
  // registration.
  await expect(details.getByText('Вы зарегистрированы')).toBeVisible()

  await openTab(owner, 'SEO')
  await owner.getByRole('tab', { name: 'Расширенные' }).click()
  await owner.getByLabel('Robots').fill('noindex, nofollow')
  await press(owner, 'Сохранить')
  await expect(owner.getByText('SEO настройки сохранены')).toBeVisible()
  // Fetched without a browser, so the tag has to be in the HTML as it is served and not added by a
  // script.
  const served = await request.get(`/club/${clan_id}`)
  expect(await served.text()).toContain('<meta name="robots" content="noindex, nofollow">')

  // Printed links name the address, so it doesn't go without a question.
  await openTab(owner, 'Настройки')
  await owner.getByLabel('Адрес поддомена').fill(`new-${mark}`)
  await press(owner, 'Сохранить поддомен')
  await expect(owner.getByRole('dialog')).toContainText(`dom-${mark}.localhost`)
  await owner.getByRole('dialog').getByRole('button', { name: 'Отмена' }).click()
  // Read from the backend, which tells what is stored whatever the field shows.
  expect((await read(`clans?id=eq.${clan_id}&select=subdomain`))[0].subdomain).toBe(`dom-${mark}`)

  await player.setViewportSize({ width: 1280, height: 800 })
  const sidebar = player.getByRole('complementary').first()
  await expect(sidebar.getByRole('button', { name: 'Рейтинг' })).toHaveAttribute('aria-current', 'page')

  // A slide lets people in, but not while it moves: they may have meant the one before.
  await player.setViewportSize(phone.viewport)
  await press(player, 'Главная')
  const slides = player.getByRole('region', { name: 'Ближайшие турниры' })
  // The scroll and the click are sent from inside the page, one right after the other, since
  // separate calls from the test could let the slides come to rest in between. After 600 ms a
  // click that was taken would show, as a loading mark or as a button that was replaced.
  const isUntouched = await slides.getByRole('button', { name: 'Записаться' }).evaluate(async (button) => {
    button.closest('ul')?.dispatchEvent(new Event('scroll'))
    for (const type of ['pointerdown', 'click'])
      button.dispatchEvent(new MouseEvent(type, { bubbles: true, cancelable: true, detail: 1 }))
    await new Promise((settled) => setTimeout(settled, 600))
    return button.isConnected && !button.hasAttribute('data-loading')
  })
  expect(isUntouched).toBe(true)
  // The same button at rest has to work, or the check above would pass for a dead one.
  await press(slides, 'Записаться')
  await expect(slides.getByRole('button', { name: 'Вы записаны' })).toBeVisible()
})
