import { findNameColumns } from '@/core/import/columns.ts'
import { isTotal } from '@/core/import/import-rows.ts'
import { nameKey } from '@/core/same-name.ts'
import type { SoughtPerson } from '@/player/search/recognition.ts'
import { withoutUnseen } from '@/ui/text/unseen-signs.ts'
import {
  findAnswer,
  isAboutList,
  isAbsence,
  isDoubt,
  isProse,
  isRemark,
  isReserve,
  isTalk,
  REMARK,
  REQUEST,
  WITHOUT,
} from './chat-words.ts'

/** Why a line enters nobody unless the director says so: it is no name, or he waits, or doesn't come, or doesn't know yet. */
export type Aside = 'nobody' | 'in reserve' | 'absent' | 'in doubt'

/** Somebody as a line names him. */
export interface TypedPerson extends SoughtPerson {
  /** Empty where a number stands alone. */
  name: string
  /** What stood beside the name and is no part of it: «буду к 20:00». */
  remark?: string
  aside?: Aside
}

/** Reading takes long where a word or a gap has thousands of signs, as in data that was pasted by mistake. */
const tidy = (text: string) =>
  withoutUnseen(text)
    .replace(/[^\S\n\t]+/g, ' ')
    .replace(/(\S{100})\S+/g, '$1')

/** «[x] Анна»: what a list has for a tick. */
const BOX = String.raw`\[[\sxхv✓✔]*\]`
/** «2. Анна», «№2 Анна», «2️⃣ Анна», «• Анна», «- [x] Анна», «+ Анна», «@Анна», «19:05 Анна» or «стол 2 Анна»: how lists and chats begin their lines. */
const LINE_START = new RegExp(
  String.raw`^(?:\s*(?:\d+\s*[.)](?!\d)|\d{1,3}\s*[-–—]\s*(?=\p{L})|🔟|[#№]\s*\d+[.):]?|\d+\uFE0F?\u20E3|[-–—•·*✓✔☑✅➕~@]\uFE0F?|\+(?!\d)|\+\d{1,2}(?=\s)|\d{1,2}:\d\d\s+(?=\p{L})|(?:стол|место)\s*№?\d+[\s,.:)]+(?=\p{L})|${BOX}))+\s*`,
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

/** «[В ответ на Анна]» */
const REPLY = /^\s*\[(?:в ответ на|in reply to)\s[^\]\n]*\]\s*\n/gimu

const withoutTimes = (text: string) =>
  text
    .replace(REPLY, '')
    .replace(SENT_BY, (_, goesOn?: string) => (goesOn ? ': ' : ''))
    .replace(SENT_AT, '')

/** Between cells that were copied from a spreadsheet or from its file. */
const BORDER = /[\t;]/
/** A spreadsheet's boxes are copied as words. */
const isWord = (cell: string) => /\p{L}/u.test(cell) && !/^\s*(true|false|истина|ложь)\s*$/i.test(cell)

