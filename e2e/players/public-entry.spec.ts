/*
 * Follows the last place of a tournament from one person to the next and on to the end of play.
 * Four pages are open side by side, each with its own session: a visitor on the portal, two people
 * on phones in the club's app, and the director. Their steps interlock, since a place must be
 * taken before anyone can queue and given up before it is offered. None of the waiting pages is
 * reloaded to learn what another has done.
 */
import { signIn, submitSignIn } from '../accounts.ts'
import { publishTournament, signInToBackend } from '../backend.ts'
import { giveClock } from '../device-clock.ts'
import { openClubTournament, openSection } from '../director.ts'
import { expect, type Page, PHONE, test } from '../test.ts'

const dialog = (page: Page, name: string) => page.getByRole('dialog', { name })

test('a visitor signs in for a place, the next one queues for it, takes it when it is free, and plays', async ({
  browser,
  request,
}) => {
  const backend = await signInToBackend(request)
  const { write } = backend
  const name = `Последнее место ${Date.now()}`
  const { id, clan_id: club } = await publishTournament(backend, name, { max_players: 2 })
  // One of the two places is taken here, so the visitor gets the last one.
  await write('rpc/register_players', { p_tournament_id: id, p_people: [{ name: `Первый ${name}` }] })

  const visitor = await browser.newPage()
  await visitor.goto('/?mode=aggregator')
  await visitor
    .getByRole('listitem')
    .filter({ hasText: name })
    .getByRole('button', { name: 'Записаться' })
    .click()
  await dialog(visitor, name).getByRole('link', { name: 'Войти и записаться' }).click()
  await submitSignIn(visitor, 'player@tavrello.local')
  // Signing in brings him back to the same tournament's dialog; it isn't opened again.
  const place = dialog(visitor, name)
  await place.getByRole('button', { name: 'Записаться' }).click()
  await expect(place.getByText('Вы зарегистрированы')).toBeVisible()

  // The next one comes through the club's app on his phone, whose clock is fast: a place is offered for three minutes.
  const other = await browser.newPage(PHONE)
  // Five minutes fast is more than the three of an offer: a page that trusted the phone's clock
  // would take the offer for expired at once. The clock is set before the app is opened.
  await giveClock(other, 5 * 60_000)
  await signIn(other, 'admin@tavrello.local')
  await other.goto(`/club/${club}`)
  await other.getByRole('button', { name: 'Турниры' }).last().click()
  const card = other.getByRole('article', { name })
  await card.getByRole('button', { name: 'Встать в очередь' }).click()
  await expect(card.getByText('Очередь №1')).toBeVisible()

  const third = await browser.newPage(PHONE)
  await signIn(third, 'owner@tavrello.local')
  // The third person's list is open before the place is given up, so it has to follow the change.
  await third.goto(`/club/${club}?tab=tournaments`)
  await place.getByRole('button', { name: 'Отменить' }).click()
  await visitor.getByRole('button', { name: 'Отменить регистрацию' }).click()
  const taking = card.getByRole('button', { name: /^Занять место/ })
  await expect(taking).toBeVisible()
  // What is offered to one is not free for all.
  const seenByThird = third.getByRole('article', { name })
  await seenByThird.getByRole('button', { name: 'Встать в очередь' }).click()
  // The one with the offer still counts as first in the queue; the third moves up to 1 only when
  // the place has been taken.
  await expect(seenByThird.getByText('Очередь №2')).toBeVisible()
  await taking.click()
  await expect(card.getByText('Вы зарегистрированы')).toBeVisible()
  await expect(seenByThird.getByText('Очередь №1')).toBeVisible()

  // At a desk the same page stays on its tab, and tells of the end by itself.
  await other.setViewportSize({ width: 1280, height: 900 })
  // The reload comes with the wide window, where the sections are chosen in the side column.
  await other.reload()
  await expect(card.getByText('Записан')).toBeVisible()
  await other.getByRole('complementary').getByRole('button', { name: 'Результаты' }).click()
  const director = await openClubTournament(browser, 'owner@tavrello.local', name)
  await openSection(director, 'Игроки')
  await director.getByRole('tab', { name: 'Очередь (1)' }).click()
  // The queue is numbered from 1 at the desk too, and the remaining person has moved up.
  await expect(director.getByRole('listitem').filter({ hasText: 'Принять' })).toHaveText(/^1/)
  await director.getByRole('tab', { name: /^Регистрация/ }).click()
  // Entries are confirmed before the start, so that there is somebody to play.
  await director.getByRole('button', { name: /^Подтвердить всех/ }).click()
  await openSection(director, 'Обзор')
  await director.getByRole('button', { name: 'Начать' }).first().click()
  await director.getByRole('button', { name: 'Завершить' }).first().click()
  await director.getByRole('dialog').getByRole('button', { name: 'Завершить' }).click()
  // He has stayed on the results since before the start, and the finished tournament appears there
  // without a reload.
  await expect(other.getByRole('main').getByRole('button', { name })).toBeVisible()
})
