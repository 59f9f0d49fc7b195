/*
 * Draws the row of buttons for the clock and runs its cues. Most buttons call the clock directly,
 * while start and pause go through toggleClock together with the tournament. The sound and voice
 * switches are state of this component and are handed to useLevelCues, so cues last only as long
 * as the row is mounted, and both switches are on again when it comes back.
 */
import { UnstyledButton } from '@mantine/core'
import { ChevronLeft, ChevronRight, Mic, MicOff, Pause, Play, Volume2, VolumeX } from 'lucide-react'
import { type ReactNode, useState } from 'react'
import type { Planned } from '../../record/confirm-start.tsx'
import { isRunning } from '../clock.ts'
import { toggleClock } from '../confirm-play.ts'
import type { RunningClock } from '../engine/tournament-clock.ts'
import { useClock } from '../use-clock.ts'
import classes from './FullscreenControls.module.css'
import { useLevelCues } from './use-level-cues.ts'

/** The clock's controls, and whether it is heard. */
export function FullscreenControls({ clock, tournament }: { clock: RunningClock; tournament: Planned }) {
  // Read from the clock and not remembered from the last tap, so the sign and the word follow the
  // clock also when something else starts or stops it.
  const isCounting = useClock(clock, ({ shown }) => isRunning(shown))
  const [hasSound, setHasSound] = useState(true)
  const [hasVoice, setHasVoice] = useState(true)
  const { stopAnnouncement } = useLevelCues(clock, { hasSound, hasVoice })
  // onTimerAdjust takes seconds: the -1м and +1м buttons pass -60 and 60.
  const { onResetTimer, onNextLevel, onPrevLevel, onTimerAdjust } = clock

  const toggleVoice = () => {
    // hasVoice is still the value before the tap, so this runs only when the voice is being turned
    // off.
    if (hasVoice) stopAnnouncement()
    setHasVoice(!hasVoice)
  }
  const ToggleIcon = isCounting ? Pause : Play
  const SoundIcon = hasSound ? Volume2 : VolumeX
  const VoiceIcon = hasVoice ? Mic : MicOff
  return (
    <div className={classes.controls}>
      <Control onClick={onPrevLevel}>
        <ChevronLeft size="1.2em" aria-hidden /> Пред.
      </Control>
      <Control isMain onClick={() => toggleClock(clock, tournament)}>
        <ToggleIcon size="1.2em" fill="currentColor" aria-hidden /> {isCounting ? 'Пауза' : 'Старт'}
      </Control>
      <Control onClick={onNextLevel}>
        След. <ChevronRight size="1.2em" aria-hidden />
      </Control>
      <Control isStepper onClick={() => onTimerAdjust(-60)}>
        -1м
      </Control>
      <Control isStepper onClick={() => onTimerAdjust(60)}>
        +1м
      </Control>
      <Control onClick={onResetTimer}>Сброс</Control>
      <Control name={hasSound ? 'Выключить звук' : 'Включить звук'} onClick={() => setHasSound(!hasSound)}>
        <SoundIcon size="1.2em" aria-hidden />
      </Control>
      <Control name={hasVoice ? 'Выключить голос' : 'Включить голос'} onClick={toggleVoice}>
        <VoiceIcon size="1.2em" aria-hidden />
      </Control>
    </div>
  )
}

interface ControlProps {
  /** For a control that shows its sign alone. */
  name?: string
  isMain?: boolean
  /** Each of several quick taps counts. */
  isStepper?: boolean
  onClick: () => void
  children: ReactNode
}

/**
 * name fills both aria-label and title; without it a control is known by the text inside it.
 */
const Control = ({ name, isMain, isStepper, onClick, children }: ControlProps) => (
  <UnstyledButton
    className={classes.control}
    data-main={isMain || undefined}
    aria-label={name}
    title={name}
    data-stepper={isStepper}
    onClick={onClick}
  >
    {children}
  </UnstyledButton>
)
