/*
 * Draws a row of buttons that send events to the clock, and holds the two switches for sound and
 * voice. The switches are this component's own state: they start switched on and go to the level
 * cues, not to the clock. The main button's sign and label follow the clock's record, so they
 * change whoever started or paused it.
 */
import { UnstyledButton } from '@mantine/core'
import {
  ChevronLeft,
  ChevronRight,
  type LucideIcon,
  Mic,
  MicOff,
  Minus,
  Pause,
  Play,
  Plus,
  RotateCcw,
  Volume2,
  VolumeX,
} from 'lucide-react'
import { useState } from 'react'
import { isRunning } from '../../clock.ts'
import type { ClockEvent } from '../../engine.ts'
import type { RunningClock } from '../../tournament-clock.ts'
import { useClock } from '../../use-clock.ts'
import classes from './FullscreenControls.module.css'
import { useLevelCues } from './use-level-cues.ts'

/** The clock's controls, and whether it is heard. */
export function FullscreenControls({ clock }: { clock: RunningClock }) {
  const isCounting = useClock(clock, ({ record }) => isRunning(record))
  const [hasSound, setHasSound] = useState(true)
  const [hasVoice, setHasVoice] = useState(true)
  const { stopAnnouncement } = useLevelCues(clock, { hasSound, hasVoice })
  // Returns a handler instead of dispatching: send({ type: 'toggle' }) runs at each render, and
  // the event leaves only on the click.
  const send = (event: ClockEvent) => () => clock.dispatch(event)

  const toggleVoice = () => {
    // Called only on the way from on to off, because the flag alone decides about cues and this
    // ends an announcement already begun.
    if (hasVoice) stopAnnouncement()
    setHasVoice(!hasVoice)
  }
  return (
    <div className={classes.controls}>
      <Control icon={ChevronLeft} label="Пред." onClick={send({ type: 'previousLevel' })} />
      <Control
        icon={isCounting ? Pause : Play}
        label={isCounting ? 'Пауза' : 'Старт'}
        isMain
        onClick={send({ type: 'toggle' })}
      />
      <Control icon={ChevronRight} label="След." onClick={send({ type: 'nextLevel' })} />
      <Control icon={Minus} label="-1м" onClick={send({ type: 'addTime', seconds: -60 })} />
      <Control icon={Plus} label="+1м" onClick={send({ type: 'addTime', seconds: 60 })} />
      <Control icon={RotateCcw} label="Сброс" onClick={send({ type: 'reset' })} />
      <Control
        icon={hasSound ? Volume2 : VolumeX}
        name={hasSound ? 'Выключить звук' : 'Включить звук'}
        onClick={() => setHasSound(!hasSound)}
      />
      <Control
        icon={hasVoice ? Mic : MicOff}
        name={hasVoice ? 'Выключить голос' : 'Включить голос'}
        onClick={toggleVoice}
      />
    </div>
  )
}

interface ControlProps {
  icon: LucideIcon
  label?: string
  /** For a control that shows its sign alone. */
  name?: string
  /**
   * False becomes undefined on the button, which leaves data-main out. React would write false as
   * data-main="false", and a [data-main] selector would still match it.
   */
  isMain?: boolean
  onClick: () => void
}

/**
 * A control without a label takes its accessible name and its tooltip from name; with a label,
 * both stay undefined and the visible text names the button.
 */
const Control = ({ icon: Icon, label, name, isMain, onClick }: ControlProps) => (
  <UnstyledButton
    className={classes.control}
    data-main={isMain || undefined}
    aria-label={name}
    title={name}
    onClick={onClick}
  >
    <Icon size="1.2em" aria-hidden />
    {label}
  </UnstyledButton>
)
