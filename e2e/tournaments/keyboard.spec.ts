/*
 * Does a director's evening, an entry and a lost form without a mouse, following where the focus
 * is after every important step. Keys go to whatever has the focus, so a control is reached by
 * pressing Tab or Shift+Tab until its name turns up, and the search gives up after a set number of
 * presses. The steps of the evening depend on each other: where one leaves the focus is where the
 * next begins.
 */
import { signIn } from '../accounts.ts'
import { addTournament, publishTournament, signInToBackend, writeLevels } from '../backend.ts'
import { expect, type Page, test } from '../test.ts'

/** What has the focus, by its name. */
const focused = (page: Page) =>
  page.evaluate(() => {
    const at = document.activeElement as HTMLInputElement | null
    // With nothing focused the browser reports the body, whose text would be the whole page and
    // could match nearly any name.
    if (!at || at === document.body) return ''
    return (at.getAttribute('aria-label') || at.labels?.[0]?.textContent || at.textContent || '').trim()
  })

/** Goes on with Tab until something of this name has the focus; what is far away can't be found by ear. */
async function goTo(page: Page, name: RegExp, key = 'Tab', most = 80) {
  const passed: string[] = []
  while (passed.length < most) {
    // The key comes before the look, so what has the focus already doesn't count, even if its name
    // fits.
    await page.keyboard.press(key)
    const here = await focused(page)
    if (name.test(here)) return
    passed.push(here.slice(0, 40))
  }
  // The names passed on the way, cut to 40 characters, show where the focus went instead.
  throw new Error(`${key} doesn't lead to ${name}, but to ${passed.join(' | ')}`)
}

test('a director runs an evening with the keyboard alone', async ({ browser, request }) => {
  const backend = await signInToBackend(request)
  const { write } = backend
  const mark = Date.now()
  const name = `Вечер без мыши ${mark}`
  const { id } = await addTournament(backend, name, {
    tournament_format: 'knockout',
    knockout_bounty: 50,
    participation_fee: 1000,
    reentry_fee: 1000,
    reentry_chips: 10_000,
    max_players: 18,
  })
  await writeLevels(write, id, 2)
  const people = Array.from({ length: 9 }, (_, index) => ({ name: `Гость ${mark}-${index + 1}` }))
  await write('rpc/register_players', { p_tournament_id: id, p_people: people })

  const page = await browser.newPage()
  await signIn(page, 'owner@tavrello.local')
  await page.goto('/club-admin')
  async function press(name: RegExp, key?: string, most?: number) {
    const button = page.getByRole('button', { name }).or(page.getByRole('tab', { name }))
    // The search doesn't wait for anything to load, so the control has to be there first;
    // otherwise the presses would run out on a page still being drawn.
    await expect(button.first()).toBeVisible()
    await goTo(page, name, key, most)
    await page.keyboard.press('Enter')
  }
  const pressAbove = (name: RegExp) => press(name, 'Shift+Tab')
  const somebody = /Гость|Новичок/
  async function nameKnocker() {
    const question = page.getByRole('dialog').filter({ hasText: 'Кто выбил' })
    // The focus must have moved into the question before Tab is pressed, or the walk would begin
    // in the page behind it.
    await expect(question.locator(':focus')).toHaveCount(1)
    await press(somebody)
    await press(/^🥊 Подтвердить/)
    await expect(question).toBeHidden()
  }
  const tablesToBreak = page.getByRole('button', { name: /^Расформировать стол \d$/ })

  // What is chosen in the menu is read on from its beginning.
  await press(/^Турниры$/)
  // Others may have opened theirs just before.
  await press(new RegExp(`^${name}`), 'Tab', 400)
  await expect(page.getByRole('navigation', { name: 'Разделы турнира' })).toBeVisible()
  await press(/^Игроки/)

  await press(/^Добавить участников/)
  await expect.poll(() => focused(page)).toBe('Поиск участников')
  // The search field has the focus on opening, and the field for a new name lies before it, hence
  // backwards.
  await goTo(page, /^Имя нового игрока/, 'Shift+Tab')
  await page.keyboard.type(`Новичок ${mark}`)
  await page.keyboard.press('Enter')
  await expect(page.getByText('Игрок добавлен')).toBeVisible()
  await page.keyboard.press('Escape')
  // Closing gives the focus back to the button that opened the window; the walk to the tabs starts
  // from there.
  await expect.poll(() => focused(page)).toBe('Добавить участников')
  await goTo(page, /^Обзор/, 'Shift+Tab')
  // An arrow key goes from one tab to its neighbour. The nine guests and the newcomer make the ten
  // to be confirmed.
  await page.keyboard.press('ArrowRight')
  await press(/^Подтвердить всех \(10\)/)
  await expect(page.getByRole('tab', { name: 'Активные (10)' })).toBeVisible()

  await pressAbove(/^Обзор$/)
  await pressAbove(/^Начать$/)
  // One button changes its name from start to pause to continue and must keep the focus
  // throughout, so Enter alone is enough. The second press leaves the clock running.
  for (const next of ['Пауза', 'Продолжить']) {
    await expect.poll(() => focused(page)).toBe(next)
    await page.keyboard.press('Enter')
  }
  await press(/^НАЧАТЬ РАССАДКУ/)
  await expect(tablesToBreak).toHaveCount(2)

  // Whoever is out leaves his row, and the next one has its place.
  await press(/^Исключить$/)
  await nameKnocker()
  await expect.poll(() => focused(page)).toMatch(somebody)
  await goTo(page, /^Выбывшие/)
  await page.keyboard.press('Enter')
  await press(/^Верн/)
  // With nobody out any more the whole section goes, not just its row.
  await expect(page.getByText('Выбывшие')).toBeHidden()

  await pressAbove(somebody)
  await press(/^(Re-entry|Ре-энтри)$/)
  await nameKnocker()
  await expect.poll(() => focused(page)).toMatch(somebody)

  const out = page.getByText('Выбывшие (1)')
  await press(/^Исключить$/)
  await nameKnocker()
  await expect(page.getByRole('button', { name: 'Вернуть в игру' })).toBeVisible()
  // Inside a field the key is the field's own.
  await expect.poll(() => focused(page)).toMatch(somebody)
  // The key takes back the last elimination, so the list of those who are out disappears again.
  await page.keyboard.press('Control+z')
  await expect(out).toBeHidden()

  await pressAbove(somebody)
  await press(/^Исключить$/)
  await nameKnocker()
  await expect(out).toBeVisible()
  await pressAbove(/^Расформировать стол/)
  await press(/^Применить/)
  // One table is left after the breaking, and it isn't offered for breaking itself.
  await expect(tablesToBreak).toHaveCount(0)
})

