import type { Message } from '@/core/writing/messages.ts'
import type { ToastOffer } from '@/ui/feedback/ToastText.tsx'
import type { Entry } from './queries.ts'

const MOST_NAMED = 3

interface Told {
  /** The players concerned. They are added where the message doesn't name them. */
  names: readonly string[]
  /** What else came of it. */
  notes?: readonly (string | undefined)[]
  /** Undoes the deed: in a full hall the wrong player is easily pressed. */
  offer?: ToastOffer
}

export const listNames = (names: readonly string[]) =>
  names.length > MOST_NAMED
    ? `${names.slice(0, MOST_NAMED - 1).join(', ')} и ещё ${names.length - MOST_NAMED + 1}`
    : names.join(', ')

/** The whole message about a deed. */
export function tell(message: Message, { names, notes = [], offer }: Told): Message {
  const [title, text = ''] = typeof message === 'string' ? [message] : message
  const isNamed = names.every((name) => title.includes(name) || text.includes(name))
  return [title, [!isNamed && listNames(names), text, ...notes].filter(Boolean).join(' · '), offer]
}

/** A note about those who were left as they are, since they are no longer as the screen showed them. */
export const noteOvertaken = (entries: readonly Entry[]) =>
  entries.length
    ? `Другой директор успел раньше: ${listNames(entries.map(({ player }) => player?.name ?? 'Без имени'))}`
    : undefined

export const TAKE_BACK = 'Отменить'

/** What undoes an undo is offered as well, but the key then goes on to the deed before. */
export const toTakeBack = (accept: () => unknown, isUndone = false): ToastOffer => ({
  label: TAKE_BACK,
  accept,
  isUndo: !isUndone,
})

/** About a deed that was taken back. */
export const takenBack = (message: Message): Message => [
  'Отменено',
  typeof message === 'string' ? message : message[0],
]
export const tellTakenBack = (message: Message, names: readonly string[]) =>
  tell(takenBack(message), { names })

export const TAKING_BACK_FAILED = 'Не удалось отменить'
