/*
 * Plays a director and a club owner who act faster than their line to the backend. Each test
 * prepares its rows straight through the backend, opens a page whose base address is the line's,
 * waits until the page shows what it needs and only then calls slowDown, so that loading stays
 * quick. The actions then follow one another through press, type and key, and their outcome is
 * mostly polled from the stored rows rather than read from the screen. The line has to be closed
 * at the end of each test.
 */
import type { APIRequestContext, Browser } from '@playwright/test'
import { signIn } from '../accounts.ts'
import { addTournament, confirmEntries, signInToBackend, writeLevels } from '../backend.ts'
import { openClubTournament, openSection, rowOf } from '../director.ts'
import { takeHands } from '../hands.ts'
import { openLine } from '../line.ts'
import { expect, test } from '../test.ts'

/**
 * An entry as readEntries returns it, reduced to what is checked here. final_position stays null
 * while the player is still in play.
 */
interface Entry {
  chips: number
  status: string
  final_position: number | null
  player: { name: string }
}

/**
 * openSlowly takes guests from the front of this list, so it can give at most six.
 */
const GUESTS = ['Граф Орлов', 'Барон', 'Олеся', 'Полина', 'Игнат', 'Захар']

/** A director whose line has become slow, though his hands have not, and what is stored of his tournament. */
async function openSlowly(browser: Browser, request: APIRequestContext, count: number) {
  const backend = await signInToBackend(request)
  const { read, write } = backend
  // Makes the names of this run its own, since all workers share one server and one database.
  const mark = Date.now()
  const name = `Быстрые руки ${mark}`
  const { id } = await addTournament(backend, name, { max_players: 20 })
  await writeLevels(write, id, 3)
  const guests = GUESTS.slice(0, count).map((guest) => `${guest} ${mark}`)
  await write('rpc/register_players', { p_tournament_id: id, p_people: guests.map((name) => ({ name })) })
  await confirmEntries(backend, id)
  await write('rpc/start_tournament', { tournament_id_param: id })
  const line = await openLine()
  const page = await openClubTournament(browser, 'owner@tavrello.local', name, { baseURL: line.url })
  // Sorted by creation, with id settling ties, so that a position in the result can stand for a
  // person: the tests count on the guests coming first, in the order of their registration.
  const readEntries = (): Promise<Entry[]> =>
    read(`tournament_registrations?select=*,player:players(name)&tournament_id=eq.${id}&order=created_at,id`)
  // Puts the backend's read and write and the hands' press, type and key into one object. Closing
  // the line is left to the caller.
  return { ...backend, id, mark, guests, page, line, readEntries, ...(await takeHands(page)) }
}

test('names are stored as they were typed one after another, and levels where they were typed', async ({
  browser,
  request,
}) => {
  const { id, mark, page, line, read, readEntries, press, type, key } = await openSlowly(browser, request, 2)
  await openSection(page, 'Игроки')
  const add = page.getByRole('button', { name: 'Добавить участников' })
  await expect(add).toBeVisible()
  line.slowDown()
  await press(add)
  const field = page.getByLabel('Имя нового игрока')
  await press(field)
  // The second name shares its first word with the guest Граф Орлов, and it is the one that the
  // page asks about below.
  const names = ['Иван Быстров', 'Граф', 'Анна Котова', 'Пётр Сомов'].map((name) => `${name} ${mark}`)
  for (const name of names) {
    await type(name)
    await key('Enter')
  }
  // The first two entries are the guests from openSlowly, so slice(2) leaves those typed here.
  const readNames = async () => (await readEntries()).slice(2).map(({ player }) => player.name)
  await expect.poll(readNames).toEqual([names[0], ...names.slice(2)])
  await expect(field).toHaveValue('')
  // Whom the second name means is asked, and he could go on with the third.
  await press(page.getByRole('button', { name: `${names[1]}: Новый игрок` }))
  // The name that was asked about comes last, since its entry is created only after the answer.
  await expect.poll(readNames).toEqual([names[0], ...names.slice(2), names[1]])
  await key('Escape')

  await press(page.getByRole('button', { name: 'Блайнды' }))
  await press(page.getByLabel('SB, уровень 2'))
  // Selects the old figure so that 250 replaces it. After Tab the browser selects the next field's
  // content by itself, hence 500 is typed without this step.
  await key('ControlOrMeta+a')
  await type('250')
  await key('Tab')
  await type('500')
  await key('Enter')
  const next = page.getByLabel('SB, уровень 3')
  // Goes on by Tab until the field has the focus, so the number of controls between two levels
  // doesn't matter.
  while (!(await next.evaluate((input) => input === document.activeElement))) await key('Tab')
  await type('350')
  await key('Tab')
  await type('700')
  await key('Enter')
  const readLevels = () =>
    read(`blind_levels?tournament_id=eq.${id}&level=gt.1&select=small_blind,big_blind&order=level`)
  await expect.poll(readLevels).toEqual([
    { small_blind: 250, big_blind: 500 },
    { small_blind: 350, big_blind: 700 },
  ])
  line.close()
})

