import { plainText } from '@/ui/lists/search.ts'

/** Letters that people write for one another, and signs that mean something in a pattern. */
const ANY_LETTER = /[её%_*\\]/g

/** For `ilike`: a name that fits each of them has all the words. */
export const patternsOf = (sought: string) =>
  plainText(sought)
    .split(' ')
    .map((word) => `%${word.replace(ANY_LETTER, '_')}%`)
