import { expect, it } from 'vitest'
import { choosePeople, MAY_BE_MEMBER } from '@/core/import/import-rows.ts'
import { parseTableText } from '@/core/import/table-file.ts'
import { ASKS_WHO } from '@/core/who-is-meant.ts'
import type { KnownPlayer } from '@/player/search/recognition.ts'
import { countRosterHeadings, matchRoster, readRoster, toStored } from './roster-import.ts'

/**
 * Gives undefined where readRoster gives null, which is how a missing name column shows up below.
 */
const read = (...lines: string[]) => readRoster(parseTableText(lines.join('\n'), countRosterHeadings))?.rows

it('reads figures as people write them', () => {
  const rows = read(
    'Город;ФИО ;Турниры;Победы;Рейтинг;Имя',
    'Тверь;Акула;1 250 игр;1 200;1 450;Второе имя',
    'Тверь;Кит;;много;0;',
    'Тверь;Рак;-3;;;',
    'Тверь;Щука;1;5;;',
    'Тверь;;5;;;',
    ';Итого: 5;8;;;',
  )
  // «ФИО» wins over the later «Имя». «много» can't be read and leaves 0 without a problem, while
  // -3 is read and refused. A total is recognized by its name before its figures are looked at.
  expect(
    rows?.map(({ player, problem }) => [player.name, player.games_played, player.wins, problem]),
  ).toEqual([
    ['Акула', 1250, 1200, undefined],
    ['Кит', 0, 0, undefined],
    ['Рак', -3, 0, 'Число игр не может быть отрицательным'],
    ['Щука', 1, 5, 'Побед и призовых мест больше, чем турниров'],
    ['', 5, 0, 'Не указан покерный ник'],
    ['Итого: 5', 8, 0, 'Это итог таблицы, а не игрок'],
  ])
  // «Кит» has 0 in the file, yet gets 100: a zero rating counts as none.
  expect(rows?.map(({ player }) => player.elo_rating)).toEqual([1450, 100, 100, 100, 100, 100])
  expect(read('Город;Турниры', 'Тверь;5')).toBeUndefined()
  // Without a column of games three wins imply at least three games.
  expect(read('Ник,Победы,Телефон', 'Акула,3,т. 8 (900) 123-45-67; +7 901')?.[0]?.player).toMatchObject({
    games_played: 3,
    phone: '8 (900) 123-45-67',
  })
  // The short form has lost digits that can't be restored, so the row is refused; the next one
  // still has all eleven.
  expect(read('Ник;Телефон', 'Акула;7,99912E+10')?.[0]?.problem).toContain('сократила')
  expect(read('Ник;Телефон', 'Акула;8.9161234567E10')?.[0]?.player.phone).toBe('89161234567')
})

it('takes dashes, errors and remarks for nothing, and names what it leaves out', () => {
  const roster = readRoster(
    parseTableText(
      `Список клуба, июль 2026

Город;Имя;Фамилия;Тел.;Telegram;Почта;Рейтинг (ELO);Кол-во турниров
Тверь;Анна;Ким;—;-;нет;#Н/Д;5
Тверь;Борис;;звонить жене;@boris_td;boris@mail.ru, b@ya.ru;много;-
'=1+1;'=1+1;;89001234567 мама;Вася П.;;1 500;`,
      countRosterHeadings,
    ),
  )
  // «Фамилия» isn't listed, because it became part of the name.
  expect(roster?.unused).toEqual(['Город'])
  const contacts = { phone: '', telegram_username: '', email: '' }
  expect(roster?.rows.map(({ id, player, told, unread }) => ({ id, player, told, unread }))).toMatchObject([
    { id: '4', player: { name: 'Анна Ким', ...contacts }, told: { rating: false, games: true }, unread: [] },
    {
      player: { ...contacts, telegram_username: '@boris_td', email: 'boris@mail.ru' },
      told: { rating: false, games: false },
      unread: ['Рейтинг (ELO): «много»', 'Тел.: «звонить жене»'],
    },
    {
      player: { ...contacts, name: '=1+1', phone: '89001234567', elo_rating: 1500 },
      told: { rating: true },
      unread: ['Telegram: «Вася П.»'],
    },
  ])
})