test('rows that are pressed one after another count in that order, a slip and a correction too', async ({
  browser,
  request,
}) => {
  const { id, guests, page, line, read, readEntries, press, type, key } = await openSlowly(
    browser,
    request,
    6,
  )
  // Of six guests three are named and three are left in leaving. The defaults only satisfy the
  // type.
  const [winner = '', second = '', slip = '', ...leaving] = guests
  await openSection(page, 'Игроки')
  await page.getByRole('tab', { name: 'Активные (6)' }).click()
  const out = (name: string) => rowOf(page, name).getByRole('button', { name: 'Исключить' })
  await expect(out(winner)).toBeVisible()
  line.slowDown()
  // From below, since rows move up where somebody has left.
  for (const name of leaving.toReversed()) await press(out(name))
  // The first figure is the slip and the second its correction: whichever order the requests
  // travel in, 13500 has to remain.
  for (const counted of ['31500', '13500']) {
    await press(rowOf(page, winner).getByTitle('Изменить стек'))
    await type(counted)
    await key('Enter')
  }
  // Put out and taken back without a pause, so this guest must end without a place.
  await press(out(slip))
  await key('ControlOrMeta+z')
  // The first of six to go takes place 6. The rows are pressed from the last guest up, so the
  // three get 6, 5 and 4, which in the order of leaving reads 4 + index.
  const readPlaces = async () =>
    (await readEntries()).map((entry) => [entry.player.name, entry.final_position])
  await expect
    .poll(readPlaces)
    .toEqual([
      [winner, null],
      [second, null],
      [slip, null],
      ...leaving.map((name, index) => [name, 4 + index]),
    ])
  await expect.poll(async () => (await readEntries())[0]?.chips).toBe(13_500)

  // The question comes while he types a stack, and takes neither his figures nor his Enter.
  let ask = () => {}
  // The executor runs at once, so ask is already the resolver when the route below waits for
  // typed.
  const typed = new Promise<void>((resolve) => {
    ask = resolve
  })
  await openSection(page, 'Обзор')
  await expect(rowOf(page, winner).getByTitle('Изменить стек')).toHaveText('13.5K')
  // Holds the request back until ask is called, which happens between 41 and 700.
  await page.route('**/rpc/read_rated_tournaments*', async (route) => {
    await typed
    await route.continue()
  })
  await press(page.getByRole('button', { name: 'Завершить' }))
  await press(rowOf(page, second).getByTitle('Изменить стек'))
  await type('41')
  ask()
  await type('700')
  await key('Enter')
  await expect.poll(async () => (await readEntries())[1]?.chips).toBe(41_700)
  await expect(page.getByRole('dialog', { name: 'Завершить турнир?' })).toBeVisible()
  // Had the dialog taken the Enter, the tournament would be over. The stack of 41 700 shows that
  // no digit was lost either.
  expect(await read(`tournaments?id=eq.${id}&select=status`)).toEqual([{ status: 'running' }])
  line.close()
})

test('what is removed one after another is gone, and nothing else', async ({ browser, request }) => {
  const { read, write } = await signInToBackend(request)
  const mark = Date.now()
  const [{ id: clan_id }] = await read('clans?name=eq.Полночь&select=id')
  const questions = ['Где вход?', 'Когда начало?', 'Есть ли парковка?'].map((title) => `${title} ${mark}`)
  for (const [index, title] of questions.entries()) {
    const place = { content_type: 'qa', content_key: `qa_${title}`, sort_order: 90 + index }
    await write('club_content', { clan_id, title, content_value: 'Да', ...place })
  }
  const line = await openLine()
  const page = await browser.newPage({ baseURL: line.url })
  await signIn(page, 'owner@tavrello.local')
  await page.goto('/club-admin?tab=content')
  await page.getByRole('tab', { name: 'Q&A' }).click()
  const remove = (title: string) => page.getByRole('button', { name: `Удалить: ${title}` })
  await expect(remove(questions[0] ?? '')).toBeVisible()
  line.slowDown()
  const { press } = await takeHands(page)
  // Removes the third question, then the second. The first stays to show that nothing else went.
  for (const title of questions.slice(1).toReversed()) {
    await press(remove(title))
    await press(page.getByRole('dialog').getByRole('button', { name: 'Удалить' }))
  }
  const readLeft = () => read(`club_content?content_type=eq.qa&title=like.*${mark}&select=title`)
  await expect.poll(readLeft).toEqual([{ title: questions[0] }])
  line.close()
})
