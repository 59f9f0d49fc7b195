import { findNameColumns } from '@/core/import/columns.ts'
import { isTotal } from '@/core/import/import-rows.ts'
import { whoIsMeant } from '@/core/who-is-meant.ts'
import type { KnownPlayer, SoughtPerson } from '@/player/search/recognition.ts'
import { plainText } from '@/ui/lists/search.ts'
import { withoutUnseen } from '@/ui/text/unseen-signs.ts'

/** Marks addresses that nobody can receive mail at: the director knew only the player's name. */
const PLACEHOLDER_EMAIL_DOMAIN = 'players.tavrello.invalid'

export const makePlaceholderEmail = (name: string) =>
  `${name.trim().toLowerCase().replace(/\s+/g, '.')}@${PLACEHOLDER_EMAIL_DOMAIN}`

/** «[x] Анна»: what a list has for a tick. */
const BOX = String.raw`\[[\sxхv✓✔]*\]`
/** «2. Анна», «№2 Анна», «2️⃣ Анна», «• Анна», «- [x] Анна», «+ Анна» or «@Анна»: how lists and chats begin their lines. */
const LINE_START = new RegExp(
  String.raw`^(?:\s*(?:\d+\s*[.)]|[#№]\s*\d+[.):]?|\d+\uFE0F?\u20E3|[-–—•·*✓✔☑✅➕~@]\uFE0F?|\+(?!\d)|\+\d{1,2}(?=\s)|${BOX}))+\s*`,
  'iu',
)
/** «Анна,», «Анна ✅» or «Анна +1»: what is left behind a name that was copied or ticked off. */
const LINE_END = new RegExp(String.raw`(?:[\s,:;✓✔☑✅➕~]|\uFE0F|\+\d{0,2}|${BOX})+$`, 'iu')

const PICTURES = /(?:[\p{Extended_Pictographic}\p{Emoji_Modifier}\p{Regional_Indicator}]|\u200D|\uFE0F)+/gu
/** «буду позже», «к 20:00»: when somebody comes, be it behind his name or on a line of its own. */
const COMING = String.raw`(?:(?:я\s+)?(?:буду|приду|подойду|подъеду|опозда\p{L}*|позже)(?!\p{L})|(?:[кв]\s+)?\d{1,2}:\d\d).*`
const IS_COMING = new RegExp(`^${COMING}`, 'iu')
/** «Анна (к восьми)», «Анна - опоздаю», «Анна буду позже», «Анна №2». */
const REMARK = new RegExp(
  String.raw`\s*[([{].*|\s+[-–—].*|\s+${COMING}|\s*[,:].*|\s*[#№]\s*\d+$|[!?.…]+$`,
  'u',
)

/** «[13:05, 02.01.2027] Анна: +» or «02.01.2027, 13:05 - Анна: +»: how one chat copies what was written in it. */
const SENT_AT = /^\s*(?:\[[^\]]*\d:\d\d[^\]]*\]|\d[\d./]*,?\s+\d{1,2}:\d\d(?::\d\d)?\s+[-–—])\s*/gmu
/** «Анна, [02.01.2027 13:05]», and on the next line «+»: how another one does. */
const SENT_BY = /,\s*\[[^\]\n]*\d:\d\d[^\]\n]*\]:?[^\S\n]*(\n(?=[^\S\n]*\S))?/gu

const withoutTimes = (text: string) =>
  text.replace(SENT_BY, (_, goesOn?: string) => (goesOn ? ': ' : '')).replace(SENT_AT, '')

