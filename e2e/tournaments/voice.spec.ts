import { signInToBackend, writeLevels } from '../backend.ts'
import { openDirectorPanel } from '../director.ts'
import { expect, type Page, type Route, test } from '../test.ts'

/**
 * Times are in milliseconds. The end stays infinite while a phrase is still being spoken.
 */
interface Spoken {
  text: string
  from: number
  to: number
}

/** The browser on a test machine has no voice; this one keeps what it was given to say. */
function speakSilently() {
  const spoken: Spoken[] = []
  const speechSynthesis = {
    speak(utterance: SpeechSynthesisUtterance) {
      // Only wakes it.
      if (!utterance.text) return
      // The timer below changes this same object after it was pushed, so the log fills in the end
      // by itself. A phrase begun before that is caught when the times are compared.
      const entry = { text: utterance.text, from: Date.now(), to: Number.POSITIVE_INFINITY }
      spoken.push(entry)
      setTimeout(() => {
        entry.to = Date.now()
        // Tells the page that the phrase is over, as a real voice would, so that code waiting for
        // the end can go on.
        utterance.onend?.(new Event('end') as SpeechSynthesisEvent)
      }, 700)
    },
    cancel() {},
  }
  // The browser's own property is read-only, and a plain assignment would not replace it.
  Object.defineProperty(window, 'speechSynthesis', { value: speechSynthesis })
  Object.assign(window, { spoken })
}

const spokenIn = (page: Page) => page.evaluate(() => (window as unknown as { spoken: Spoken[] }).spoken)

test('two windows of a browser speak with one voice, and do what they are told', async ({
  browser,
  request,
}) => {
  const backend = await signInToBackend(request)
  const [{ id }] = await backend.write('tournaments', {
    name: 'Голос',
    start_time: new Date().toISOString(),
    status: 'registration',
  })
  await writeLevels(backend.write, id, 2)

  const page = await openDirectorPanel(browser, id)
  // A second window in the same context shares storage with the first, as two windows of one
  // browser do.
  const other = await page.context().newPage()
  for (const window of [page, other]) {
    // Has to come before goto, since it takes effect at the next load. The function is sent as
    // text, so it can't use anything declared outside it.
    await window.addInitScript(speakSilently)
    await window.goto('/vovivudu')
    await expect(window.getByRole('timer')).toBeVisible()
  }
  // Puts the phrases of both windows in order of their start; one clock serves both.
  const spoken = async () =>
    [...(await spokenIn(page)), ...(await spokenIn(other))].sort((a, b) => a.from - b.from)

  await page.getByRole('button', { name: 'Голос', exact: true }).first().click()
  async function command(phrase: string, answer: string) {
    await page.getByLabel('Команда словами').fill(phrase)
    await page.getByRole('button', { name: 'Выполнить' }).click()
    await expect(page.getByRole('listitem').filter({ hasText: answer })).toBeVisible()
  }
  await command('Запусти турнир', 'Запускаю турнир.')
  await command('Тринадцать лимонов', 'Не понял команду.')
  await page.getByLabel('Команда словами').fill('Пауза, дилер не успевает')
  await page.getByRole('button', { name: 'Выполнить' }).click()
  await page.getByRole('dialog', { name: 'Поставить на паузу?' }).getByText('Отмена').click()
  // 14 seconds leave about 4 before the warning at ten, and then the level runs out by itself. The
  // pause was cancelled, or the timer would not get there.
  await command('Таймер 14 секунд', 'Таймер установлен.')

  await expect(async () => {
    // Where other roads play tournaments, too, it says first whose answer it is.
    const texts = (await spoken()).map(({ text }) => text.replace(/^Голос\. /, ''))
    expect(texts).toEqual([
      'Запускаю турнир.',
      'Не понял команду. Повторите, пожалуйста.',
      'Поставить на паузу?',
      'Таймер установлен.',
      'Внимание! До окончания уровня осталось десять секунд!',
      'Новый уровень 2! Малый блайнд 200, большой блайнд 400. Блайнды повышены, удачи игрокам!',
    ])
  }).toPass()
  // Whoever else has noticed the new level has nothing to add.
  await page.waitForTimeout(3000)
  const all = await spoken()
  expect(all).toHaveLength(6)
  // A phrase may start only when the one before has ended. The first has none before it and is
  // compared with 0.
  for (const [index, { from }] of all.entries()) expect(from).toBeGreaterThanOrEqual(all[index - 1]?.to ?? 0)
  const [row] = await backend.read(`tournaments?id=eq.${id}`)
  expect(row).toMatchObject({ status: 'running', current_level: 2 })
})

test('two tournaments in one browser both announce their levels', async ({ browser, request }) => {
  const { write } = await signInToBackend(request)
  async function addTournament(name: string) {
    const [{ id }] = await write('tournaments', { name, start_time: new Date().toISOString() })
    await writeLevels(write, id, 2)
    return id
  }
  const page = await openDirectorPanel(browser, await addTournament('Основной'))
  const other = await page.context().newPage()
  const sideEvent = await addTournament('Второй')
  // Both windows share this storage. The first is loaded earlier in the loop, before the second
  // one's script writes its own choice there.
  await other.addInitScript((id) => localStorage.setItem('selectedTournamentId', id), sideEvent)
  const windows = [page, other]
  for (const window of windows) {
    await window.addInitScript(speakSilently)
    await window.goto('/vovivudu')
    await expect(window.getByRole('timer')).toBeVisible()
  }
  for (const window of windows) await window.getByRole('button', { name: 'Следующий уровень' }).click()
  for (const window of windows)
    await expect
      .poll(async () => (await spokenIn(window)).map(({ text }) => text))
      .toEqual([expect.stringContaining('Новый уровень 2!')])
})

test('each command about the level counts, however late it is understood', async ({ browser, request }) => {
  const { read, write } = await signInToBackend(request)
  const [{ id }] = await write('tournaments', { name: 'Подряд', start_time: new Date().toISOString() })
  await writeLevels(write, id, 3)
  const page = await openDirectorPanel(browser, id)
  // Holds a request back for a second, so that the three commands pressed in a row overlap.
  const understand = async (route: Route) => {
    await page.waitForTimeout(1000)
    await route.continue()
  }
  await page.route(/voice-assistant$/, understand, { times: 3 })
  await page.getByRole('button', { name: 'Голос', exact: true }).first().click()
  for (const name of ['След. уровень', '+5 мин', 'След. уровень'])
    await page.getByRole('button', { name }).click()
  // Two steps from level 1 make 3. If a command worked from the level seen when it was pressed,
  // both would lead to 2.
  await expect
    .poll(async () => (await read(`tournaments?id=eq.${id}&select=current_level`))[0].current_level)
    .toBe(3)
})
