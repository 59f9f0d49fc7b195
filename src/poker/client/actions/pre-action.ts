export type PreAction = 'fold' | 'check' | 'call' | 'callAny'

/** What somebody wants to do once it is his turn. */
export interface PreChoice {
  kind: PreAction
  /** It ends with this hand: the next one has other cards. */
  handId: string | null
  /** What was due when he chose. */
  callAmount: number
}

export interface Due {
  canCheck: boolean
  callAmount: number
  myStack: number
  handId: string | null
}

/** A raise in the meantime isn't what he has agreed to pay. */
export const isStillMeant = ({ kind, handId, callAmount }: PreChoice, due: Due) =>
  handId === due.handId && (kind !== 'call' || due.callAmount <= callAmount)

/** What the choice does now that it is his turn, if anything. */
export function playAhead(choice: PreChoice, due: Due): 'fold' | 'check' | 'call' | null {
  if (!isStillMeant(choice, due)) return null
  const { canCheck, callAmount, myStack } = due
  if (choice.kind === 'fold') return 'fold'
  if (canCheck) return choice.kind === 'call' ? null : 'check'
  if (choice.kind === 'check') return 'fold'
  return callAmount <= myStack ? 'call' : null
}
