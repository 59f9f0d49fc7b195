import { useDebouncedValue } from '@mantine/hooks'
import { useEffect, useState } from 'react'
import { nameKey } from '@/core/same-name.ts'
import {
  findPlayers,
  type KnownPlayer,
  type SoughtPerson,
  useKnownPlayers,
} from '@/player/search/recognition.ts'
import type { EntryPanel } from '../use-entry-panel.tsx'
import {
  type NamedEntry,
  type NamedPerson,
  type NameOutcome,
  planNamedEntries,
} from './registration-lists.ts'
import { bareName, type TypedPerson } from './typed-people.ts'

/** Whoever types is not interrupted by an answer to each letter. */
const TYPING_MS = 250

/** Two of one name are told apart by which of them comes first. */
function withKeys(people: TypedPerson[]) {
  const count = new Map<string, number>()
  return people.map((person) => {
    const name = nameKey(person.name || (person.phone ?? ''))
    const place = (count.get(name) ?? 0) + 1
    count.set(name, place)
    return { ...person, key: `${name} ${place}`, repeats: place > 1 }
  })
}

/** Closing a dialog loses nothing: `drafts` has the text when it is opened anew. */
export const useKeptText = ({ drafts }: Pick<EntryPanel, 'drafts'>, field: string, text: string) =>
  useEffect(() => {
    drafts.set(field, text)
  }, [drafts, field, text])

/** Whom nobody is called like, pictures and remarks included, is looked up without them: those answers come last. */
function withBareNames(found: KnownPlayer[][], bare: readonly (string | undefined)[]) {
  const others = found.slice(bare.length)
  return bare.map((name, index) => {
    const own = found[index] ?? []
    const other = (name && others.shift()) || []
    return own.some(({ fits }) => fits) || !other.length ? own : other
  })
}

/** Whom these people may be; behind them those once more who have a bare name. */
const toQuestion = (typed: readonly NamedPerson[], bare: readonly (string | undefined)[]): SoughtPerson[] =>
  [...typed, ...bare.flatMap((name, index) => (name ? { ...typed[index], name } : []))].map(
    ({ name, phone, telegram, email }) => ({ name, phone, telegram, email }),
  )

/** Whom somebody means who was entered before the form knew. */
export async function lookUp(person: NamedPerson, { tournament, entries }: Field) {
  const bare = [bareName(person.name)]
  const found = withBareNames(await findPlayers(tournament.clan_id, toQuestion([person], bare)), bare)
  const [line] = planNamedEntries([person], { found, registeredIds: entries.map((entry) => entry.player_id) })
  return line
}

type Field = Pick<EntryPanel, 'tournament' | 'entries'>

interface NamedEntries {
  /** What will become of each. */
  lines: NamedEntry[]
  /** The director says who they are. */
  choose: (choices: [line: NamedEntry, id: string][]) => void
  /** The same lines once it is known whom they mean: who presses sooner doesn't wait, but what he has pressed does. */
  settle: () => Promise<NamedEntry[]>
}

/** Lists grow and are pasted again: with `isList` nobody is asked about twice. */
export function useNamedEntries(
  typed: TypedPerson[],
  { tournament, entries, drafts }: Field & Pick<EntryPanel, 'drafts'>,
  isList = false,
): NamedEntries {
  const [chosen, setChosen] = useState<Record<string, string>>(() =>
    JSON.parse((isList && drafts.get('answers')) || '{}'),
  )
  useEffect(() => {
    if (isList) drafts.set('answers', JSON.stringify(chosen))
  }, [isList, drafts, chosen])
  // The next one may have the same name.
  if (!isList && !typed.length && Object.keys(chosen).length) setChosen({})
  const bare = typed.map((person) => bareName(person.name))
  const question = JSON.stringify(toQuestion(typed, bare))
  const [sought] = useDebouncedValue(question, TYPING_MS)
  const { data } = useKnownPlayers(tournament.clan_id, JSON.parse(sought), entries.length)
  const people = withKeys(typed).map((person): NamedPerson => {
    const answer = chosen[person.key]
    return answer === undefined ? person : { ...person, aside: undefined, player_id: answer || undefined }
  })
  const plan = (found?: KnownPlayer[][]) =>
    planNamedEntries(people, {
      found: found && withBareNames(found, bare),
      registeredIds: entries.map((entry) => entry.player_id),
    })
  const known = sought === question ? data : undefined
  const lines = plan(known)
  return {
    lines,
    choose: (choices) =>
      setChosen((before) => ({
        ...before,
        ...Object.fromEntries(choices.map(([{ key }, id]) => [key, id])),
      })),
    settle: async () =>
      known || !typed.length ? lines : plan(await findPlayers(tournament.clan_id, JSON.parse(question))),
  }
}

export const OUTCOME_TEXTS: Record<NameOutcome, string> = {
  'known player': 'есть в базе',
  'new player': 'новый игрок',
  repeated: 'повтор в списке',
  'already registered': 'уже зарегистрирован',
  asked: 'так зовут нескольких',
  sought: '…',
  nameless: 'ни у кого нет этого номера, допишите имя',
  nobody: 'пропущено',
  absent: 'не придёт',
  'in reserve': 'в резерве',
  'in doubt': 'под вопросом',
}

const ENTERABLE: NameOutcome[] = ['known player', 'new player', 'sought']

export const canEnter = ({ outcome }: NamedEntry) => ENTERABLE.includes(outcome)
