/*
 * Lets the user try the looks of the poker table on a recorded hand, which can be played, stopped
 * and heard. `TablePreview` holds whether the hand is playing and which look is being chosen;
 * `PlayedHand` keeps the step and calls `onEnd` after the last one. The chosen look goes through
 * the poker preferences, not through props of the table.
 */
import { Button } from '@mantine/core'
import { Play, Square, Volume2 } from 'lucide-react'
import { startTransition, useCallback, useEffect, useMemo, useState } from 'react'
import { backendNow } from '@/core/backend/backend-time.ts'
import { OnceOpen } from '@/ui/dialogs/OnceOpen.tsx'
import { optional } from '@/ui/feedback/optional.tsx'
import { Choices } from '@/ui/inputs/Choices.tsx'
import { useCalibrationSync } from '../calibration/sync.ts'
import { FullscreenPokerTable } from '../FullscreenPokerTable.tsx'
import { CardBackPicker, CardStylePicker, TableGlowStylePicker, TableThemePicker } from '../look/pickers.tsx'
import { usePokerPreferences } from '../preferences.ts'
import { RECORDED_HAND, RECORDED_HERO } from '../recorded-hand.ts'
import { useTableSounds } from '../table-sounds.ts'
import type { TableState } from '../table-state.ts'
import { ACTION_TIME_SECONDS } from '../turn-timer/turn.ts'
import classes from './TablePreview.module.css'

/**
 * The dynamic import lets the sound demo be loaded apart from this module.
 */
const PokerSoundsDemo = optional(async () => (await import('./PokerSoundsDemo.tsx')).default)

/**
 * The keys are also names of preferences: `TablePreview` reads and updates the preference with the
 * same key that picks the component. A new look needs its key here, in the preferences and in
 * `LOOKS`.
 */
const PICKERS = {
  tableTheme: TableThemePicker,
  tableGlowStyle: TableGlowStylePicker,
  cardBack: CardBackPicker,
  cardStyle: CardStylePicker,
}
type Look = keyof typeof PICKERS

const LOOKS: { value: Look; label: string }[] = [
  { value: 'tableTheme', label: 'Стол' },
  { value: 'tableGlowStyle', label: 'Подсветка' },
  { value: 'cardBack', label: 'Рубашка' },
  { value: 'cardStyle', label: 'Карты' },
]

const STEP_MS = 1600
/** Somebody has bet, and the flop lies on the table. */
const STILL = RECORDED_HAND[15] as TableState

/** Shows the hand step by step, and then what was last seen of it. */
function PlayedHand({ isPlaying, onEnd }: { isPlaying: boolean; onEnd: () => void }) {
  useCalibrationSync()
  const { fastAnimations, soundEnabled } = usePokerPreferences().preferences
  const [step, setStep] = useState<number>()
  // Before the first play `step` is undefined and `STILL` is shown. Comparing with undefined, not
  // by truth, lets step 0 count as a step.
  const state = (step !== undefined && RECORDED_HAND[step]) || STILL
  useTableSounds(state, isPlaying && soundEnabled)
  // biome-ignore lint/correctness/useExhaustiveDependencies: each step is another turn
  const turn = useMemo(
    () => ({ endsAt: backendNow() + ACTION_TIME_SECONDS * 1000, length: ACTION_TIME_SECONDS }),
    [step],
  )

  // Each start goes back to the first step. Stopping leaves `step` alone, which is why the table
  // keeps what was last seen.
  useEffect(() => {
    if (isPlaying) setStep(0)
  }, [isPlaying])

  // One timer runs per step, and its end brings the next step and so the next timer. Starting
  // again from an old step sets a timer for that step first; the cleanup drops it once `step` has
  // become 0.
  useEffect(() => {
    if (!isPlaying || step === undefined) return
    const isLast = step === RECORDED_HAND.length - 1
    // The last step is shown as long as the others before `onEnd`: 1600 ms, or 800 with fast
    // animations.
    const next = setTimeout(
      () => (isLast ? onEnd() : startTransition(() => setStep(step + 1))),
      fastAnimations ? STEP_MS / 2 : STEP_MS,
    )
    return () => clearTimeout(next)
  }, [isPlaying, step, fastAnimations, onEnd])

  // Without a playing hand the turn is null, so the table is given no running clock.
  return (
    <FullscreenPokerTable
      tableState={state}
      maxSeats={9}
      heroSeat={RECORDED_HERO.seat}
      heroCards={RECORDED_HERO.cards}
      turn={isPlaying ? turn : null}
    />
  )
}

/** The drawn table with a hand that was played at it, to be looked at in every dress. */
export function TablePreview() {
  const { preferences, updatePreference } = usePokerPreferences()
  const [look, setLook] = useState<Look>('tableTheme')
  const Picker = PICKERS[look]
  const [isPlaying, setIsPlaying] = useState(false)
  const [hasSounds, setHasSounds] = useState(false)
  // Must stay the same function between renders: it is a dependency of the timer's effect, and a
  // new one would start the wait of the current step afresh.
  const end = useCallback(() => setIsPlaying(false), [])

  return (
    <div className={classes.preview}>
      <div className={classes.table}>
        <PlayedHand isPlaying={isPlaying} onEnd={end} />
      </div>
      <div className={classes.side}>
        <div className={classes.buttons}>
          <Button
            variant="default"
            leftSection={isPlaying ? <Square size={18} aria-hidden /> : <Play size={18} aria-hidden />}
            onClick={() => setIsPlaying(!isPlaying)}
          >
            {isPlaying ? 'Остановить' : 'Показать раздачу'}
          </Button>
          <Button
            variant="default"
            leftSection={<Volume2 size={18} aria-hidden />}
            onClick={() => setHasSounds(true)}
          >
            Звуки
          </Button>
        </div>
        <Choices label="Оформление" options={LOOKS} value={look} onChange={setLook} />
        <Picker selected={preferences[look]} onChange={(id) => updatePreference(look, id)} />
      </div>
      <OnceOpen isOpen={hasSounds} onClose={() => setHasSounds(false)}>
        <PokerSoundsDemo isOpen={hasSounds} onClose={() => setHasSounds(false)} />
      </OnceOpen>
    </div>
  )
}
