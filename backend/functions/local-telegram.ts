/*
 * Draws a window like Telegram's around the mini app, with a form to choose who opens it and how.
 * The whole state is in the query: `person`, `place`, `theme` and `launch` are read from it,
 * matched against the lists on offer and turned into signed launch data. With `part=script` the
 * answer is instead the script that hands the inner page the object its surrounding window has
 * made.
 */
import { isUuid } from '../../src/core/is-uuid.ts'
import { visitorClient } from './shared/client.ts'
import { learnPlatform } from './shared/platform.ts'
import { refuse, text } from './shared/reply.ts'
import { isStoodInFor, quote, samplePeople, signLaunchData } from './shared/telegram/stand-in.ts'
import { drawTelegram } from './shared/telegram/telegram-window.ts'

/** What the mini app takes its accent from. */
const themes = {
  night: { name: 'Ночь', button_color: '#5288c1', bg_color: '#17212b', text_color: '#f5f5f5' },
  dark: { name: 'Тёмная', button_color: '#8774e1', bg_color: '#212121', text_color: '#ffffff' },
  light: { name: 'Светлая', button_color: '#3390ec', bg_color: '#ffffff', text_color: '#000000' },
}

/**
 * The keys are the values of `launch` in the query: `late` is passed on to the window as `isLate`,
 * while `none` and `old` change the launch data itself.
 */
const launches = {
  now: 'сразу',
  late: 'с опозданием',
  none: 'нет',
  old: 'двухдневной давности',
}

/** Where the page inside finds Telegram's object: the window around it has made it. */
const script = `try { if (parent !== window) window.Telegram = { WebApp: parent.webApp } } catch {}`

/** Stands in for Telegram around the mini app, while the platform has no bot: with a few sample people. */
export default async function localTelegram(request: Request): Promise<Response> {
  if (!isStoodInFor('TELEGRAM_BOT_TOKEN')) return refuse(404, 'Мини-приложение открывает бот в Telegram')
  const { searchParams } = new URL(request.url)
  if (searchParams.get('part') === 'script') return answer('text/javascript', script)

  const visitor = visitorClient()
  const { data: clubs } = await visitor.from('clans').select('id, name').order('name').limit(50)
  // `/t/` and an id leaves the id; `/telegram` stays as it is, is no UUID and so asks for no club.
  // A club past the first fifty names can get onto the list this way too.
  const named = searchParams.get('place')?.replace('/t/', '')
  // A hidden club stands in no list, and opens to whoever knows its address.
  const { data: opened } = isUuid(named) ? await visitor.rpc('open_club', { p_id: named }) : { data: null }
  const offered = [...(clubs ?? []), ...(opened ? [opened as { id: string; name: string }] : [])]
  // A missing or unknown value falls back to the first option, so the order of each list sets its
  // default: `theme=blue` gives `night`, and an unknown place gives `/telegram`.
  const choice = <Key extends string>(name: string, options: [Key, string][]) => {
    const asked = text(searchParams.get(name))
    return options.find(([value]) => value === asked)?.[0] ?? (options[0]?.[0] as Key)
  }
  const people = samplePeople.map((one): [string, string] => [
    String(one.id),
    `${one.first_name} ${one.last_name}`,
  ])
  // The map is keyed by path, so a club that is both listed and opened by its id appears once.
  const places: [string, string][] = [
    ['/telegram', 'Все клубы'],
    ...new Map(offered.map(({ id, name }) => [`/t/${id}`, name])),
  ]
  const looks = Object.entries(themes).map(([key, { name }]) => [key, name]) as [
    keyof typeof themes,
    string,
  ][]
  const ways = Object.entries(launches) as [keyof typeof launches, string][]
  const person = samplePeople.find(({ id }) => String(id) === choice('person', people))
  const [theme, place, launch] = [choice('theme', looks), choice('place', places), choice('launch', ways)]

  const field = (name: string, label: string, options: [string, string][], chosen: string) =>
    `<label>${label}<select name="${name}">${options
      .map(
        ([value, title]) =>
          `<option value="${quote(value)}"${value === chosen ? ' selected' : ''}>${quote(title)}</option>`,
      )
      .join('')}</select></label>`
  const fields = [
    field('person', 'Кто', people, String(person?.id)),
    field('place', 'Мини-приложение', places, place),
    field('theme', 'Тема Telegram', looks, theme),
    field('launch', 'Данные запуска', ways, launch),
  ]
  const now = Math.floor(Date.now() / 1000)
  // For `old` the data is signed as of 48 × 3600 = 172800 seconds ago: the signature is made as
  // usual, only its time is past. Without launch data the string is empty.
  const initData =
    person && launch !== 'none' ? signLaunchData(person, now - (launch === 'old' ? 48 * 3600 : 0)) : ''
  // `person` always has a default by now, so the query itself has to tell whether anybody was
  // chosen; before that only the form is drawn.
  const isOpen = searchParams.has('person')
  await learnPlatform()
  return answer(
    'text/html',
    drawTelegram(
      fields.join('\n'),
      isOpen ? { place, initData, isLate: launch === 'late', theme: themes[theme] } : null,
    ),
  )
}

/**
 * The page carries launch data signed for this moment, and a cached copy would bring back an old
 * one.
 */
const answer = (type: string, body: string) =>
  new Response(body, {
    headers: { 'content-type': `${type}; charset=utf-8`, 'cache-control': 'no-store' },
  })
