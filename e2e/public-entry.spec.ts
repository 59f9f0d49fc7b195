/*
 * Takes a tournament with a single place through its whole queue: one person gets the place,
 * another waits, and the place passes on when it is given up. The two use separate windows, one
 * through the public list and one through the club's page on a phone, and neither is reloaded
 * after the queue has formed.
 */
import { type Browser, expect, type Page, test } from '@playwright/test'
import { signIn, signInToBackend } from './director.ts'

const PHONE = { viewport: { width: 390, height: 844 } }

async function openPage(browser: Browser, path: string, options = {}) {
  const page = await (await browser.newContext({ reducedMotion: 'reduce', ...options })).newPage()
  // Set before the first page loads; later it would be too late to keep the greeting away.
  await page.addInitScript(() => sessionStorage.setItem('brennick_visited', '1'))
  await page.goto(path)
  return page
}

const dialog = (page: Page, name: string) => page.getByRole('dialog', { name })

test('a visitor signs in for a place, the next one queues for it and takes it when it is free', async ({
  browser,
  request,
}) => {
  test.slow()
  const { read, write } = await signInToBackend(request)
  const [club] = await read('clans?name=eq.Полночь&select=id')
  const name = `Одно место ${Date.now()}`
  await write('tournaments', {
    name,
    clan_id: club.id,
    start_time: new Date(Date.now() + 3_600_000).toISOString(),
    status: 'registration',
    registration_open: true,
    is_published: true,
    tournament_format: 'freezeout',
    participation_fee: 100,
    starting_chips: 10_000,
    max_players: 1,
  })

  const visitor = await openPage(browser, '/?mode=aggregator')
  await visitor
    .getByRole('listitem')
    .filter({ hasText: name })
    .getByRole('link', { name: 'Записаться' })
    .click()
  await visitor.getByLabel('Email').fill('player@tavrello.local')
  await visitor.getByLabel('Пароль').fill('tavrello-demo')
  await visitor.getByRole('button', { name: 'Войти', exact: true }).click()
  // Signing in has to lead back to the tournament he had chosen, with its dialog open.
  const place = dialog(visitor, name)
  await place.getByRole('button', { name: 'Записаться' }).click()
  await expect(place.getByText('Вы зарегистрированы')).toBeVisible()

  // The next one comes through the club's app on his phone.
  const other = await openPage(browser, '/auth', PHONE)
  await signIn(other, 'admin@tavrello.local')
  await other.goto(`/club/${club.id}`)
  await other.getByRole('button', { name: 'Турниры' }).last().click()
  const card = other.getByRole('article', { name })
  await card.getByRole('button', { name: 'Встать в очередь' }).click()
  // The single place is taken, so he is the first to wait.
  await expect(card.getByText('Очередь №1')).toBeVisible()

  await place.getByRole('button', { name: 'Отменить' }).click()
  await visitor.getByRole('button', { name: 'Отменить регистрацию' }).click()
  // This button appears by itself after the cancellation. Its name goes on after these words, so
  // the pattern fixes only the beginning. The place is offered, not given: he has to press to be
  // registered.
  await card.getByRole('button', { name: /^Место ваше ещё/ }).click()
  await expect(card.getByText('Вы зарегистрированы')).toBeVisible()
})
