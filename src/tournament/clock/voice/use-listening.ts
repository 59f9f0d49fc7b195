/*
 * Drives one microphone session for a component: `listen` silences the speaker, hands over to
 * `hear` and returns its result, while `phase` follows the callbacks and ends at idle. The
 * controller in a ref ties `listen` to `stop` and to the cleanup on unmount.
 */
import { useQuery } from '@tanstack/react-query'
import { useEffect, useRef, useState } from 'react'
import { findListener, type Heard, hear } from './listening.ts'
import { stopSpeaking } from './speaker.ts'

type Phase = 'idle' | 'opening' | 'listening' | 'recognizing'

/** The microphone of a screen: off again when the screen goes, and then nothing was heard. */
export function useListening(limitMs: number) {
  const { data: listener } = useQuery({
    queryKey: ['voice', 'listener'],
    queryFn: findListener,
    staleTime: Number.POSITIVE_INFINITY,
  })
  const [phase, setPhase] = useState<Phase>('idle')
  const current = useRef<AbortController | null>(null)
  // Aborts but leaves the ref alone, so whatever `hear` still returns reaches the caller.
  const stop = () => current.current?.abort()
  useEffect(
    () => () => {
      current.current?.abort()
      // Clearing the ref makes the comparison in `listen` fail, which discards a late result.
      current.current = null
    },
    [],
  )

  async function listen(): Promise<Heard | undefined> {
    // Else the microphone would hear the assistant.
    stopSpeaking()
    const listening = new AbortController()
    current.current = listening
    setPhase('opening')
    try {
      // Until the listener query has answered, 'service' is used.
      const heard = await hear(listener ?? 'service', {
        limitMs,
        stop: listening.signal,
        onListening: () => setPhase('listening'),
        onRecorded: () => setPhase('recognizing'),
      })
      return current.current === listening ? heard : undefined
    } finally {
      // Also runs when `hear` throws; the error itself goes on to the caller.
      setPhase('idle')
    }
  }

  return { listener, phase, listen, stop }
}
