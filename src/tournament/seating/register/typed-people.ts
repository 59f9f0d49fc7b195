import { findNameColumns } from '@/core/import/columns.ts'
import { isTotal } from '@/core/import/import-rows.ts'
import { nameKey } from '@/core/same-name.ts'
import type { SoughtPerson } from '@/player/search/recognition.ts'
import { withoutUnseen } from '@/ui/text/unseen-signs.ts'
import {
  isAboutList,
  isAbsence,
  isRemark,
  isReserve,
  isTalk,
  REMARK,
  REQUEST,
  WITHOUT,
} from './chat-words.ts'

/** Why a line enters nobody unless the director says so: it is no name, or he waits, or doesn't come. */
export type Aside = 'nobody' | 'in reserve' | 'absent'

/** Somebody as a line names him. */
export interface TypedPerson extends SoughtPerson {
  /** Empty where a number stands alone. */
  name: string
  /** What stood beside the name and is no part of it: «буду к 20:00». */
  remark?: string
  aside?: Aside
}

/** «[x] Анна»: what a list has for a tick. */
const BOX = String.raw`\[[\sxхv✓✔]*\]`
/** «2. Анна», «№2 Анна», «2️⃣ Анна», «• Анна», «- [x] Анна», «+ Анна» or «@Анна»: how lists and chats begin their lines. */
const LINE_START = new RegExp(
  String.raw`^(?:\s*(?:\d+\s*[.)](?!\d)|\d{1,3}\s*[-–—]\s*(?=\p{L})|🔟|[#№]\s*\d+[.):]?|\d+\uFE0F?\u20E3|[-–—•·*✓✔☑✅➕~@]\uFE0F?|\+(?!\d)|\+\d{1,2}(?=\s)|${BOX}))+\s*`,
  'iu',
)
/** «Анна,», «Анна ✅» or «Анна -»: what is left behind a name that was copied or ticked off. */
const LINE_END = new RegExp(String.raw`(?:[\s,:;✓✔☑✅➕~+]|\s[-–—]|\uFE0F|${BOX})+$`, 'iu')

const PICTURES = /(?:[\p{Extended_Pictographic}\p{Emoji_Modifier}\p{Regional_Indicator}]|\u200D|\uFE0F)+/gu
/** «Анна (из Твери)», «Анна - подруга Олега», «Анна №2». */
const ADDITION = /\s*[([{].*|\s+[-–—].*|\s*[,:].*|\s*[#№]\s*\d+$|[!?.…]+$/u

/** «[13:05, 02.01.2027] Анна: +» or «02.01.2027, 13:05 - Анна: +»: how one chat copies what was written in it. */
const SENT_AT = /^\s*(?:\[[^\]]*\d:\d\d[^\]]*\]|\d[\d./]*,?\s+\d{1,2}:\d\d(?::\d\d)?\s+[-–—])\s*/gmu
/** «Анна, [02.01.2027 13:05]», and on the next line «+»: how another one does. */
const SENT_BY = /,\s*\[[^\]\n]*\d:\d\d[^\]\n]*\]:?[^\S\n]*(\n(?=[^\S\n]*\S))?/gu

const withoutTimes = (text: string) =>
  text.replace(SENT_BY, (_, goesOn?: string) => (goesOn ? ': ' : '')).replace(SENT_AT, '')

/** Between cells that were copied from a spreadsheet or from its file. */
const BORDER = /[\t;]/
/** A spreadsheet's boxes are copied as words. */
const isWord = (cell: string) => /\p{L}/u.test(cell) && !/^\s*(true|false|истина|ложь)\s*$/i.test(cell)

/** Digits with at most signs between them. */
const digits = (count: string) => String.raw`(?:[\s().\p{Pd}]*\d)${count}(?!\d)`
/** «тел.», «(моб:» */
const NAMED = String.raw`(?:[(<,]\s*)?(?:(?<!\p{L})(?:т|тел|телефон|моб|сот|номер|ватсап|whatsapp|тг|tg|телеграмм?|telegram|почта|e-?mail)[.:\s]+)?`
const contact = (sign: string) => new RegExp(`${NAMED}(${sign})\\s*[)>]?`, 'giu')
const EMAIL = contact(String.raw`[^\s@,;:<>()"]+@[^\s@,;:<>()"]+\.[a-z]{2,}`)
const TELEGRAM = contact(String.raw`(?:(?:https?:\/\/)?(?:t|telegram)\.me\/|(?<![\w@])@)[a-z]\w{3,31}(?!\w)`)
/** Numbers from here, be it without the 8, and then others: «+1 8 916…» is a guest and a number. */
const PHONES = [
  contact(`(?<![\\d+])(?:(?:\\+?7|8)${digits('{10}')}|9${digits('{9}')})`),
  contact(`\\+\\d${digits('{9,13}')}`),
  contact(`(?<!\\d)(?:\\d${digits('{9,11}')}|\\d{2,3}-\\d\\d-\\d\\d(?!\\d))`),
]

const LINK = /https?:\/\/\S+/gi

