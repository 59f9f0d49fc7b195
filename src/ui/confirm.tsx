import { type ReactNode, useSyncExternalStore } from 'react'

interface Question {
  title: string
  text?: ReactNode
  /** What the confirming button says; name the deed, not "yes". */
  action: string
  /** What the other button says, where «Отмена» could mean the deed itself. */
  refusal?: string
  /** For what can't be undone. */
  danger?: boolean
}

interface Asked extends Question {
  answer(value: boolean): void
}

let asked: Asked | null = null
const listeners = new Set<() => void>()

const show = (next: Asked | null) => {
  asked = next
  for (const redraw of listeners) redraw()
}

/** Asks before something weighty; true when the person goes ahead. */
export function confirm(question: Question): Promise<boolean> {
  asked?.answer(false)
  return new Promise((resolve) => {
    show({
      ...question,
      answer(value) {
        show(null)
        resolve(value)
      },
    })
  })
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
