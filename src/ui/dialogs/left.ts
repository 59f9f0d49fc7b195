import { useEffect, useEffectEvent, useState } from 'react'

/**
 * A phone throws away a page that isn't looked at, and loads it anew afterwards: after the camera, or a look at the messages. What
 * was open and half written is left in the window's storage then, for the page that comes next at the same address.
 */
const PREFIX = 'left '
/** So soon somebody opens again what he had open, even if he has to sign in first. */
const TAKEN_UP_MS = 10 * 60_000

/** There is room for some five million signs, and others need it, too. */
const LONGEST = 2_000_000

let findAccount = () => ''

interface Leaving {
  findKey: () => string
  read: () => unknown
}

const leaving = new Set<Leaving>()
/** Taken up, but not drawn yet. */
const begun = new Set<string>()
let written: string[] = []

const keyOf = (account: string, name: string) =>
  `${PREFIX}${account} ${location.pathname}${location.search} ${name}`

function drop(keys: readonly string[]) {
  for (const key of keys) sessionStorage.removeItem(key)
}

function leaveNothing() {
  drop(written)
  written = []
}

function leaveAll() {
  leaveNothing()
  const values = new Map<string, string | undefined>()
  for (const { findKey, read } of leaving) {
    const key = findKey()
    // Of two with one name each would get what was written in the other.
    values.set(key, values.has(key) ? undefined : JSON.stringify(read()))
  }
  for (const [key, value] of values) {
    if (!value || value.length > LONGEST) continue
    try {
      sessionStorage.setItem(key, value)
      written.push(key)
    } catch {
      // It is full. The others may still fit.
    }
  }
}

let isDue = false

/**
 * What happens while nobody looks counts, too: an answer may have come that stores what was written. Whatever is drawn together is
 * left together.
 */
function leaveAnew() {
  if (!document.hidden || isDue) return
  isDue = true
  queueMicrotask(() => {
    isDue = false
    if (document.hidden) leaveAll()
  })
}

/** A turned tablet is arranged anew: what was in one arrangement passes to the other, which is drawn right after. */
function followWidth() {
  let width = innerWidth
  let timer: ReturnType<typeof setTimeout>
  addEventListener('resize', () => {
    if (innerWidth === width) return
    width = innerWidth
    leaveAll()
    clearTimeout(timer)
    timer = setTimeout(() => document.hidden || leaveNothing(), 1000)
  })
}

const findLeft = () => Object.keys(sessionStorage).filter((key) => key.startsWith(PREFIX))

/** Whoever signs out leaves nothing on the device, and the next one finds nothing of others. */
export const dropLeft = (own?: string) =>
  drop(findLeft().filter((key) => !own || !key.startsWith(PREFIX + own)))

/** The session has ended under somebody's hands: what he was writing waits until he has signed in again. */
export function leaveForLater() {
  leaveAll()
  written = []
}

/** Begins to leave things, each for the account that was open then: whoever signs in after it gets nothing of them. */
export function startLeaving(account: () => string | undefined) {
  findAccount = () => account() ?? ''
  const own = findAccount()
  if (own) dropLeft(own)
  // Nobody expects it any more in what he opens later.
  const earlier = findLeft()
  setTimeout(() => drop(earlier.filter((key) => !written.includes(key))), TAKEN_UP_MS)
  followWidth()
  addEventListener('pagehide', leaveAll)
  // Back may bring a page as it was, and not every browser says then that it is seen.
  addEventListener('pageshow', leaveNothing)
  document.addEventListener('visibilitychange', () => (document.hidden ? leaveAll() : leaveNothing()))
}

/**
 * What the page before has left under this name, which has to be one of its own at its address. `useLeaving` leaves it to the next
 * one.
 */
export function useLeft<T>(name: string | undefined): T | undefined {
  const [left] = useState((): T | undefined => {
    const key = name && keyOf(findAccount(), name)
    const text = key && sessionStorage.getItem(key)
    if (!text) return undefined
    begun.add(key)
    return JSON.parse(text)
  })
  return left
}

/** A screen has failed, perhaps for what an earlier version has left: the next try does without. */
export function dropBegun() {
  drop([...begun])
}

/** Nothing is left without a name, and nothing where `read` has nothing to tell. */
export function useLeaving(name: string | undefined, read: () => unknown) {
  const [account] = useState(findAccount)
  const readNow = useEffectEvent(read)
  useEffect(() => {
    if (!name) return
    // Whoever has signed in while it was open goes on with it.
    const findKey = () => keyOf(account || findAccount(), name)
    sessionStorage.removeItem(findKey())
    begun.delete(findKey())
    const own = { findKey, read: () => readNow() }
    leaving.add(own)
    return () => {
      leaving.delete(own)
      leaveAnew()
    }
  }, [account, name])
  useEffect(leaveAnew)
}

/** A state from which a page that is loaded anew goes on. */
export function useLasting<T>(name: string, initial: T | (() => T)) {
  const left = useLeft<{ value: T }>(name)
  const [begun] = useState(initial)
  const [value, setValue] = useState(left ? left.value : begun)
  useLeaving(name, () => (value === begun ? undefined : { value }))
  return [value, setValue] as const
}
