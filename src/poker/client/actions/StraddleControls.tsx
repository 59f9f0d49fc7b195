/*
 * Offers a straddle for the next hand: by hand with Post, once with Next, or each time with Auto.
 * All three end in post, which sends the request and remembers the hand it followed, so that one
 * pause between hands brings one straddle. Next and Auto act through an effect as soon as posting
 * is possible. Auto is held by the parent, the wish for Next here.
 */
import { UnstyledButton } from '@mantine/core'
import { Check, Clock } from 'lucide-react'
import { useEffect, useState } from 'react'
import { useNow } from '@/core/device/use-now.ts'
import { formatCompactChips } from '../../table-kit/amounts.ts'
import classes from './Straddle.module.css'
import type { StraddleKind } from './straddle-seats.ts'

interface StraddleControlsProps {
  /** From where he may straddle in the next hand. */
  kind: StraddleKind
  bigBlind: number
  /** The last one that was named. */
  handId: string | null
  /** Between two hands. */
  isOpen: boolean
  /** False when it couldn't be sent. */
  onStraddleRequest: () => boolean
  autoStraddleEnabled: boolean
  onAutoStraddleChange: (isOn: boolean) => void
}

/**
 * Only a display: when it runs out the number vanishes, but Post stays for as long as mayPost
 * holds.
 */
const STRADDLE_POST_COUNTDOWN_SECONDS = 4
/**
 * During this wait the post is called off if Auto is switched off or the pause ends.
 */
const AUTO_POST_MS = 200
const CONFIRMATION_MS = 2500

/** A third blind, of one's own free will, in the hand that comes next. */
export function StraddleControls(props: StraddleControlsProps) {
  const { kind, bigBlind, handId, isOpen, onStraddleRequest, autoStraddleEnabled, onAutoStraddleChange } =
    props
  // Twice the big blind: 200 when it is 100.
  const amount = formatCompactChips(2 * bigBlind)
  // Starts as undefined, not null: handId may be null before any hand is named, and the two must
  // differ for the first straddle to be possible.
  const [postedAfter, setPostedAfter] = useState<string | null>()
  const [isWanted, setIsWanted] = useState(false)
  const [isConfirmed, setIsConfirmed] = useState(false)
  const mayPost = isOpen && postedAfter !== handId

  const post = () => {
    // If it couldn't be sent nothing is recorded: the hand doesn't count as posted, and no
    // confirmation appears.
    if (!onStraddleRequest()) return
    setPostedAfter(handId)
    setIsWanted(false)
    setIsConfirmed(true)
  }
  // After a post, postedAfter equals handId and this turns false, which keeps Auto from posting
  // again until another hand is named.
  const isDue = mayPost && (autoStraddleEnabled || isWanted)
  // biome-ignore lint/correctness/useExhaustiveDependencies: it is asked for once, when it falls due
  useEffect(() => {
    if (!isDue) return
    // A wish ticked during the hand was made on purpose and goes at once; Auto waits a moment.
    const wait = setTimeout(post, isWanted ? 0 : AUTO_POST_MS)
    return () => clearTimeout(wait)
  }, [isDue])
  useEffect(() => {
    if (!isConfirmed) return
    // The last argument is what the timer hands to setIsConfirmed, so the confirmation is set to
    // false.
    const hide = setTimeout(setIsConfirmed, CONFIRMATION_MS, false)
    return () => clearTimeout(hide)
  }, [isConfirmed])

  const toggle = (label: string, isOn: boolean, onChange: (isOn: boolean) => void) => (
    <UnstyledButton role="checkbox" aria-checked={isOn} onClick={() => onChange(!isOn)}>
      <i aria-hidden>{isOn && <Check size={12} strokeWidth={3} />}</i>
      {label}
    </UnstyledButton>
  )
  return (
    <fieldset className={classes.straddle} data-kind={kind} aria-label="Straddle">
      <span>
        {kind} • {amount}
      </span>
      {toggle('Auto', autoStraddleEnabled, onAutoStraddleChange)}
      {!isOpen && !autoStraddleEnabled && toggle('Next', isWanted, setIsWanted)}
      {mayPost && !autoStraddleEnabled && (
        <UnstyledButton data-post onClick={post}>
          Post
          <SecondsLeft />
        </UnstyledButton>
      )}
      {isConfirmed && (
        <output>
          Straddle {amount} <Check size={14} aria-hidden />
        </output>
      )}
    </fieldset>
  )
}

/** Until about then the next hand is dealt. */
function SecondsLeft() {
  const now = useNow('second')
  // useState keeps only the first value, so the end stays fixed while `now` moves on. The count
  // starts when Post appears, as this is mounted with it.
  const [endsAt] = useState(now + STRADDLE_POST_COUNTDOWN_SECONDS * 1000)
  // Rounded up: with 2500 ms left it says 3, and it is gone at 0.
  const seconds = Math.ceil((endsAt - now) / 1000)
  return (
    seconds > 0 && (
      <small>
        <Clock size={12} aria-hidden /> {seconds}s
      </small>
    )
  )
}
