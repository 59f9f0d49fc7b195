import type { Run } from '../database/database.ts'
import { Refusal } from '../http/exchange.ts'
import { type Catalogue, type Relation, type Routine, readCatalogue } from './catalogue.ts'
import { refusal } from './errors.ts'

/** After a change of the schema an unknown name is looked up again, but not for every wrong request. */
const REREAD_AFTER = 1000
const unknownNames = new Set(['PGRST200', 'PGRST202', 'PGRST204', 'PGRST205', '42703'])

/** Hands out the catalogue, which is read once, and again when a name in it is missing. */
export function keepCatalogue(run: Run) {
  let catalogue: Promise<Catalogue> | undefined
  let readAt = 0

  function loadCatalogue() {
    readAt = performance.now()
    catalogue = readCatalogue(run)
    catalogue.catch(() => {
      catalogue = undefined
    })
    return catalogue
  }

  return async <T>(build: (catalogue: Catalogue) => T): Promise<T> => {
    try {
      return build(await (catalogue ?? loadCatalogue()))
    } catch (error) {
      const isUnknown = error instanceof Refusal && unknownNames.has(String(error.body.code))
      if (!isUnknown || performance.now() - readAt < REREAD_AFTER) throw error
      return build(await loadCatalogue())
    }
  }
}

export function findRelation(catalogue: Catalogue, name: string): Relation {
  const relation = catalogue.relations.get(name)
  if (relation) return relation
  throw refusal(404, 'PGRST205', `Could not find the table 'public.${name.slice(0, 70)}' in the schema cache`)
}

/** Names may be overloaded: the given arguments must all be known, and none that is required may be missing. */
export function chooseRoutine(name: string, routines: Routine[], given: string[]): Routine {
  const fitting = routines.filter(
    (routine) =>
      given.every((key) => routine.arguments.some((argument) => argument.name === key)) &&
      routine.arguments.every((argument) => !argument.required || given.includes(argument.name)),
  )
  const called = `public.${name.slice(0, 70)}(${given.join(', ').slice(0, 300)})`
  if (fitting.length > 1)
    throw refusal(300, 'PGRST203', `Could not choose the best candidate function for ${called}`)
  if (fitting[0]) return fitting[0]
  throw refusal(404, 'PGRST202', `Could not find the function ${called} in the schema cache`)
}
