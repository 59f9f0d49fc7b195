/** Beginnings of number words in all their cases and as ordinals; a longer one stands before its own beginning. */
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
  ['два', 2],
  ['две', 2],
  ['двух', 2],
  ['трет', 3],
  ['три', 3],
  ['трех', 3],
  ['четверт', 4],
  ['четыр', 4],
  ['пят', 5],
  ['шест', 6],
  ['седьм', 7],
  ['семь', 7],
  ['семи', 7],
  ['восьм', 8],
  ['восем', 8],
  ['девят', 9],
  ['десят', 10],
]

const fixedAmounts: [RegExp, string][] = [
  [/полтора часа/g, '90 минут'],
  [/полчаса|пол часа/g, '30 минут'],
  [/четверть часа/g, '15 минут'],
  [/полторы минуты/g, '1.5 минуты'],
  [/полминуты|пол минуты/g, '30 секунд'],
  [/(^|\s)час(?=\s|$)/g, '$160 минут'],
]

/** Lower-case words with every number in digits: «Двадцать пять минут!» becomes 25, минут. */
export function readWords(text: string): string[] {
  let plain = text
    .toLowerCase()
    .replaceAll('ё', 'е')
    .replace(/(\d)[,.](?=\d)/g, '$1.')
  plain = plain.replace(/[^a-zа-я0-9.]+|\.(?!\d)/g, ' ').trim()
  for (const [pattern, amount] of fixedAmounts) plain = plain.replace(pattern, amount)
  const words: string[] = []
  let tens = 0
  for (const word of plain.split(' ').filter(Boolean)) {
    const value = numberWords.find(([beginning]) => word.startsWith(beginning))?.[1]
    if (value === undefined) words.push(word.replace(/^(\d+)(й|я|е|ый|ой|го|му)$/, '$1'))
    else if (tens && value < 10) words.splice(-1, 1, String(tens + value))
    else words.push(String(value))
    tens = value && value >= 20 ? value : 0
  }
  return words
}

/** The time named, in minutes; «минуту» without a number is one. */
export function readMinutes(words: string[]): number | undefined {
  for (const [unit, share] of [
    ['мин', 1],
    ['сек', 1 / 60],
    ['час', 60],
  ] as const) {
    const at = words.findIndex((word) => word.startsWith(unit))
    if (at < 0) continue
    const amount = Number(words[at - 1])
    return (Number.isFinite(amount) && at > 0 ? amount : 1) * share
  }
  return readNumber(words)
}

export function readNumber(words: string[]): number | undefined {
  const found = words.find((word) => /^\d+(\.\d+)?$/.test(word))
  return found === undefined ? undefined : Number(found)
}
