/*
 * Tests how a club recognises people it already knows: by phone in the form, by rows of an
 * imported file, by the address of an invitation and by the name the club itself gave them. The
 * first test is a chain on one player, whose rating of 1 450 or 2 000 shows which step last wrote
 * to him. The other two join a record that the club made beforehand to an account that signs up
 * later with the same email.
 */
import writeExcelFile from 'write-excel-file/universal'
import { openLetter, signIn, signUp } from '../accounts.ts'
import { addTournament, signInToBackend } from '../backend.ts'
import { openClubTournament, openSection } from '../director.ts'
import { loseAnswer } from '../line.ts'
import { expect, test } from '../test.ts'

test('the club knows its people again: one by one, and from a file that is stored twice', async ({
  page,
}) => {
  const mark = Date.now()
  // The last ten digits of the time stamp make a phone of its own for each run: 1767225612345
  // gives +77225612345.
  const phone = `+7${mark.toString().slice(-10)}`
  await signIn(page, 'owner@tavrello.local')
  await page.goto('/club-admin')
  await page.locator('aside').getByRole('button', { name: 'Игроки', exact: true }).click()

  // Both locators are looked up anew at each use, so form means whichever dialog is open at the
  // moment.
  const row = page.getByRole('table', { name: 'Участники клуба' }).getByRole('row', { name: `Акула ${mark}` })
  const form = page.getByRole('dialog')
  await page.getByRole('button', { name: 'Добавить', exact: true }).click()
  await form.getByLabel('Покерный ник').fill(`Акула ${mark}`)
  await form.getByLabel('Телефон').fill(phone)
  await form.getByLabel('Рейтинг').fill('1450')
  // The handler takes the first such call and leaves later ones alone. The player must still be
  // added once: with two matching rows the check of the row would fail, as a locator there has to
  // find exactly one.
  await page.route('**/rpc/add_club_player', loseAnswer, { times: 1 })
  await form.getByRole('button', { name: 'Создать и добавить' }).click()
  await expect(page.getByText(`Игрок "Акула ${mark}" добавлен в клуб`)).toBeVisible()
  await expect(row).toContainText('1 450')

  const remove = async () => {
    await row.getByRole('button', { name: /^Действия/ }).click()
    await page.getByRole('menuitem', { name: 'Удалить' }).click()
    // Waiting for the row to go keeps the next step, restoring or adding, from starting on a list
    // that is still changing.
    await expect(row).toBeHidden()
  }
  await remove()
  await page.getByRole('button', { name: /^Вернуть/ }).click()
  await expect(row).toBeVisible()
  // He is removed again so that the form below has to find him outside the club.
  await remove()

  await page.getByRole('button', { name: 'Добавить', exact: true }).click()
  await form.getByLabel('Покерный ник').fill('Старый знакомый')
  // The same phone in another spelling, 8 7225612345 for +77225612345, and under a different
  // nickname, so the digits alone can lead to him.
  await form.getByLabel('Телефон').fill(phone.replace('+7', '8 '))
  await form.getByLabel('Телефон').blur()
  await expect(form.getByText(`Найден игрок «Акула ${mark}» в глобальной базе`)).toBeVisible()
  await form.getByRole('button', { name: 'Привязать к клубу' }).click()
  // Nobody typed the rating this time: it has to come back with the player.
  await expect(row).toContainText('1 450')

  // The rows are a known player with a new rating that has a space in it, two people who share a
  // name but not a phone, and a name that begins like a formula and has neither phone nor rating.
  const file = `Ник;Телефон;Рейтинг
Акула ${mark};${phone};2 000
Иван;${phone.slice(0, -4)}0001;
Иван;${phone.slice(0, -4)}0002;300
=1+1 ${mark};;`
  const cells = file.split('\n').map((line) => line.split(';').map((value) => (value ? { value } : null)))
  // Bookkeeping programs save such pages as tables, with cells that are joined.
  const webPage = `<table><tr><td colspan="2">${file.replaceAll('\n', '<tr><td colspan="2">').replaceAll(';', '<td>')}</table>`
  // The table is on the second sheet, under a title row, so the importer has to look for the
  // header itself.
  const workbook = writeExcelFile([
    { sheet: 'Обложка', data: [[{ value: 'Список клуба' }]] },
    { sheet: 'Игроки', data: [[{ value: 'Июль 2026' }], ...cells] },
  ])
  await page.getByRole('button', { name: 'Excel' }).click()
  // In the first round three of the four rows are new and get added. The second brings the same
  // rows in another format, and now all four are in the club.
  for (const [content, groups, action, outcome] of [
    [
      new Blob([webPage]),
      ['Все: 4', 'Новые: 3', 'Уже в клубе: 1'],
      'Импортировать (3)',
      '3 добавлено, 1 пропущено, 0 ошибок',
    ],
    [
      await workbook.toBlob(),
      ['Все: 4', 'Уже в клубе: 4'],
      'Импортировать (1)',
      '1 добавлено, 3 пропущено, 0 ошибок',
    ],
  ] as const) {
    const buffer = Buffer.from(await content.arrayBuffer())
    // Both files go under a .csv name and type, though one holds a web page and the other a
    // workbook, so neither name nor type tells the format.
    await form.locator('input').setInputFiles({ name: 'клуб.csv', mimeType: 'text/csv', buffer })
    const shown = form.getByRole('group', { name: 'Какие строки показать' })
    // The list has to match in number and order, so the second round may show no button for new
    // players.
    await expect(shown.getByRole('button')).toHaveText([...groups])
    if (action === 'Импортировать (1)') {
      // The click turns his row from skipped to imported. The button then counts (1), the outcome
      // is 1 added and 3 skipped, and his rating becomes 2 000.
      await form
        .getByRole('row', { name: `Акула ${mark}` })
        .getByRole('button', { name: 'Пропустить' })
        .click()
    }
    await form.getByRole('button', { name: action }).click()
    await expect(page.getByText(`Импорт: ${outcome}`)).toBeVisible()
    await form.getByRole('button', { name: 'Закрыть' }).last().click()
    // Opened again for the next round, and after the last one closed below the loop.
    await page.getByRole('button', { name: 'Excel' }).click()
  }
  await form.getByRole('button', { name: 'Закрыть' }).click()
  await expect(row).toContainText('2 000')

  await page.getByRole('button', { name: 'Excel' }).click()
  await form.getByRole('button', { name: 'Отменить импорт (1)' }).click()
  await form.getByRole('button', { name: 'Отменить импорт', exact: true }).click()
  await expect(page.getByText('Импорт отменён')).toBeVisible()
  await form.getByRole('button', { name: 'Закрыть' }).click()
  // Undoing an import that changed a member gives him his former rating back and leaves him in the
  // club.
  await expect(row).toContainText('1 450')
})