/** What somebody is reached by, wherever in the text it stands, and the text without it. */
function takeContacts(text: string) {
  // «9) 8 905…» has no number that begins with 9.
  const [count = ''] = /^\s*\d{1,3}[.)]\s+/.exec(text) ?? []
  const line = text.slice(count.length)
  let rest = line
  const take = (sign: RegExp) => {
    const [[, found] = []] = rest.matchAll(sign)
    rest = rest.replace(sign, ' ')
    return found?.trim()
  }
  const email = take(EMAIL)
  const telegram = take(TELEGRAM)
  const phone = PHONES.map(take).find(Boolean)
  rest = rest.replace(LINK, ' ')
  const contacts: SoughtPerson = {
    ...(phone && { phone }),
    ...(telegram && { telegram }),
    ...(email && { email }),
  }
  return { contacts, rest: count + (rest === line ? line : rest.replace(/[\s,:(<\p{Pd}]+$/u, '').trim()) }
}

/** Of a line from a spreadsheet the name is the first cell with letters; the next one may have the surname. */
function pickName(cells: readonly string[]) {
  const at = cells.findIndex(isWord)
  const [name = '', next = ''] = cells.slice(Math.max(at, 0)).map((cell) => cell.trim())
  const isOneWord = (cell: string) => /^\p{Lu}[\p{L}-]+$/u.test(cell) && !isAboutList(cell)
  return isOneWord(name) && isOneWord(next) ? `${name} ${next}` : name
}

const trimLine = (text: string) => text.replace(LINE_START, '').replace(LINE_END, '').trim()
const trimRemark = (text: string) => text.replace(/^[\s,:(\p{Pd}]+|[\s,)]+$/gu, '')

/** «Анна буду к 20:00» and, in a copied chat, «Анна: Запишите» are a name and a remark. */
function splitRemark(text: string): [name: string, remark?: string] {
  const [, author = '', said = ''] = /^([^:]*\p{L}[^:]*):(?!\d)(.*)$/su.exec(text) ?? []
  if (author) return [author, trimRemark(said)]
  const at = text.search(REMARK)
  return at > 0 ? [text.slice(0, at), trimRemark(text.slice(at))] : [text]
}

/** Also of what stands above a list: «Резерв». */
function findAside(remark: string): Aside | undefined {
  if (isAbsence(remark)) return 'absent'
  return isReserve(remark) ? 'in reserve' : undefined
}

/** The person whom a field or a line names: without his list's signs, and with remarks and contacts apart from the name. */
export function readPerson(typed: string): TypedPerson {
  const cells = withoutUnseen(typed).split(BORDER).map(takeContacts)
  const contacts: SoughtPerson = Object.assign({}, ...cells.map(({ contacts }) => contacts).reverse())
  const line = trimLine(pickName(cells.map(({ rest }) => rest)))
  const left = line.replace(WITHOUT, '')
  const [named, remark] = splitRemark(left.replace(REQUEST, ''))
  const name = trimLine(named)
  const aside = left !== line ? 'absent' : remark && (findAside(remark) ?? (isTalk(remark) && 'nobody'))
  return {
    // «@shark» may be all that is known.
    name: /[\p{L}\p{N}]/u.test(name) ? name : (contacts.telegram ?? '').replace(/.*[/@]/, ''),
    ...contacts,
    ...(remark && { remark }),
    ...(aside && { aside }),
  }
}

const hasContact = ({ phone, email }: SoughtPerson) => Boolean(phone || email)
/** A number alone may tell who it is. */
export const isSomebody = (person: TypedPerson) => Boolean(person.name) || hasContact(person)

/** The line that `readPerson` reads so. */
export const writePerson = ({ name, phone, telegram, email }: TypedPerson) =>
  [name, phone, telegram, email].filter(Boolean).join(' ')

/** The name without pictures and additions, if it has any. They may belong to it, so this counts only where somebody is called so. */
export function bareName(name: string) {
  const bare = trimLine(name.replace(PICTURES, ' ').trim().replace(ADDITION, '').replace(/\s+/g, ' '))
  return bare && bare !== name ? bare : undefined
}

const isCapital = (text: string) => /^\P{L}*\p{Lu}/u.test(text)

/** «1. Анна 2. Борис», «@anna @boris», «Анна + Олег», «Анна и Олег», «Анна/Олег»: where the next one begins. */
const SEAMS = [
  /\s+(?=\d{1,3}[.)]\s*\p{L})/u,
  /(?<=^@\w+(?:[\s,]+@\w+)*)[\s,]+(?=@)/u,
  /(?<=\p{Lu}\p{Ll}+)(?:\s+(?:\+|и)\s+|\s*\/\s*)(?=\p{Lu}\p{Ll})/u,
]