/** Digits with at most signs between them. */
const digits = (count: string) => String.raw`(?:[\s().\p{Pd}]*\d)${count}(?!\d)`
/** What may stand before it belongs to the first group: older browsers can't look back. */
const contact = (sign: string, before = '') => new RegExp(`(${before})(${sign})(?:\\s*[)>])?`, 'giu')
const EMAIL = contact(String.raw`[^\s@,;:<>()"]+@[^\s@,;:<>()"]+\.[a-z]{2,}`)
const TELEGRAM = contact(
  String.raw`(?:(?:https?:\/\/)?(?:t|telegram)\.me\/|@)[a-z]\w{3,31}(?!\w)`,
  String.raw`^|[^\w@]`,
)
/** Numbers from here, be it without the 8, and then others: «+1 8 916…» is a guest and a number. */
const PHONE = contact(`(?:\\+?7|8)${digits('{10}')}|9${digits('{9}')}`, String.raw`^|[^\d+]`)
const PHONES = [
  PHONE,
  contact(`\\+\\d${digits('{9,13}')}`),
  contact(`\\d${digits('{9,11}')}|\\d{2,3}-\\d\\d-\\d\\d(?!\\d)`, String.raw`^|\D`),
]
/** Stands where a contact was taken out. */
const HOLE = '\0'
/** «(жена 8 916…)» */
const ASIDE = /\([^()]*\0[^()]*\)?/g
/** «тел.», «(моб:» */
const NAMED =
  /(?:[(<,]\s*|(^|\P{L}))(?:(?:т|тел|телефон|моб|сот|номер|ватсап|whatsapp|тг|tg|телеграмм?|telegram|почта|e-?mail)[.:\s]+)?\0/giu

const LINK = /https?:\/\/\S+/gi

/** What somebody is reached by, wherever in the text it stands, and the text without it. */
function takeContacts(text: string) {
  // «9) 8 905…» has no number that begins with 9.
  const [count = ''] = /^\s*\d{1,3}[.)]\s+/.exec(text) ?? []
  const line = text.slice(count.length)
  let rest = line
  const take = (sign: RegExp) => {
    const [[, , found] = []] = rest.matchAll(sign)
    rest = rest.replace(sign, `$1${HOLE}`)
    return found?.trim()
  }
  const email = take(EMAIL)
  const telegram = take(TELEGRAM)
  const phone = PHONES.map(take).find(Boolean)
  rest = rest.replace(LINK, ' ').replace(ASIDE, ' ').replace(NAMED, '$1 ').replaceAll(HOLE, ' ')
  const contacts: SoughtPerson = {
    ...(phone && { phone }),
    ...(telegram && { telegram }),
    ...(email && { email }),
  }
  return { contacts, rest: count + (rest === line ? line : rest.replace(/[\s,:(</\p{Pd}]+$/u, '').trim()) }
}

/** Of a line from a spreadsheet the name is the first cell with letters; the next one may have the surname. */
function pickName(cells: readonly string[]) {
  const at = cells.findIndex(isWord)
  const [name = '', next = ''] = cells.slice(Math.max(at, 0)).map((cell) => cell.trim())
  const isOneWord = (cell: string) => /^\p{Lu}[\p{L}-]+$/u.test(cell) && !isAboutList(cell)
  return isOneWord(name) && isOneWord(next) ? `${name} ${next}` : name
}

const trimLine = (text: string) => text.replace(LINE_START, '').replace(LINE_END, '').trim()
const trimRemark = (text: string) => text.replace(/^[\s,:(/\p{Pd}]+|[\s,)]+$/gu, '')

/** «Анна буду к 20:00» and, in a copied chat, «Анна: Запишите» are a name and a remark. */
function splitRemark(text: string): [name: string, remark?: string] {
  const [, author = '', said = ''] = /^([^:]*\p{L}[^:]*):(?!\d)(.*)$/su.exec(text) ?? []
  if (author) return [author, trimRemark(said)]
  const at = text.search(REMARK)
  if (at < 0) return [text]
  // «Анна К. опоздает»
  const end = /\p{Lu}$/u.test(text.slice(0, at)) && text[at] === '.' ? at + 1 : at
  return [text.slice(0, end), trimRemark(text.slice(end))]
}

/** Also of what stands above a list: «Резерв». */
function findAside(remark: string): Aside | undefined {
  if (isAbsence(remark)) return 'absent'
  if (isReserve(remark)) return 'in reserve'
  return isDoubt(remark) ? 'in doubt' : undefined
}

/** «❌ Анна» */
const CROSS = /\s*[❌🚫👎]\s*/gu

/** The person whom a field or a line names: without his list's signs, and with remarks and contacts apart from the name. */
export function readPerson(typed: string): TypedPerson {
  const cells = tidy(typed).split(BORDER).map(takeContacts)
  const contacts: SoughtPerson = Object.assign({}, ...cells.map(({ contacts }) => contacts).reverse())
  const line = trimLine(pickName(cells.map(({ rest }) => rest)))
  const left = line.replace(WITHOUT, '').replace(CROSS, '')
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

/** What isn't written like a name belongs to the one before it: «Анна, опоздаю», «Анна 8 916… (муж 8 905…)». */
function gatherNames([first = '', ...others]: string[], glue: string) {
  const names = [first]
  for (const part of others) {
    const isName = /\p{L}/u.test(takeContacts(part).rest) && !isRemark(part)
    if (isName && (isCapital(part) || !isCapital(first))) names.push(part)
    else names.push(`${names.pop()}${glue}${part}`)
  }
  return names
}

/** «1. Анна 2. Борис», «@anna @boris», «Анна + Олег», «Анна и Олег», «Анна/Олег» */
const splitAtSeams = (line: string) =>
  /^\s*(?:@\w+[\s,]*)+$/.test(line)
    ? line.split(/[\s,]+(?=@)/)
    : line
        .replace(/\s+(?=\d{1,3}[.)]\s*\p{L})/gu, '\n')
        .replace(/(\p{Lu}\p{Ll}+)(?:\s+(?:\+|и)\s+|\s*\/\s*)(?=\p{Lu}\p{Ll})/gu, '$1\n')
        .split('\n')

/** «Анна, Борис, Вера», «Анна 8 916… Борис 8 905…» are several. */
function splitNames(line: string): string[] {
  if (BORDER.test(line)) return [line]
  const hasNamesFirst = /^\P{N}*\p{L}/u.test(trimLine(line))
  return gatherNames(hasNamesFirst ? line.replace(PHONE, '$&\n').split('\n') : [line], '')
    .flatMap((part) => gatherNames(part.split(','), ','))
    .flatMap(splitAtSeams)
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

/** «Анна 10000», «Борис 25000»: sums or stacks. One alone may belong to a name. */
function apartFromSums(lines: readonly string[]) {
  const sum = /(\p{L})[\s\p{Pd}:]+(\d[\d\s]*00)\s*$/u
  const count = lines.filter((line) => sum.test(line)).length
  return count > 1 && count * 2 > lines.length ? lines.map((line) => line.replace(sum, '$1, $2')) : lines
}

/** «Резерв: Анна, Борис» */
const LABELLED = /^([^:]*\p{L}[^:]*):\s*(.*\p{L}.*)$/u

/** Whoever a pasted list names, and what in it names nobody. */
export function parseNameList(text: string): TypedPerson[] {
  const all = withoutTimes(tidy(text))
    .split(/\r?\n/)
    .filter((line) => line.trim())
    .map((line) =>
      /^\s*".*"\s*$/.test(line)
        ? line
            .trim()
            .slice(1, -1)
            .replace(/"[,;]"/g, '\t')
        : line,
    )
    .map((line) => line.replace(/\s\|\s/g, '\t'))
    .map((line) => (line.includes('\t') ? line : line.replace(/;\s+(?=\S)/g, ', ')))
  const pickNames = findNames(all[0] ?? '')
  const people: TypedPerson[] = []
  /** What a heading says of all below it: «Резерв». */
  let section: Aside | undefined
  /** Whether numbers stand on lines above the names, as the first one does, and the last of them. */
  let hasNumbersFirst: boolean | undefined
  let above: SoughtPerson | undefined
  const nameless = (): TypedPerson => ({ name: '', ...(section && { aside: section }) })
  const add = (person: TypedPerson) => {
    if (above && hasContact(person)) people.push({ ...nameless(), ...above })
    people.push({ ...(!hasContact(person) && above), ...person })
    above = undefined
  }
  for (const line of pickNames ? all.slice(1).map(pickNames) : apartFromSums(withoutCount(all))) {
    const { contacts, rest } = takeContacts(line)
    const said = trimLine(rest)
    const answer = findAnswer(said)
    const last = people.findLast(({ aside }) => aside !== 'nobody')
    if (!/[\p{L}\p{N}]/u.test(said) && !contacts.telegram) {
      if (!hasContact(contacts)) continue
      hasNumbersFirst ??= !last
      // «5. 8 916…» is somebody himself.
      const isOwn = /\d/.test(rest)
      if (last && !hasNumbersFirst && !isOwn && !hasContact(last)) Object.assign(last, contacts)
      else {
        if (above) add(nameless())
        above = contacts
        if (isOwn || !hasNumbersFirst) add(nameless())
      }
    } else if (isProse(said)) {
      people.push({ name: said, aside: 'nobody' })
    } else if (hasContact(contacts) && /^\s*:/.test(rest)) {
      // In a chat somebody may be known by his number alone.
      add(readPerson(line))
    } else if (last && isRemark(said) && !answer) {
      last.remark = [last.remark, said].filter(Boolean).join(', ')
      last.aside = findAside(said) ?? last.aside
    } else if (isAboutList(said) || answer || isTotal(said) || /:\s*$/.test(line)) {
      section = findAside(answer ?? said)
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
  if (above) add(nameless())
  return people.filter((person, at) => !isTakenBack(person, people.slice(at + 1), people))
}

/** In a chat people say hello before they sign up, and some that they can't come after all: their last word counts. */
function isTakenBack({ name, aside }: TypedPerson, later: TypedPerson[], all: TypedPerson[]) {
  const isSame = (other: TypedPerson) => nameKey(other.name) === nameKey(name)
  if (aside === 'nobody') return all.some((other) => other.aside !== 'nobody' && isSame(other))
  return later.some((other) => other.aside === 'absent' && isSame(other))
}
