import { type ReactNode, useSyncExternalStore } from 'react'
import { whenAtRest } from './hands.ts'

export interface Question {
  title: string
  text?: ReactNode
  /** What the confirming button says; name the deed, not "yes". */
  action: string
  /** What the other button says, where «Отмена» could mean the deed itself. */
  refusal?: string
  /** For what can't be undone. */
  danger?: boolean
  /** Ends it when there is nothing to be asked about any more: then nobody answers. */
  signal?: AbortSignal
}

export interface Asked extends Question {
  /** Neither answer is the usual one, so Enter, pressed once too often in a form, gives none. */
  isChoice: boolean
  /** Tells it from the one whose place it takes: what was typed there belongs to that one. */
  number: number
  /** Of the club in whose pages it was asked. */
  accent: string | undefined
  answer(value?: boolean): void
}

/** Questions are drawn outside the pages that ask them, so the colour there has to be remembered. */
let pressedAccent: string | undefined
for (const press of ['pointerdown', 'keydown'])
  globalThis.document?.addEventListener(
    press,
    ({ target }) => {
      pressedAccent = (target as Element).closest?.<HTMLElement>('[data-accent]')?.dataset.accent
    },
    true,
  )

let asked: Asked | null = null
let count = 0
const listeners = new Set<() => void>()

const show = (next: Asked | null) => {
  asked = next
  for (const redraw of listeners) redraw()
}

/** Answered once all questions have been that were asked by now. */
let last: Promise<unknown> = Promise.resolve()

function ask(question: Question, isChoice: boolean): Promise<boolean | undefined> {
  const accent = pressedAccent
  const before = last
  const put = async () => {
    await before
    await whenAtRest()
    const { signal } = question
    if (signal?.aborted) return undefined
    return new Promise<boolean | undefined>((resolve) => {
      const own: Asked = {
        ...question,
        isChoice,
        number: ++count,
        accent,
        answer(value) {
          if (asked === own) show(null)
          resolve(value)
        },
      }
      signal?.addEventListener('abort', () => own.answer())
      show(own)
    })
  }
  const answer = put()
  last = answer
  return answer
}

/** Asks before something weighty; true when the person goes ahead. */
export const confirm = async (question: Question) => Boolean(await ask(question, false))

/** Asks which of two deeds is meant; undefined when the person closes the question. */
export const choose = (question: Question) => ask(question, true)

/** Takes the open question for refused; false when there is none. */
export function withdrawQuestion(): boolean {
  const isAsked = Boolean(asked)
  asked?.answer()
  return isAsked
}

/** What is being asked right now. */
export const useQuestion = () =>
  useSyncExternalStore(
    (listener) => {
      listeners.add(listener)
      return () => listeners.delete(listener)
    },
    () => asked,
  )
