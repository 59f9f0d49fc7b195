import type { Catalogue } from './catalogue.ts'

/** The screens ask in some hundred ways; strangers can in endless ones. */
const MOST = 500
const LONGEST = 2000

/** Screens ask the same again and again, so what was made of a request is kept for the next, as long as the catalogue holds. */
export function createKeptReads<T extends object>() {
  const kept = new Map<string, T>()
  let madeFrom: Catalogue | undefined
  return (catalogue: Catalogue, request: string, make: () => T): T => {
    if (catalogue !== madeFrom || kept.size >= MOST) kept.clear()
    madeFrom = catalogue
    const made = kept.get(request) ?? make()
    if (request.length <= LONGEST) kept.set(request, made)
    return made
  }
}
