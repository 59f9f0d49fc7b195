/*
 * Imports one CSV of ratings twice as the club's owner and reads the outcome from the ratings
 * list. The first round must create two players, the second must find and update those same two. A
 * timestamp in the nicks and the formula makes the rows new to the club and serves as the search
 * word at the end.
 */
import { signIn } from '../accounts.ts'
import { expect, test } from '../test.ts'

test('ratings from a file: each row is told its fate, and the same file again makes nobody twice', async ({
  page,
}) => {
  const mark = Date.now()
  const formula = `=HYPERLINK("http://${mark}.invalid")`
  const file = `Ник;Рейтинг;Имя
@fan${mark};1 200,5;Гость ${mark}
"${formula.replaceAll('"', '""')}";700;
@fan${mark};900;Двойник
rich${mark};1000000000;
poor${mark};много;`
  await signIn(page, 'owner@tavrello.local')
  await page.goto('/club-admin')
  await page.getByRole('button', { name: 'Рейтинги', exact: true }).first().click()
  await page.getByRole('tab', { name: 'Корректировки' }).click()
  await page.getByRole('tab', { name: 'Импорт' }).click()

  const shown = page.getByRole('group', { name: 'Какие строки показать' })
  for (const [preview, outcome] of [
    [['Все: 5', 'Новые: 2', 'С ошибкой: 3'], 'Обновлено: 0, Создано: 2, Пропущено: 3'],
    [['Все: 5', 'Найдено: 2', 'С ошибкой: 3'], 'Обновлено: 2, Создано: 0, Пропущено: 3'],
  ] as const) {
    const buffer = Buffer.from(file)
    await page
      .locator('input[type=file]')
      .setInputFiles({ name: 'рейтинги.CSV', mimeType: 'text/csv', buffer })
    await expect(shown.getByRole('button')).toHaveText([...preview])
    await expect(page.getByRole('cell', { name: 'Повторяет строку 2' })).toBeVisible()
    await page.getByRole('button', { name: 'Применить (2)' }).click()
    await expect(page.getByText(outcome)).toBeVisible()
    await expect(page.getByText('Рейтинг должен быть от 0 до 99999')).toBeVisible()
    await page.getByRole('button', { name: 'Загрузить ещё один файл' }).click()
  }

  await page.getByRole('tab', { name: 'Рейтинги' }).last().click()
  await page.getByRole('searchbox').fill(String(mark))
  await expect(page.getByRole('rowheader')).toContainText([`Гость ${mark}`, formula])
  // 1 200,5 has been rounded up, and the 900 of the repeated nick has not replaced it.
  await expect(page.getByRole('row').nth(1)).toContainText('1 201')
})