/** «Анна +7 916 123-45-67»: ten to twelve digits at the end are a phone. */
const NUMBER =
  /^(.*?[^\s,;:(\p{Pd}])[\s,;:(\p{Pd}]+(?:т(?:ел)?\.?\s*)?\+?\d(?:[\s()\p{Pd}.]*\d){9,11}[\s)]*$/iu

/** Between cells that were copied from a spreadsheet or from its file. */
const BORDER = /[\t;]/
/** A spreadsheet's boxes are copied as words. */
const isWord = (cell: string) => /\p{L}/u.test(cell) && !/^\s*(true|false|истина|ложь)\s*$/i.test(cell)

/** The name that was typed, without its list's signs; empty where a dash or a dot stands for nobody. */
export const readName = (typed: string) => {
  // Of a line from a spreadsheet the name is the first cell with letters.
  const cells = withoutUnseen(typed).split(BORDER)
  const cell = cells.find(isWord) ?? cells.find((text) => text.trim()) ?? ''
  const name = cell.replace(LINE_START, '').replace(NUMBER, '$1').replace(LINE_END, '').trim()
  return /[\p{L}\p{N}]/u.test(name) && !isTotal(name) && !IS_COMING.test(name) ? name : ''
}

/** The name without pictures and remarks, if it has any. They may belong to it, so this counts only where somebody is called so. */
export function bareName(name: string) {
  const bare = readName(name.replace(PICTURES, ' ').trim().replace(REMARK, '').replace(/\s+/g, ' '))
  return bare && bare !== name ? bare : undefined
}

/** «Анна, Борис, Вера» are several. What isn't written like a name belongs to the one before it: «Анна, опоздаю». */
function splitNames(line: string): string[] {
  if (BORDER.test(line)) return [line]
  const [first = '', ...others] = line.split(',')
  const isCapital = (text: string) => /^\P{L}*\p{Lu}/u.test(text)
  const names = [first]
  for (const part of others) {
    if (/\p{L}/u.test(part) && (isCapital(part) || !isCapital(first))) names.push(part)
    else names.push(`${names.pop()},${part}`)
  }
  return names
}

/** «Игрок», «Телефон»: copied along with the columns below, and tells which of them has the names. */
function findNames(line: string) {
  const cells = line.split(BORDER)
  if (cells.length < 2) return undefined
  const { name, surname } = findNameColumns(cells)
  if (name === undefined) return undefined
  return (line: string) => {
    const cells = line.split(BORDER)
    return `${cells[name] ?? ''} ${cells[surname ?? -1] ?? ''}`
  }
}

/** One name a line; lines without one are left out. */
export function parseNameList(text: string): string[] {
  // «Список на пятницу:» is nobody.
  const lines = withoutTimes(withoutUnseen(text))
    .split(/\r?\n/)
    .filter((line) => line.trim() && !/:\s*$/.test(line))
  const pickNames = findNames(lines[0] ?? '')
  // A spreadsheet's numbers have no dot behind them.
  const isCounted = lines.length > 1 && lines.every((line, index) => Number.parseInt(line, 10) === index + 1)
  const withoutNumber = (line: string) => line.replace(/^\s*\d+(\uFE0F?\u20E3|[.)])?/u, '')
  const names = pickNames ? lines.slice(1).map(pickNames) : isCounted ? lines.map(withoutNumber) : lines
  return names.flatMap(splitNames).map(readName).filter(Boolean)
}

export type NameOutcome =
  | 'known player'
  | 'new player'
  | 'repeated'
  | 'already registered'
  /** Several have that name. */
  | 'asked'
  /** The database has not yet said whose name it is. */
  | 'sought'

/** Somebody to enter, as he was typed. */
export interface NamedPerson extends SoughtPerson {
  name: string
  /** Names him among those who were typed with him. */
  key?: string
  /** Somebody of this name stands before him. */
  repeats?: boolean
  /** Who was chosen for him, be it the id of somebody new. */
  player_id?: string
}

export interface NamedEntry extends NamedPerson {
  outcome: NameOutcome
  /** Who it may be. */
  found: readonly KnownPlayer[]
  /** Whom he is taken for; null for somebody new, undefined while that isn't known. */
  player: KnownPlayer | null | undefined
}

interface Field {
  /** Who each of them may be. Undefined until they are looked up. */
  found: readonly (readonly KnownPlayer[])[] | undefined
  registeredIds: Iterable<string>
}

/** What becomes of each: a person is entered once. */
export function planNamedEntries(people: readonly NamedPerson[], field: Field): NamedEntry[] {
  const registered = new Set(field.registeredIds)
  const seen = new Set<string>()
  const decide = ({ name, player_id }: NamedPerson, player: KnownPlayer | null | undefined): NameOutcome => {
    const person = player?.id ?? player_id ?? plainText(name)
    if (seen.has(person)) return 'repeated'
    seen.add(person)
    if (player && registered.has(player.id)) return 'already registered'
    return player ? 'known player' : player === null ? 'new player' : 'sought'
  }
  return people.map((person, index) => {
    const found = field.found?.[index]?.map((player) =>
      registered.has(player.id) ? { ...player, note: 'уже зарегистрирован' } : player,
    )
    const player = found && whoIsMeant({ found, chosen: person.player_id })
    const outcome = found && player === undefined ? 'asked' : decide(person, player)
    return { ...person, found: found ?? [], player, outcome }
  })
}
