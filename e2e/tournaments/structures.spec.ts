/*
 * Checks that blind levels, re-entry settings, prizes and templates survive being edited from
 * several windows. The first test carries one structure along a chain: a template written to the
 * backend, a tournament made from it and changed on a desktop, a new template saved from that, and
 * a second tournament made on a phone. It then sets two windows against each other over the levels
 * and edits the prize shares. The second test lets two directors save the same template. After the
 * edits the stored rows are read from the backend, so a form that merely looks right isn't enough.
 */
import { signInToBackend } from '../backend.ts'
import { openDirectorPanel, openSection } from '../director.ts'
import { expect, IN_A_MONTH, type Page, test } from '../test.ts'

/** Names unlike any others, so that the road can be taken again on the same server. */
const mark = Date.now()
/**
 * Tournaments are looked up by name in the backend and in the list, so two of the same name would
 * break the checks.
 */
const FIRST = `Первый ${mark}`
const SECOND = `Второй ${mark}`
const OWN_LEVELS = `Свои уровни ${mark}`

/**
 * A big blind of 0 marks a break, so level 4 is one. The others get half as small blind, 50/100 at
 * level 1, and all last 900 seconds, a quarter of an hour.
 */
const TEMPLATE = {
  name: `Клубный вечер ${mark}`,
  tournament_format: 'reentry-additional',
  reentry_fee: 500,
  reentry_chips: 12_000,
  reentry_end_level: 4,
  addon_enabled: true,
  additional_fee: 700,
  additional_chips: 20_000,
  additional_level: 5,
  custom_blind_levels: [100, 200, 300, 0, 400, 600].map((big_blind, index) => ({
    level: index + 1,
    small_blind: big_blind / 2,
    big_blind,
    ante: 0,
    duration: 900,
    is_break: !big_blind,
  })),
}

const press = (page: Page, name: string) => page.getByRole('button', { name, exact: true }).click()
/**
 * Confined to the open dialog, because the page behind it may have a field with the same label.
 */
const fill = (page: Page, label: string, value: string) =>
  page.getByRole('dialog').getByLabel(label, { exact: true }).fill(value)
const openTab = (page: Page, name: string) => page.getByRole('dialog').getByRole('tab', { name }).click()

/** Before it stand all that are nearer, and a long list draws only what is close to the screen. */
async function chooseTournament(page: Page, name: string) {
  const card = page.getByRole('button', { name, exact: true })
  await expect(async () => {
    // Answers at once without waiting, so a card already on the screen costs no scrolling.
    if (await card.isVisible()) return
    await page.evaluate(() => {
      // The slack of 2 pixels allows for scroll positions that are fractions and never quite add
      // up to the full height.
      const isAtEnd = scrollY + innerHeight >= document.documentElement.scrollHeight - 2
      // Goes down two screens at a time and starts over from the top at the end, so a card that
      // was drawn late or skipped gets another chance.
      scrollTo(0, isAtEnd ? 0 : scrollY + 2 * innerHeight)
    })
    // Half a second for the list to draw. If the card isn't there by then, the failure makes
    // toPass scroll on.
    await expect(card).toBeVisible({ timeout: 500 })
  }).toPass()
  await card.click()
}

/**
 * The caller's settle runs while the dialog is open and may leave it on another tab, which is why
 * the main tab is opened again before name and time are filled in. Ends with the new tournament
 * chosen and its management section open.
 */
async function createTournament(page: Page, name: string, settle: () => Promise<void>) {
  await openSection(page, 'Турниры')
  await press(page, 'Новый турнир')
  await settle()
  await openTab(page, 'Основное')
  await fill(page, 'Название мероприятия *', name)
  await fill(page, 'Время начала *', IN_A_MONTH)
  await press(page, 'Создать турнир')
  await expect(page.getByText('Мероприятие создано')).toBeVisible()
  await chooseTournament(page, name)
  await openSection(page, 'Управление')
}

