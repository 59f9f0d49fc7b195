/*
 * Checks what the database makes of names typed with invisible or look-alike characters: in a
 * plain update, in the procedures that make clubs and players, and in an upgrade that meets rows
 * stored before. The tests share one backend and run in order, so the clubs founded by one are
 * still there for the next.
 */
import { afterAll, expect, it } from 'vitest'
import { startTestBackend } from '../../server/testing.ts'

/**
 * Zero width space, word joiner and Hangul filler. Unicode counts the last one as a letter, so a
 * filter that keeps letters would let it through.
 */
const UNSEEN = '\u200b\u2060\u3164'

const { database, clients, players, close } = await startTestBackend()
afterAll(close)

it.each([
  ['a second one of the same name', `Пол${UNSEEN}ночь`, 'Полночь'],
  ['one that turns round what follows', '\u202eьчонлоП', 'ьчонлоП'],
  ['spaces of other kinds', '\u00a0Клуб\u2003 на\nПетровке ', 'Клуб на Петровке'],
  ['letters in two parts, as some systems write them', 'И\u0306од', 'Йод'],
  ['towers of accents', `Анна${'\u0301'.repeat(40)}`, 'Анна\u0301\u0301'],
  ['pictures of several signs', 'Семья 👨‍👩‍👧 ❤️', 'Семья 👨‍👩‍👧 ❤️'],
])('leaves out of names what nobody sees: %s', async (_, typed, stored) => {
  // Plain SQL past the clients, so whatever cleans the name sits in the database itself.
  const { rows } = await database.run(`update players set name = $1 where id = $2 returning name`, [
    typed,
    players.player,
  ])
  expect(rows).toEqual([{ name: stored }])
})

it('refuses names of nothing, except where somebody signs in with one', async () => {
  const own = clients.player.from('players').update({ name: UNSEEN }).eq('id', players.player)
  expect((await own).error?.message).toMatch(/^Имя не видно/)
  expect((await clients.player.rpc('create_club', { p_name: UNSEEN })).error?.message).toMatch(
    /^Название не видно/,
  )
  // Signing in must not fail over a name, so this procedure puts a default in its place where the
  // two calls above refuse.
  const made = await clients.service.rpc('create_player_safe', { p_name: UNSEEN })
  expect(made.data?.player).toMatchObject({ name: 'Игрок' })
})

it('knows a club’s name again in letters that look alike, and leaves alone whoever writes his own', async () => {
  const found = async (p_name: string) => (await clients.owner.rpc('create_club', { p_name })).error?.code
  const outcomes = []
  // The first spelling of a row founds the club; the others swap in letters of another alphabet or
  // add accents, quotes or a hyphen, and are refused.
  const alike = [
    ['Полночь', 'Пoлнoчь', 'По\u0301лнοчь'],
    ['Корона', 'KOPOHA', '«KOPOHA»'],
    ['BEEP', 'ВЕЕР'],
    ['Midnight 21', 'Мidnight-21'],
  ]
  // These resemble each other in pairs too, yet all six must be accepted, which limits how far the
  // comparison may go.
  const apart = ['Тор', 'TOP', 'Ваг', 'Bar', 'Вова', 'Boba']
  // One after another, because a refusal depends on the clubs founded before it.
  for (const names of [...alike, ...apart.map((name) => [name])])
    for (const name of names) outcomes.push([name, await found(name)])
  const codes = alike.flatMap((names) => names.map((name, nth) => [name, nth ? 'PT409' : undefined]))
  expect(outcomes).toEqual([...codes, ...apart.map((name) => [name, undefined])])

  // Those that were there already go on, and say the same in other words.
  await database.script('alter table clans disable trigger user')
  // With the triggers off it gets in beside 'Корона', as a pair older than the rule would stand.
  const club = await database.insert(`insert into clans (name) values ('KOPOHA')`)
  await database.script('alter table clans enable trigger user')
  await database.run(`update clans set name = 'KOPOHA.' where id = $1`, [club])
})

it('mends names that are there already', async () => {
  await database.script('alter table clans disable trigger user; alter table players disable trigger user')
  await database.run('insert into clans (name) values ($1), ($2)', [`Полночь${UNSEEN}`, `${UNSEEN}Полночь`])
  await database.run('update players set name = $1 where id = $2', [UNSEEN, players.staff])
  await database.script('alter table clans enable trigger user; alter table players enable trigger user')
  await database.upgrade()
  const clubs = await database.run(`select name from clans where name like 'Полночь%' order by name`)
  // Once cleaned, both inserted names equal the club founded in the test above, so numbers must
  // tell the three apart.
  expect(clubs.rows).toEqual([{ name: 'Полночь' }, { name: 'Полночь 2' }, { name: 'Полночь 3' }])
  const named = await database.run('select name from players where id = $1', [players.staff])
  expect(named.rows).toEqual([{ name: 'Игрок' }])
})
