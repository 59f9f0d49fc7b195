/*
 * Drives one long scenario through the club panel in two pages: an owner founds a club, fills its
 * roster, runs a tournament to its end and appoints a friend, who accepts and is later let go. The
 * steps form a chain, since each builds on what the earlier ones stored: the roster supplies the
 * entrants, and the friend has to be a member before he can be named. The time stamp in the names
 * keeps one run apart from another on the same backend.
 */
import { arrive } from '../accounts.ts'
import { openSection } from '../director.ts'
import { expect, IN_A_MONTH, type Page, test } from '../test.ts'

/**
 * A string matches any button whose name contains it, whatever the case, and the first match is
 * clicked. Where a longer label could match as well, the callers pass an anchored pattern:
 * «Создать клуб» would also match «Создать клуб бесплатно».
 */
const press = (page: Page, name: string | RegExp) => page.getByRole('button', { name }).first().click()
const openTab = (page: Page, name: string) =>
  page.locator('aside').getByRole('button', { name, exact: true }).click()

test('somebody founds a club, plays a first tournament there and names a director', async ({
  browser,
  request,
}) => {
  const mark = Date.now()
  const [{ page: owner }, { page: friend, email }] = await Promise.all([
    arrive(browser, request, `Хозяйка ${mark}`, '/club-admin'),
    arrive(browser, request, `Друг ${mark}`, '/club-admin'),
  ])

  await press(owner, 'Создать клуб бесплатно')
  // The first try uses a name that is already taken, and the form has to stay open for the second
  // one.
  await owner.getByLabel('Название клуба').fill('Полночь')
  await press(owner, /^Создать клуб$/)
  await expect(owner.getByText('Клуб с таким названием уже есть')).toBeVisible()
  await owner.getByLabel('Название клуба').fill(`Клуб ${mark}`)
  await press(owner, /^Создать клуб$/)
  await expect(owner.getByRole('heading', { level: 1, name: `Клуб ${mark}` })).toBeVisible()

  // The wins in the file run 0, 1, 2 and round again, as index % 3 gives them. The import button
  // has to end in (300), so not one row may be turned down.
  const guests = Array.from({ length: 300 }, (_, index) => `Гость ${mark}-${index + 1}`)
  await openTab(owner, 'Игроки')
  await press(owner, 'Excel')
  await owner.locator('input[type=file]').setInputFiles({
    name: 'roster.csv',
    mimeType: 'text/csv',
    buffer: Buffer.from(
      ['Покерный ник;Победы', ...guests.map((name, index) => `${name};${index % 3}`)].join('\n'),
    ),
  })
  await press(owner, /\(300\)$/)
  await expect(owner.getByText('Результат импорта')).toBeVisible()
  await owner.getByRole('dialog').getByRole('button', { name: 'Закрыть' }).last().click()
  await press(owner, 'Добавить')
  await owner.getByLabel('Покерный ник').fill(`Друг ${mark}`)
  await owner.getByLabel('Email').fill(email)
  await owner.getByLabel('Email').blur()
  // Whom the address leads to is shown first, and only then added.
  await expect(owner.getByText(`Найден игрок «Друг ${mark}»`)).toBeVisible()
  await press(owner, 'Привязать к клубу')
  // 302 is the 300 imported guests, the friend and the founder, who counts as a player of his own
  // club.
  await expect(owner.getByText('302 игрока')).toBeVisible()
  // Who signs up while his name stands in the form is found when it is sent.
  const late = `Поздний ${mark}`
  await press(owner, 'Добавить')
  await owner.getByLabel('Покерный ник').fill(late)
  // The wait begins before the field is left, or a quick answer could be missed. The late player
  // signs up after that answer, so the form still believes that nobody has his name.
  const lookup = owner.waitForResponse(/\/rpc\/find_players/)
  await owner.getByLabel('Покерный ник').blur()
  await lookup
  await arrive(browser, request, late, '/')
  await press(owner, 'Создать и добавить')
  // The first sending adds nobody: it brings up the player who was found, and the second button
  // links him.
  await expect(owner.getByText(`Найден игрок «${late}»`)).toBeVisible()
  await press(owner, 'Привязать к клубу')
  await expect(owner.getByText('303 игрока')).toBeVisible()

  await openTab(owner, 'Турниры')
  await press(owner, 'Создать турнир')
  await owner.getByLabel('Название мероприятия').fill('Первый вечер')
  await owner.getByLabel('Время начала').fill(IN_A_MONTH)
  await owner.getByRole('dialog').getByRole('button', { name: 'Создать турнир' }).click()
  const card = owner.getByRole('article', { name: 'Первый вечер' })
  await card.getByRole('button', { name: 'Опубликовать' }).click()
  // Until he says so, nobody in the city sees what he has just published.
  await press(owner, 'Показать')
  await expect(owner.getByText('Клуб и его турниры видны в афише')).toBeVisible()
  await card.getByRole('button', { name: 'Управление' }).click()
  await openSection(owner, 'Игроки')
  await press(owner, 'Список')
  // Nine entrants: the friend and the first eight guests. The 9 000 in the finance row below fits
  // nine entries of 1 000.
  const names = [`Друг ${mark}`, ...guests.slice(0, 8)]
  await owner.getByLabel('Список игроков').fill(names.join('\n'))
  await press(owner, /^Добавить всех/)
  await owner.getByRole('dialog').getByRole('button', { name: 'Закрыть' }).last().click()
  await owner.getByRole('tab', { name: /^Регистрация/ }).click()
  await press(owner, /^Подтвердить всех/)
  await openSection(owner, 'Обзор')
  await press(owner, 'Начать')
  await press(owner, 'Начать сейчас')
  await press(owner, 'Завершить')
  await owner.getByRole('dialog').getByRole('button', { name: 'Завершить' }).click()
  await expect(owner.getByText('Турнир завершён!')).toBeVisible()

  await openTab(owner, 'Дашборд')
  await expect(owner.getByText('Турниры · 1 завершено')).toBeVisible()
  await openTab(owner, 'Лидерборд')
  // Row 0 is the header. The test doesn't settle who leads, so either kind of name will do.
  await expect(owner.getByRole('row').nth(1)).toContainText(/Друг|Гость/)
  await openTab(owner, 'Финансы')
  await expect(owner.getByRole('row', { name: /^Первый вечер/ })).toContainText('9 000')
  await openTab(owner, 'Аудит')
  await expect(owner.getByText('Завершён турнир «Первый вечер»')).toBeVisible()

  await openTab(owner, 'Персонал')
  await press(owner, 'Добавить')
  await owner.getByLabel('Поиск участника клуба').fill('друг')
  await owner
    .getByRole('listitem')
    .filter({ hasText: `Друг ${mark}` })
    .getByRole('button', { name: 'Назначить' })
    .click()
  await expect(owner.getByText('Ждёт согласия')).toBeVisible()

  await friend.reload()
  await press(friend, 'Посмотреть')
  await press(friend, 'Согласиться')
  await expect(friend.getByRole('heading', { level: 1, name: `Клуб ${mark}` })).toBeVisible()
  const sections = friend.locator('aside').getByRole('button')
  await expect(sections.filter({ hasText: 'Аудит' })).toBeVisible()
  // A count of zero would also hold before the sidebar is drawn, so the audit section is awaited
  // first.
  await expect(sections.filter({ hasText: /Персонал|Настройки/ })).toHaveCount(0)
  await expect(owner.getByText('Ждёт согласия')).toBeHidden()

  // Who is let go loses the panel at once.
  await press(owner, /^Действия: Друг/)
  await owner.getByRole('menuitem', { name: 'Удалить' }).click()
  // The friend's page isn't reloaded here, so it has to learn of the removal by itself.
  await expect(friend.getByText('у вас нет прав управления')).toBeVisible()
})