test('whoever enters by keyboard stays with the tournament when its button goes', async ({
  browser,
  request,
}) => {
  const name = `Вход с клавиатуры ${Date.now()}`
  await publishTournament(await signInToBackend(request), name)
  const page = await browser.newPage()
  await signIn(page, 'player@tavrello.local')
  await page.goto('/tournaments?mode=aggregator')
  await page.getByPlaceholder(/Поиск турнира/).fill(name)
  const card = page.getByRole('article').filter({ hasText: name })
  const enter = card.getByRole('button', { name: 'Записаться' })
  await expect(enter).toBeEnabled()
  await enter.press('Enter')
  await expect(enter).toBeHidden()
  // The pressed button disappears with its focus. Unless the card takes it over, the next Tab
  // would begin at the top of the page.
  await expect(card.locator(':focus')).toHaveCount(1)
})

test('a form that was closed while it was being sent still tells that it was lost', async ({ browser }) => {
  const page = await browser.newPage()
  await signIn(page, 'owner@tavrello.local')
  let close = () => {}
  const closed = new Promise<void>((resolve) => {
    // The promise runs this at once, so the empty function above is replaced before anything can
    // call it.
    close = resolve
  })
  await page.route(/\/tournament_templates/, async (route) => {
    // Reading the templates goes through; only the sending of the new one is held back.
    if (route.request().method() !== 'POST') return route.continue()
    await closed
    await route.abort()
  })
  await page.goto('/club-admin?tab=templates')
  await page.getByRole('main').getByRole('button', { name: 'Создать' }).click()
  const form = page.getByRole('dialog')
  await form.getByRole('textbox').first().fill('Потерянный шаблон')
  await page.keyboard.press('Enter')
  // A disabled button shows that the form is on its way, so closing it now really happens during
  // the sending.
  await expect(form.getByRole('button', { name: 'Сохранить' })).toBeDisabled()
  await page.keyboard.press('Escape')
  await expect(form).toBeHidden()
  // The request fails only now, with the form already gone, so the message has to come from
  // outside it.
  close()
  await expect(page.getByText('Ответ не пришёл')).toBeVisible()
})