/** «Анна, Борис, Вера» are several. What isn't written like a name belongs to the one before it: «Анна, опоздаю». */
function splitNames(line: string): string[] {
  if (BORDER.test(line)) return [line]
  // «Анна 8 916… Борис 8 905…»
  const [phones] = PHONES
  if (phones && (line.match(phones)?.length ?? 0) > 1 && /^\P{N}*\p{L}/u.test(trimLine(line)))
    return line
      .replace(phones, '$&\n')
      .split('\n')
      .flatMap((part) => (part.trim() ? splitNames(part) : []))
  const [first = '', ...others] = line.split(',')
  const names = [first]
  for (const part of others) {
    const isName = /\p{L}/u.test(takeContacts(part).rest) && !isRemark(part)
    if (isName && (isCapital(part) || !isCapital(first))) names.push(part)
    else names.push(`${names.pop()},${part}`)
  }
  return SEAMS.reduce((parts, seam) => parts.flatMap((part) => part.split(seam)), names)
}

/** «Игрок», «Телефон»: copied along with the columns below, and tells which of them has the names. */
function findNames(line: string) {
  const cells = line.split(BORDER)
  if (cells.length < 2) return undefined
  const { name, surname } = findNameColumns(cells)
  if (name === undefined) return undefined
  return (line: string) => {
    const cells = line.split(BORDER)
    const named = `${cells[name] ?? ''} ${cells[surname ?? -1] ?? ''}`
    const contacts = cells.flatMap((cell) => Object.values(takeContacts(cell).contacts))
    return named.trim() && [named, ...contacts].join(' ')
  }
}

/** A spreadsheet's numbers have no dot behind them; a second part of the list begins with 1 again. */
function withoutCount(lines: readonly string[]) {
  const counts = lines.flatMap((line) => /^\s*(\d+)\s+(?=\D*\p{L})/u.exec(line)?.[1] ?? []).map(Number)
  const isCounted =
    counts.length > 1 && counts.every((count, at) => count === 1 || count === (counts[at - 1] ?? 0) + 1)
  return isCounted ? lines.map((line) => line.replace(/^\s*\d+\s+(?=\D*\p{L})/u, '')) : lines
}

/** «Резерв: Анна, Борис» */
const LABELLED = /^([^:]*\p{L}[^:]*):\s*(.*\p{L}.*)$/u

/** Whoever a pasted list names, and what in it names nobody. */
export function parseNameList(text: string): TypedPerson[] {
  const all = withoutTimes(withoutUnseen(text))
    .split(/\r?\n/)
    .filter((line) => line.trim())
    .map((line) => (line.includes('\t') ? line : line.replace(/;\s+(?=\S)/g, ', ')))
  const pickNames = findNames(all[0] ?? '')
  const people: TypedPerson[] = []
  /** What a heading says of all below it: «Резерв». */
  let section: Aside | undefined
  /** Whether numbers stand on lines above the names, as the first one does, and the last of them. */
  let hasNumbersFirst: boolean | undefined
  let above: SoughtPerson | undefined
  const add = (person: TypedPerson) => {
    if (above && hasContact(person)) people.push({ name: '', ...above })
    people.push({ ...(!hasContact(person) && above), ...person })
    above = undefined
  }
  for (const line of pickNames ? all.slice(1).map(pickNames) : withoutCount(all)) {
    const { contacts, rest } = takeContacts(line)
    const said = trimLine(rest)
    const last = people.findLast(({ aside }) => aside !== 'nobody')
    if (!/[\p{L}\p{N}]/u.test(said) && !contacts.telegram) {
      if (!hasContact(contacts)) continue
      hasNumbersFirst ??= !last
      // «5. 8 916…» is somebody himself.
      const isOwn = /\d/.test(rest)
      if (last && !hasNumbersFirst && !isOwn && !hasContact(last)) Object.assign(last, contacts)
      else {
        if (above) add({ name: '' })
        above = contacts
        if (isOwn || !hasNumbersFirst) add({ name: '' })
      }
    } else if (last && isRemark(said)) {
      last.remark = [last.remark, said].filter(Boolean).join(', ')
      last.aside = findAside(said) ?? last.aside
    } else if (isAboutList(said) || isTotal(said) || /:\s*$/.test(line)) {
      section = findAside(said)
      people.push({ name: said, aside: 'nobody' })
    } else {
      const [, label = '', names = ''] = LABELLED.exec(line) ?? []
      const isLabelled = label && isAboutList(label)
      for (const part of splitNames(isLabelled ? names : line)) {
        const person = readPerson(part)
        const aside = person.aside ?? (isLabelled ? findAside(label) : section)
        if (isSomebody(person)) add(aside ? { ...person, aside } : person)
      }
    }
  }
  if (above) add({ name: '' })
  return people.filter((person, at) => !isTakenBack(person, people.slice(at + 1), people))
}

/** In a chat people say hello before they sign up, and some that they can't come after all: their last word counts. */
function isTakenBack({ name, aside }: TypedPerson, later: TypedPerson[], all: TypedPerson[]) {
  const isSame = (other: TypedPerson) => nameKey(other.name) === nameKey(name)
  if (aside === 'nobody') return all.some((other) => other.aside !== 'nobody' && isSame(other))
  return later.some((other) => other.aside === 'absent' && isSame(other))
}
