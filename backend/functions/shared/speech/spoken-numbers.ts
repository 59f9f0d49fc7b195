/** Number words without their endings; a longer one stands before its own beginning. */
const numberWords: [beginning: string, value: number][] = [
  ['одиннадцат', 11],
  ['двенадцат', 12],
  ['тринадцат', 13],
  ['четырнадцат', 14],
  ['пятнадцат', 15],
  ['шестнадцат', 16],
  ['семнадцат', 17],
  ['восемнадцат', 18],
  ['девятнадцат', 19],
  ['двадцат', 20],
  ['тридцат', 30],
  ['сорок', 40],
  ['пятьдесят', 50],
  ['пятидесят', 50],
  ['шестьдесят', 60],
  ['шестидесят', 60],
  ['семьдесят', 70],
  ['семидесят', 70],
  ['восемьдесят', 80],
  ['восьмидесят', 80],
  ['девяност', 90],
  ['перв', 1],
  ['один', 1],
  ['одн', 1],
  ['втор', 2],
  ['дв', 2],
  ['трет', 3],
  ['тр', 3],
  ['четверт', 4],
  ['четыр', 4],
  ['пят', 5],
  ['шест', 6],
  ['седьм', 7],
  ['сем', 7],
  ['восьм', 8],
  ['восем', 8],
  ['девят', 9],
  ['десят', 10],
  ['сто', 100],
]

/** Of numbers and ordinals in all cases. So «пятница» isn't five, «двери» aren't two and «стол» isn't a hundred. */
const ENDINGS =
  /^([аеиоуья]|ый|ий|ая|ья|ое|ую|ью|ого|его|ому|ему|ом|ем|ой|ей|ым|им|их|ми|ух|ум|умя|емя|ех|ьего|ьему|ьем|ьей|ьи)?$/

const fixedAmounts: [RegExp, string][] = [
  [/полтора часа/g, '90 минут'],
  [/полчаса|пол часа/g, '30 минут'],
  [/четверть часа/g, '15 минут'],
  [/полторы минуты/g, '1.5 минуты'],
  [/полминуты|пол минуты/g, '30 секунд'],
  [/(^|\s)пар[ау] (?=минут|секунд)/g, '$12 '],
]

/** In minutes. «Часы» are a clock. */
const units: [RegExp, share: number][] = [
  [/^час(а|ов|ик)?$/, 60],
  [/^мин(ут\S*)?$/, 1],
  [/^сек(унд\S*)?$/, 1 / 60],
]
/** «Минуту» is one; «минут» alone names no amount. */
const ONE = /^(час|минутк?[ау]|секунд[ау])$/

export interface Word {
  text: string
  number?: number
  /** Of a time, with its number and unit. */
  minutes?: number
}

/** Lower-case words, with numbers as such and times as one word each: «Двадцать пять минут!» is 25 minutes. */
export function readWords(text: string): Word[] {
  let plain = text
    .toLowerCase()
    .replaceAll('ё', 'е')
    .replace(/(\d)[,.](?=\d)/g, '$1.')
    .replace(/(\d)-?(ый|ой|ий|ая|ое|го|му|й|я|е)(?![а-я])/g, '$1')
    .replace(/\+(?=\s*\d)/g, ' плюс ')
    .replace(/(^|\s)[-−–](?=\d)/g, ' минус ')
    // «Что-то» asks nothing.
    .replace(/-(то|нибудь|либо)(?![а-я])/g, '$1')
  plain = plain
    .replace(/[^a-zа-я0-9.:]+|[.:](?!\d)/g, ' ')
    .trim()
    // Nor does «ну что, поехали».
    .replace(/^(а |так |и )?ну что ж?е? ?(?!там|с |у |$)/, '')
    // Rebuys as recognition writes them: «ре бай», «рыбай», «райбай».
    .replace(/(?<![а-я])р[еиыэ]й? ?ба(?=[йиеюя])|(?<![а-я])рай ?ба(?=[йиеюя])/g, 'реба')
  for (const [pattern, amount] of fixedAmounts) plain = plain.replace(pattern, amount)
  return readTimes(readNumbers(plain.split(' ').filter(Boolean)))
}

function readNumbers(words: string[]): Word[] {
  const read: Word[] = []
  /** What may follow a number word as its smaller part: «сто», «двадцать», «пять». */
  let room = 0
  for (const text of words) {
    const value = numberWords.find(
      ([beginning, value]) =>
        text === beginning ||
        (value < 100 && text.startsWith(beginning) && ENDINGS.test(text.slice(beginning.length))),
    )?.[1]
    const last = read.at(-1)
    if (value && value < room && last?.number) last.number += value
    else read.push({ text, number: value ?? (/^\d+(\.\d+)?$/.test(text) ? Number(text) : undefined) })
    room = value === 100 ? 100 : value && value >= 20 ? 10 : 0
  }
  return read
}

function readTimes(words: Word[]): Word[] {
  const read: Word[] = []
  let lastShare = 0
  for (let at = 0; at < words.length; at++) {
    const word = words[at] as Word
    const share = units.find(([unit]) => unit.test(word.text))?.[1]
    if (!share) {
      read.push(word)
      continue
    }
    let amount = ONE.test(word.text) ? 1 : undefined
    if (read.at(-1)?.number !== undefined) amount = read.pop()?.number
    else if (!amount) {
      // «Минут пять» are about five, as are those of «минут на пять».
      const isParted = ['на', 'через'].includes(words[at + 1]?.text ?? '')
      const next = words[at + (isParted ? 2 : 1)]
      amount = next?.number
      if (isParted && amount) read.push(words[++at] as Word)
      if (amount) at++
    }
    const minutes = amount && amount * share
    const before = read.at(-1)
    if (minutes && before?.minutes && share < lastShare) before.minutes += minutes
    else read.push({ text: word.text, minutes })
    lastShare = share
  }
  return read
}
