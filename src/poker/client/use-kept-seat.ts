import { useEffect, useRef, useState } from 'react'
import { useLocation } from 'react-router'
import { useInAddress } from '@/core/site/in-address.ts'
import { confirm } from '@/ui/dialogs/confirm.tsx'
import { holdPlace, PLACE_LOCK } from '@/ui/dialogs/unsaved-work.ts'
import { useLayer } from '@/ui/dialogs/use-layer.ts'

interface KeptSeat {
  /** Null until the table is known. */
  hasSeat: boolean | null
  /** The player still decides in a hand, and would lose what he has bet. */
  isInHand: boolean
  isTournament: boolean
  /** A dialog or panel is open over the table. */
  isCovered: boolean
  onLeave: () => void
}

const leaving = (isInHand: boolean, isTournament: boolean) => ({
  title: 'Покинуть стол?',
  text: [
    isInHand && 'Раздача ещё идёт: ваши карты будут сброшены, ставки останутся в банке.',
    isTournament
      ? 'Место останется за вами, но блайнды будут списываться.'
      : 'Место освободится для других, фишки вернутся в кошелёк.',
  ]
    .filter(Boolean)
    .join(' '),
  action: 'Покинуть стол',
  refusal: 'Остаться',
  danger: true,
})

/**
 * Whoever sits at a table leaves it on purpose only: whatever leads to another page asks first. So does Back, which a thumb
 * finds by mistake; for that the seat has an entry of its own in the browser's history. Gives the way out.
 */
export function useKeptSeat({ hasSeat, isInHand, isTournament, isCovered, onLeave }: KeptSeat) {
  const { value: entry, open, close } = useInAddress('seat')
  const [way, setWay] = useState<'here' | 'leaving' | 'gone'>('here')
  const hadEntry = useRef(false)
  useLayer(entry !== null, close, false)

  const isPlaying = useRef(isInHand)
  useEffect(() => {
    isPlaying.current = isInHand
  }, [isInHand])
  /** While he reads, he may be dealt cards that the question doesn't speak of: then he is asked again. */
  async function ask(): Promise<boolean> {
    const hadCards = isPlaying.current
    if (!(await confirm(leaving(hadCards, isTournament)))) return false
    return hadCards || !isPlaying.current || ask()
  }

  const { pathname } = useLocation()
  // Loaded anew, the address knows of the seat before the table does.
  const isHeld = way === 'here' && (hasSeat ?? entry !== null)
  // biome-ignore lint/correctness/useExhaustiveDependencies: it asks by what is known when it does
  useEffect(() => {
    if (!isHeld) return
    const question = leaving(isInHand, isTournament)
    const giveUp = holdPlace({ path: pathname, ask })
    let unlock = () => {}
    const isOver = new Promise<void>((end) => {
      unlock = end
    })
    navigator.locks
      ?.request(PLACE_LOCK + JSON.stringify(question), { mode: 'shared' }, () => isOver)
      .catch(() => {})
    return () => {
      giveUp()
      unlock()
    }
  }, [isHeld, pathname, isInHand, isTournament])

  // biome-ignore lint/correctness/useExhaustiveDependencies: one step at a time, each when the last is done
  useEffect(() => {
    if (isCovered || way === 'gone') return
    if (way === 'leaving' && entry) close()
    else if (way === 'leaving') {
      setWay('gone')
      onLeave()
    } else if (hasSeat === null) return
    else if (hasSeat && entry) hadEntry.current = true
    else if (hasSeat && !hadEntry.current) open('own')
    else if (hasSeat) ask().then((isMeant) => (isMeant ? setWay('leaving') : open('own')))
    else {
      hadEntry.current = false
      if (entry) close()
    }
  }, [hasSeat, entry, isCovered, way])

  return async () => {
    if (!isInHand || (await ask())) setWay('leaving')
  }
}
