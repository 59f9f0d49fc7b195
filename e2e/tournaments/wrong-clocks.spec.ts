import { type ClockColumns, secondsLeft } from '../../src/tournament/clock/clock.ts'
import { addTournament, signInToBackend, writeLevels } from '../backend.ts'
import { giveClock } from '../device-clock.ts'
import { openDirectorPanel } from '../director.ts'
import { expect, type Page, test } from '../test.ts'

const MINUTE_MS = 60_000
const HOUR_MS = 60 * MINUTE_MS

/** What a window shows, with the true time of looking. */
const look = async (page: Page) => {
  const text = await page.getByRole('timer').textContent()
  const [minutes = 0, seconds = 0] =
    /(\d+):(\d+)/
      .exec(text ?? '')
      ?.slice(1)
      .map(Number) ?? []
  return { seconds: minutes * 60 + seconds, at: Date.now() }
}

test('no device moves a tournament, however its clock is set during play', async ({ browser, request }) => {
  const backend = await signInToBackend(request)
  const { id } = await addTournament(backend, `Чужие часы ${Date.now()}`, { clan_id: null })
  await writeLevels(backend.write, id, 12)

  const laptop = await openDirectorPanel(browser, id)
  const laptopClock = await giveClock(laptop, -20 * MINUTE_MS)
  await laptop.reload()
  const box = await browser.newPage()
  const boxClock = await giveClock(box, -3 * HOUR_MS)
  await laptop.getByRole('button', { name: 'Начать', exact: true }).click()
  await box.goto(`/external-timer?tournamentId=${id}`)
  const windows = [laptop, box]

  async function agree() {
    const [row] = await backend.read(`tournaments?id=eq.${id}`)
    expect(row).toMatchObject({ status: 'running', current_level: 1 })
    for (const shown of await Promise.all(windows.map(look)))
      expect(Math.abs(shown.seconds - secondsLeft(row as ClockColumns, shown.at, 1200))).toBeLessThanOrEqual(
        1,
      )
  }
  await expect(agree).toPass()
  await boxClock.setClock(0)
  await laptop.waitForTimeout(3000)
  await agree()
  await laptopClock.setClock(0)
  await laptop.waitForTimeout(3000)
  await agree()
})
