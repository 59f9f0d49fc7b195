/** Somebody whom the backend knows by what was typed: by a contact, or only by his name. */
export interface Candidate {
  id: string
  found_by: string
  /** Nobody fits better; others may fit as well. */
  fits: boolean
  /** He belongs to the club that asks. */
  is_member: boolean
}

export interface Sought<Person extends Candidate> {
  /** Who it may be, the likeliest first; also members of that name with other contacts, who don't fit. */
  found: readonly Person[]
  /** Who was chosen; an id that none of them has is for somebody new. */
  chosen?: string
  /** Others on the same list have his name. */
  isNamesake?: boolean
}

/** Who is meant, or null for somebody new. Undefined: only a person can tell, so he is asked. */
export function whoIsMeant<Person extends Candidate>({ found, chosen, isNamesake }: Sought<Person>) {
  if (chosen) return found.find(({ id }) => id === chosen) ?? null
  const [first = null, ...others] = found.filter(({ fits }) => fits)
  return others.length || (isNamesake && first?.found_by === 'name') ? undefined : first
}

/**
 * Who may be meant though nobody fits: a member of the name who has another number, or somebody of another name who has the number.
 * Whoever is meant by another line of the list isn't asked about.
 */
export const findDoubt = <Person extends Candidate>(
  { found, chosen }: Sought<Person>,
  meant: ReadonlySet<string | undefined>,
) =>
  chosen || found.some(({ fits }) => fits)
    ? undefined
    : found.find(({ id, is_member, found_by }) => (is_member || found_by !== 'name') && !meant.has(id))

export const ASKS_WHO = 'Так зовут нескольких. Выберите, кто это'
