import { ASKS_WHO, type Candidate, findDoubt, type Sought, whoIsMeant } from '../who-is-meant.ts'

/** A row of the file, as the room that imports it understands it: somebody, and what is said about him. */
export interface ImportRow<Person extends Candidate = Candidate> extends Partial<Sought<Person>> {
  /** The number of its line. */
  id: string
  /** Why it can't be stored; the others can. */
  problem?: string
  /** A line with the same name, where nothing tells whether it is the same person. */
  repeats?: string
  /** Whom it means; null for somebody new. */
  known: Person | null
}

export const MAY_BE_MEMBER = 'Так зовут игрока клуба с другим контактом. Выберите, кто это'
const IS_ALIKE = 'Похожее имя есть в клубе. Выберите, кто это'
const HAS_OTHER_NAME = 'Этот номер у игрока с другим именем. Выберите, кто это'

const DOUBTS: Record<string, string> = { name: MAY_BE_MEMBER, alike: IS_ALIKE }

/** Only a person can tell whom such a row means. */
export const isAsked = ({ problem = '' }: ImportRow) =>
  [ASKS_WHO, MAY_BE_MEMBER, IS_ALIKE, HAS_OTHER_NAME].includes(problem)

/** What stands below the last player. */
export const isTotal = (name: string) =>
  /^(итого|всего|в среднем|среднее|средний рейтинг|total)( игроков| участников| человек)?[\s:\d]*$/i.test(
    name,
  )
export const IS_TOTAL = 'Это итог таблицы, а не игрок'

/**
 * The rows with whom they mean, as far as somebody was looked for. Only one can be about a player. A member of the name whom no
 * row means may be this one with another number: that is asked, or he would be stored twice.
 */
export function settleRows<Row extends ImportRow>(rows: readonly Row[]): Row[] {
  const lineOf = new Map<string, string>()
  const people = rows.map(({ found, ...row }) => found && whoIsMeant({ ...row, found }))
  const meant = new Set(people.map((person) => person?.id))
  return rows.map((row, at) => {
    const { found, chosen, repeats } = row
    if (!found) return row
    const known = people[at]
    const other = known && lineOf.get(known.id)
    if (known && !other) lineOf.set(known.id, row.id)
    const isNew = known === null && !chosen
    const doubt = findDoubt({ found, chosen }, meant)
    const problem =
      known === undefined
        ? ASKS_WHO
        : doubt
          ? (DOUBTS[doubt.found_by] ?? HAS_OTHER_NAME)
          : other
            ? `Тот же игрок, что в строке ${other}`
            : isNew && repeats
              ? `Повторяет строку ${repeats}`
              : undefined
    return { ...row, known: known ?? null, problem }
  })
}

/** The rows once somebody has said whom some of them mean. */
export function choosePeople<Row extends ImportRow>(
  rows: readonly Row[],
  choices: readonly (readonly [row: Row, id: string])[],
): Row[] {
  const chosen = new Map(choices.map(([{ id }, person]) => [id, person]))
  return settleRows(rows.map((row) => ({ ...row, chosen: chosen.get(row.id) ?? row.chosen })))
}
