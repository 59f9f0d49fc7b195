import { plainText } from '@/ui/lists/search.ts'

/** «Морозова Елена» is «Елена Морозова». */
export const nameKey = (name: string) => plainText(name).split(' ').sort().join(' ')

/** Initials tell nothing, nor does what a club notes in brackets. */
const wordsOf = (name: string) =>
  plainText(name)
    .replace(/\([^)]*\)/g, ' ')
    .match(/\p{L}{2,}/gu) ?? []

/** Whether each name has a word that the other lacks: a couple may have one surname and one phone. */
export function areTwoNames(one: string, other: string) {
  const [words, others] = [wordsOf(one), wordsOf(other)]
  const lacks = (some: string[], all: string[]) => some.some((word) => !all.includes(word))
  return lacks(words, others) && lacks(others, words)
}