test('a director who was named by his address finds the invitation when he signs up', async ({
  browser,
  page,
  request,
}) => {
  const email = `director.${Date.now()}@example.com`
  await signIn(page, 'owner@tavrello.local')
  await page.goto('/club-admin?tab=players')
  const form = page.getByRole('dialog')
  await page.getByRole('button', { name: 'Добавить', exact: true }).click()
  await form.getByLabel('Покерный ник').fill('Анна Вербицкая')
  await form.getByLabel('Покерный ник').blur()
  await expect(form.getByText('в глобальной базе')).toBeVisible()
  // The name alone finds somebody known already. Refusing him makes a second person of that name,
  // whom the search for staff below tells apart by the email.
  await form.getByRole('button', { name: 'Это другой человек' }).click()
  await form.getByLabel('Email').fill(email)
  await form.getByRole('button', { name: 'Создать и добавить' }).click()
  await expect(page.getByText('Игрок "Анна Вербицкая" добавлен в клуб')).toBeVisible()
  await page.locator('aside').getByRole('button', { name: 'Персонал' }).click()
  await page.getByRole('button', { name: 'Добавить', exact: true }).click()
  await form.getByLabel('Поиск участника клуба').fill('вербицкая')
  await form
    .getByRole('listitem')
    .filter({ hasText: email })
    .getByRole('button', { name: 'Назначить' })
    .click()
  await expect(page.getByText('Ждёт согласия')).toBeVisible()

  const director = await browser.newPage()
  // She signs up under another name, so nothing but the address ties her to the invitation.
  await signUp(director, 'Лариса', email, 'long-password')
  await openLetter(director, request, email)
  await director.getByRole('button', { name: 'Посмотреть' }).click()
  await director.getByRole('button', { name: 'Согласиться' }).click()
  await director.getByRole('link', { name: /Полночь/ }).click()
  await expect(director.getByRole('banner')).toContainText('Полночь')
  await expect(page.getByText('Ждёт согласия')).toBeHidden()
})

test('the desk finds a regular by the name that the club gave him, whatever he calls himself now', async ({
  browser,
  page,
  request,
}) => {
  const mark = Date.now()
  const email = `kim.${mark}@example.com`
  const backend = await signInToBackend(request)
  const { id, clan_id } = await addTournament(backend, `Вечер Кима ${mark}`)
  // The club's name for him is stored before he has an account. He then signs up with the same
  // email and calls himself something else.
  await backend.write('rpc/add_club_player', {
    p_clan_id: clan_id,
    p_person: { name: `Сергей Ким ${mark}`, email },
  })
  await signUp(page, `Киса ${mark}`, email, 'long-password')
  await openLetter(page, request, email)
  await expect(page.getByText(`Киса ${mark}`).first()).toBeVisible()

  const desk = await openClubTournament(browser, 'owner@tavrello.local', `Вечер Кима ${mark}`)
  await openSection(desk, 'Игроки')
  await desk.getByRole('button', { name: 'Добавить участников' }).click()
  // Small letters and the surname first: the search has to match words, not the name as it was
  // written.
  await desk.getByLabel('Поиск участников').fill(`ким сергей ${mark}`)
  const found = desk.getByRole('dialog').getByRole('listitem')
  // A list with one pattern demands exactly one hit, which shows his own name and the club's name
  // for him.
  await expect(found).toHaveText([new RegExp(`Киса ${mark}.*в клубе: Сергей Ким ${mark}`)])
  await found.getByRole('button', { name: 'Добавить' }).click()
  const readEntries = () =>
    backend.read(`tournament_registrations?tournament_id=eq.${id}&select=player:players(name)`)
  // Polled, because the click returns before the entry is stored. The comparison also fails if he
  // is entered twice.
  await expect.poll(readEntries).toEqual([{ player: { name: `Киса ${mark}` } }])
})