test('a tournament keeps its structure and prizes, whoever edits them and wherever', async ({
  browser,
  request,
}) => {
  const { read, write } = await signInToBackend(request)
  const openWindow = (width: number) =>
    openDirectorPanel(browser, undefined, { viewport: { width, height: 844 } })
  /** Big blinds, and the minutes of breaks, as they are stored. */
  const storedLevels = async (name: string) => {
    // The levels come nested in the tournament and are sorted by the query. A break of 720 seconds
    // turns into "12 мин", a playing level into its big blind, so one flat list shows order and
    // kind.
    const [{ blind_levels }] = await read(
      `tournaments?name=eq.${name}&select=blind_levels(*)&blind_levels.order=level`,
    )
    return blind_levels.map((row: { is_break: boolean; duration: number; big_blind: number }) =>
      row.is_break ? `${row.duration / 60} мин` : row.big_blind,
    )
  }
  await write('tournament_templates', TEMPLATE)

  const desktop = await openWindow(1280)
  await createTournament(desktop, FIRST, async () => {
    const reentry = desktop.getByRole('article', { name: 'Повторный вход (Re-entry)' })
    await press(desktop, `${TEMPLATE.name} +структура`)
    await expect(reentry.getByLabel('Фишки')).toHaveValue('12 000')
    await desktop.getByRole('combobox', { name: 'Формат турнира' }).click()
    await desktop.getByRole('option', { name: 'Фризаут' }).click()
    // A freezeout hides the re-entry fields. Going on to a knockout must bring them back with the
    // template's 12 000, not empty.
    await expect(reentry).toBeHidden()
    await desktop.getByRole('combobox', { name: 'Формат турнира' }).click()
    await desktop.getByRole('option', { name: 'Нокаут' }).click()
    await expect(reentry.getByLabel('Фишки')).toHaveValue('12 000')

    await fill(desktop, 'RPS за каждое выбивание', '30')

    await openTab(desktop, 'Блайнды')
    // Three big blinds go up by 50 each, and the break at level 4 is cut from 15 minutes to 12.
    // Levels 5 and 6 stay untouched, to show that the rest of the template came along.
    await fill(desktop, 'BB, уровень 1', '150')
    await fill(desktop, 'BB, уровень 2', '250')
    await fill(desktop, 'BB, уровень 3', '350')
    await fill(desktop, 'Время, уровень 4', '12')
  })
  expect(await storedLevels(FIRST)).toEqual([150, 250, 350, '12 мин', 400, 600])
  const [first] = await read(`tournaments?name=eq.${FIRST}`)
  // The fee of 500 was never typed here: it comes from the template and has outlived both changes
  // of format. The template's single level 5 for the add-on is expected in two columns.
  expect(first).toMatchObject({
    tournament_format: 'knockout',
    knockout_bounty: 30,
    reentry_fee: 500,
    additional_start_level: 5,
    additional_level: 5,
    start_time: `${IN_A_MONTH}:00+03:00`,
  })
  await press(desktop, 'Сохранить как шаблон')
  await fill(desktop, 'Название шаблона *', OWN_LEVELS)
  await press(desktop, 'Сохранить')

  const phone = await openWindow(390)
  await createTournament(phone, SECOND, async () => {
    await openTab(phone, 'Структура')
    // Picked by its bare name, this template has to bring the levels as edited on the desktop, not
    // those of the template they began from.
    await press(phone, OWN_LEVELS)
  })
  expect(await storedLevels(SECOND)).toEqual([150, 250, 350, '12 мин', 400, 600])

  // The phone changes a level that the desktop has removed meanwhile.
  await phone.reload()
  await openSection(phone, 'Турниры')
  await chooseTournament(phone, FIRST)
  await openSection(phone, 'Управление')
  // Level 2 is 250 at this point. Once level 1 is deleted, the former level 3 moves up to second
  // place, and the open form has to say so.
  await press(phone, 'Действия: уровень 2')
  await phone.getByRole('menuitem', { name: 'Редактировать' }).click()
  await fill(phone, 'Большой блайнд', '275')
  await press(desktop, 'Удалить: уровень 1')
  // The small blind is still 150, half of the template's 300: raising the big blind to 350 had
  // left it alone.
  await expect(phone.getByText('Теперь здесь Ур.2: 150/350')).toBeVisible()
  await expect(phone.getByLabel('Большой блайнд')).toHaveValue('275')
  await press(phone, 'Отмена')
  // Cancelled, so the 275 is nowhere to be found, and the deletion has moved everything up by one.
  expect(await storedLevels(FIRST)).toEqual([250, 350, '12 мин', 400, 600])

  const players = await write(
    'players?select=id',
    Array.from({ length: 8 }, (_, index) => ({ name: `Призёр ${index} ${mark}` })),
  )
  const entries = players.map(({ id }: { id: string }) => ({ player_id: id, tournament_id: first.id }))
  await write('tournament_registrations', entries)
  await expect(desktop.getByText('Призовых мест: 3 из 8 игроков')).toBeVisible()
  await press(desktop, 'Редактировать')
  // With 45 and 35 typed in, 20 percent remain for third place to make the 100.0% checked below.
  await desktop.getByLabel('Процент, 1 место').fill('45')
  await desktop.getByLabel('Процент, 2 место').fill('35')
  await press(desktop, 'Сохранить')
  await expect(desktop.getByRole('switch')).not.toBeChecked()
  // Reloaded, so the table has to come from what was saved and not from the state of the page.
  await desktop.reload()
  await openSection(desktop, 'Управление')
  // 45 percent of 800 is 360. The dots in the pattern match any character, so the decimal sign may
  // be a point or a comma.
  await expect(desktop.getByRole('row', { name: /1 место.*45.0%.*360/ })).toBeVisible()
  await expect(desktop.getByRole('row', { name: /Итого.*100.0%.*800.RPS/ })).toBeVisible()
})

test('of two directors who change one template at once, the second hears of it and both keep their changes', async ({
  browser,
  request,
}) => {
  const { read, write } = await signInToBackend(request)
  const name = `Вдвоём ${mark}`
  await write('tournament_templates', { ...TEMPLATE, name })
  const openTemplate = async () => {
    const page = await openDirectorPanel(browser)
    await page.goto('/vovivudu?tab=tournaments&list=templates')
    await page.getByRole('article', { name }).getByRole('button', { name: 'Изменить' }).click()
    return page
  }
  // Both forms must be open before anything is saved; otherwise the second would start from the
  // first one's change and there would be no conflict.
  const [first, second] = await Promise.all([openTemplate(), openTemplate()])
  await fill(first, 'Buy-in (₽)', '2500')
  await fill(second, 'Стартовый стек', '30000')
  await press(first, 'Сохранить')
  await expect(first.getByText('Шаблон сохранён')).toBeVisible()
  // The first attempt is turned down with a notice, and the form takes over the colleague's 2 500.
  // Pressing again then stores that together with the second director's own 30 000.
  await press(second, 'Сохранить')
  await expect(second.getByText('Шаблон только что изменил')).toBeVisible()
  await expect(second.getByLabel('Buy-in (₽)')).toHaveValue('2 500')
  await press(second, 'Сохранить')
  await expect(second.getByText('Шаблон сохранён')).toBeVisible()
  const [stored] = await read(`tournament_templates?name=eq.${name}`)
  expect(stored).toMatchObject({ participation_fee: 2500, starting_chips: 30_000 })
})
