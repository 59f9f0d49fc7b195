import { createContext, use, useEffect, useMemo, useState, useSyncExternalStore } from 'react'
import { confirm } from './confirm.tsx'

/** Whether something typed would be lost: with the page, with a dialog or with a tab. */
type UnsavedWork = Set<symbol>

const onPage: UnsavedWork = new Set()

/** All that would take a form away, from the page to what lies closest around it. */
export const UnsavedWorkContext = createContext<readonly UnsavedWork[]>([onPage])

/** For a dialog or a tab: what the forms inside hold, and the context that lets them tell it. */
export function useUnsavedInside(): [own: UnsavedWork, context: readonly UnsavedWork[]] {
  const around = use(UnsavedWorkContext)
  const [own] = useState<UnsavedWork>(() => new Set())
  return [own, useMemo(() => [...around, own], [around, own])]
}

export const hasUnsavedWork = () => onPage.size > 0

const listeners = new Set<() => void>()
const tell = () => {
  for (const redraw of listeners) redraw()
}

export const useHasUnsavedWork = () =>
  useSyncExternalStore((listener) => {
    listeners.add(listener)
    return () => listeners.delete(listener)
  }, hasUnsavedWork)

const askToLeave = (signal: AbortSignal) =>
  confirm({
    signal,
    title: 'Уйти без сохранения?',
    text: 'То, что вы изменили, не сохранено.',
    action: 'Не сохранять',
    refusal: 'Вернуться',
    danger: true,
  })

/** True when nothing would be lost, by now at least, or the person doesn't mind. */
export async function mayLeave(work: UnsavedWork = onPage) {
  if (!work.size) return true
  const saved = new AbortController()
  const look = () => work.size || saved.abort()
  listeners.add(look)
  const isWanted = await askToLeave(saved.signal)
  listeners.delete(look)
  return isWanted || !work.size
}

/** What somebody gives up with a page though nothing is typed there, such as his seat in a game. A reload keeps it. */
export interface Place {
  path: string
  /** True when he gives it up. */
  ask: () => Promise<boolean>
}

let place: Place | undefined

/** So begins the name of the lock by which other windows know of a place; the question is the rest. */
export const PLACE_LOCK = 'place '

/** Calling the result gives it up. */
export function holdPlace(held: Place) {
  place = held
  return () => {
    if (place === held) place = undefined
  }
}

export const isPlace = (path: string) => place?.path === path

/** Whether somebody who goes to that page is asked first. */
export const asksOnWay = (path: string) => hasUnsavedWork() || Boolean(place && !isPlace(path))

/** Whatever leads to another page asks so, once: true when nothing would be lost there, or the person doesn't mind. */
export const mayGo = async () => (await mayLeave()) && (!place || place.ask())

/** Asks before what was typed is lost, as long as `isUnsaved`. */
export function useUnsavedWork(isUnsaved: boolean) {
  const around = use(UnsavedWorkContext)
  useEffect(() => {
    if (!isUnsaved) return
    const work = Symbol('unsaved')
    for (const one of around) one.add(work)
    tell()
    const holdBack = (event: BeforeUnloadEvent) => event.preventDefault()
    window.addEventListener('beforeunload', holdBack)
    return () => {
      for (const one of around) one.delete(work)
      tell()
      window.removeEventListener('beforeunload', holdBack)
    }
  }, [isUnsaved, around])
}
