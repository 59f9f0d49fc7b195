import { expect, it } from 'vitest'
import type { KnownPlayer } from '@/player/search/recognition.ts'
import { bareName, makePlaceholderEmail, parseNameList, planNamedEntries } from './registration-lists.ts'

it.each([
  ['lines as they were pasted', ' Иван Петров \r\n\n  \nОлег 777', ['Иван Петров', 'Олег 777']],
  ['a numbered list', '1. Алиса Колл\n2) Иван\n10.Пётр', ['Алиса Колл', 'Иван', 'Пётр']],
  ['a column of numbers', '1\tАлиса\n2. Иван', ['Алиса', 'Иван']],
  ['columns', '№\tИгрок\tТелефон\n1\tАлиса\t89161234567\n2\t777\t-', ['Алиса', '777']],
  [
    'names with phones',
    'Иван Петров +7 (916) 123-45-67\nОлег 777, 89161234567\n89161234567\tАнна',
    ['Иван Петров', 'Олег 777', 'Анна'],
  ],
  ['numbers that belong to names', '7 Пятниц\n2pac', ['7 Пятниц', '2pac']],
  ['a list from a chat', '• Анна,\n- Олег ✅\n3. Пётр ✔️;', ['Анна', 'Олег', 'Пётр']],
  ['columns that are named', 'Город;Фамилия;Имя\nТверь;Ким;Анна\nТула;;Олег', ['Анна Ким', 'Олег']],
  [
    'what stands around the names',
    'На пятницу:\n1️⃣ Анна\n\u200e✅ Олег\nTRUE\tПётр\nВсего игроков: 3',
    ['Анна', 'Олег', 'Пётр'],
  ],
  [
    'who signs up in a chat',
    '2. Барон +\n+ Профессор\n@Шкипер\n№2 Маша Туз\n- [x] Полина\n~ Кит +1\n#4 Лис',
    ['Барон', 'Профессор', 'Шкипер', 'Маша Туз', 'Полина', 'Кит', 'Лис'],
  ],
  [
    'several in one line',
    'Анна, Борис К., Вера\nбарон, профессор\nОлег, опоздаю\nПётр, 89161234567',
    ['Анна', 'Борис К.', 'Вера', 'барон', 'профессор', 'Олег, опоздаю', 'Пётр'],
  ],
  [
    'messages that were copied with their times',
    '[13:05, 02.01.2027] Анна: +\n02.01.2027, 13:06 - ~ Олег: буду, к 20:00\nПётр, [02.01.2027 13:07]\n+1\n\nВера, [02.01.2027 13:08]\nЗапишите\nБудулай\nбуду позже',
    ['Анна', 'Олег: буду, к 20:00', 'Пётр', 'Вера: Запишите', 'Будулай'],
  ],
  ['signs for nobody', '-\n— \n3. \nZ', ['Z']],
])('reads %s', (_, text, names) => {
  expect(parseNameList(text)).toEqual(names)
})

it('knows the bare name behind pictures and remarks', () => {
  const typed = [
    'Барон 🔥',
    '♠️ Туз (к восьми)',
    'Анна - опоздаю',
    'Олег, опоздаю',
    'Вера буду к 20:00',
    'Пётр 19:30',
    'Анна №2',
    'Анна-Мария',
    '🔥',
  ]
  expect(typed.map(bareName)).toEqual([
    'Барон',
    'Туз',
    'Анна',
    'Олег',
    'Вера',
    'Пётр',
    'Анна',
    undefined,
    undefined,
  ])
})

/** The platform knows those with a number by it; each number is somebody who fits. */
const toFound = (person: string) =>
  (person.match(/\d/g) ?? []).map((id) => ({ id, name: person, fits: true }) as KnownPlayer)

const plan = (people: string[]) =>
  planNamedEntries(
    people.map((person) => ({ name: person.replace(/ \d.*/, ''), player_id: /→ (.*)/.exec(person)?.[1] })),
    { found: people.map(toFound), registeredIds: ['1'] },
  ).map(({ outcome }) => outcome)

it('enters each person of a list once', () => {
  expect(plan(['Анна 1', 'Иван 2', 'ИВАН 2', 'Артём', 'артем  '])).toEqual([
    'already registered',
    'known player',
    'repeated',
    'new player',
    'repeated',
  ])
})

it('asks who somebody is whose name several have, and takes whom the director says', () => {
  expect(plan(['Олег 23', 'Олег 23 → 3', 'Олег 23 → new', 'Олег 23 → new2', 'Олег 23 → 3'])).toEqual([
    'asked',
    'known player',
    'new player',
    'new player',
    'repeated',
  ])
})

it('makes an address out of a name', () => {
  expect(makePlaceholderEmail('  Big   Slick ')).toBe('big.slick@players.tavrello.invalid')
})
