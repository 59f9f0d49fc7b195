import { useSyncExternalStore } from 'react'
import { backendNow } from '@/core/backend/backend-time.ts'
import { startStopwatch } from '@/core/device/clocks.ts'
import { createWatchers } from '../use-clock.ts'

/** A clock's sentence that had to wait for so long is no longer true. */
const TRUE_FOR_MS = 5000
/** Several windows announce the same thing within this time of each other. */
const TOGETHER_MS = 3000

/** What the order of speaking needs to know of a sentence. */
export interface Occasion {
  /** A moment of one tournament, which several windows of this browser may announce; only the first one does. */
  subject?: string
  /** Dropped when it would come late. */
  isPassing?: boolean
}

let speaking: AbortController | null = null
const watchers = createWatchers()

function setSpeaking(next: AbortController | null) {
  speaking = next
  watchers.tell()
}

let last: Promise<void> = Promise.resolve()

/** Browsers keep locks from pages that came over plain http; there one page keeps order only within itself. */
function takeFloor(speak: () => Promise<void>): Promise<void> {
  if (navigator.locks) return navigator.locks.request('tournament-voice', speak)
  const speech = last.then(speak)
  last = speech.catch(() => {})
  return speech
}

const JUST_SAID = 'voice_just_said'

function wasSaid(subject: string, askedAt: number): boolean {
  try {
    const said: [subject: string, at: number][] = JSON.parse(localStorage.getItem(JUST_SAID) ?? '[]')
    const recent = said.filter(([, at]) => Math.abs(askedAt - at) < TOGETHER_MS)
    if (recent.some(([one]) => one === subject)) return true
    localStorage.setItem(JUST_SAID, JSON.stringify([...recent, [subject, askedAt]]))
  } catch {
    // With a full store it may be said twice.
  }
  return false
}

/**
 * One voice at a time: whoever has something to say waits until the one before has finished, also in
 * another window. `say` ends with the last word, or when it is cut off.
 */
export function speakAfterOthers(
  say: (cut: AbortSignal) => Promise<void>,
  { subject, isPassing }: Occasion = {},
) {
  const waited = startStopwatch()
  const askedAt = backendNow()
  return takeFloor(async () => {
    if (isPassing && waited() > TRUE_FOR_MS) return
    if (subject && wasSaid(subject, askedAt)) return
    const cut = new AbortController()
    setSpeaking(cut)
    try {
      await say(cut.signal)
    } finally {
      setSpeaking(null)
    }
  })
}

export const stopSpeaking = () => speaking?.abort()

export const useIsSpeaking = () => useSyncExternalStore(watchers.watch, () => speaking !== null)
