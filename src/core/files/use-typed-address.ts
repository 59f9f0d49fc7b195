import { useEffect, useRef, useState } from 'react'
import { useArriving } from '../forms/arriving.ts'
import { useWriter } from '../writing/use-write.ts'
import { isElsewhere, keepPicture } from './kept-picture.ts'

/** Long enough to type on. */
const PAUSE_MS = 800

/**
 * For a field that takes a picture's address: soon after somebody has typed one, its stored copy takes its place, unless the
 * field holds something else by then.
 */
export function useTypedAddress(
  value: string,
  onChange: (address: string) => void,
  showFailure: (reason: string | null) => void,
) {
  const write = useWriter()
  const [awaited, setAwaited] = useState('')
  const isKeeping = Boolean(awaited) && awaited === value
  useArriving(isKeeping)
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined)
  const latest = useRef(value)
  latest.current = value
  useEffect(() => () => clearTimeout(timer.current), [])

  const type = (address: string) => {
    onChange(address)
    showFailure(null)
    clearTimeout(timer.current)
    if (!isElsewhere(address)) return
    setAwaited(address)
    timer.current = setTimeout(async () => {
      const isMeant = () => latest.current === address
      if (!isMeant()) return
      // Another may still be on its way, from a server that doesn't answer.
      const kept = await write({
        send: () => keepPicture(address),
        showFailure: (reason) => isMeant() && showFailure(reason),
      })
      setAwaited((other) => (other === address ? '' : other))
      if (kept && isMeant()) onChange(kept)
    }, PAUSE_MS)
  }
  return { type, isKeeping }
}