/** Known to the platform: those that fit, by their names. */
const found = (...ids: string[]) =>
  ids.map((id) => ({ id, name: id, fits: true, found_by: 'name', is_member: id === 'a' }) as KnownPlayer)

it('tells people who stand there twice from namesakes, or asks', () => {
  const rows = read(
    'Ник,Телефон,Telegram',
    'Иван,,',
    'Иван,+7 900 000-00-01,',
    'Иван,,@ivan',
    'Иван П.,89000000001,',
    'Анна,,',
    'Анна,,',
    'Вера,,',
  )
  // One answer for each row in order, since no row has a problem before matching.
  const matched = matchRoster(rows ?? [], [
    found(),
    found('i'),
    found(),
    found(),
    found(),
    found(),
    found('v', 'w'),
  ])
  expect(matched.map(({ problem }) => problem)).toEqual([
    'Повторяет строку 3',
    ASKS_WHO,
    undefined,
    'Повторяет строку 3',
    undefined,
    'Повторяет строку 6',
    ASKS_WHO,
  ])
  const choices = new Map([
    ['2', 'new 1'],
    // His wife has the same phone.
    ['5', 'new 3'],
    ['7', 'new 2'],
    ['8', 'w'],
  ])
  const told = choosePeople(
    matched,
    matched.flatMap((row) => {
      const id = choices.get(row.id)
      return id ? [[row, id] as const] : []
    }),
  )
  expect(told.map((row) => row.problem ?? toStored(row).player_id)).toEqual([
    'new 1',
    ASKS_WHO,
    expect.any(String),
    'new 3',
    null,
    'new 2',
    'w',
  ])
})

it('takes a couple with one number for two people, and says so', () => {
  const rows = read(
    'Ник,Телефон,Почта',
    'Сергей Ким,89000000001,',
    'Ольга Ким,+7 900 000-00-01,o@ya.ru',
    'Вера,,o@ya.ru',
    'Ким Ольга,89000000001,',
  )
  // Three answers for four rows: the last already has its problem, as the order of the words in a
  // name doesn't matter, and takes none.
  const matched = matchRoster(rows ?? [], [found(), found(), found()])
  expect(matched.map(({ problem, shares, chosen }) => problem ?? [shares, Boolean(chosen)])).toEqual([
    [undefined, false],
    ['2', true],
    ['3', true],
    'Повторяет строку 3',
  ])
})

it('asks whether a member of that name with another number is meant, unless another line means him', () => {
  // Built on «a», the one id that counts as a member, with another id put over it.
  const member = (id: string, fits: boolean) => ({ ...found('a')[0], id, fits }) as KnownPlayer
  const rows = read('Ник,Телефон', 'Анна,89000000001', 'Борис,89000000002', 'Борис,89000000003') ?? []
  const matched = matchRoster(rows, [
    [member('anna', false)],
    [{ ...member('boris', true), found_by: 'phone' }],
    [member('boris', false)],
  ])
  expect(matched.map(({ problem, known }) => problem ?? known?.id)).toEqual([
    MAY_BE_MEMBER,
    'boris',
    undefined,
  ])
  const [anna] = choosePeople(matched, [[matched[0] as (typeof matched)[0], 'anna']])
  expect(anna).toMatchObject({ problem: undefined, known: { id: 'anna' } })
})

it('replaces the figures of members that the file tells, be it those of a beginner', () => {
  const rows = read('Ник,Рейтинг', 'Анна,100', '', 'Борис,100', 'Вера,', 'Верочка,') ?? []
  const matched = matchRoster(rows, [found('a'), found(), found('v'), found('v')])
  expect(matched.map(({ problem }) => problem)).toEqual([
    undefined,
    undefined,
    undefined,
    'Тот же игрок, что в строке 5',
  ])
  const sent = matched.map(toStored)
  // Both have 100 in the file. For the member it is sent because the file tells it; for the
  // newcomer it equals the starting rating and is left out.
  expect(sent.map((row) => [row.updates, 'rating' in row, 'games' in row])).toEqual([
    [true, true, false],
    [false, false, false],
    [false, false, false],
    [false, false, false],
  ])
})
