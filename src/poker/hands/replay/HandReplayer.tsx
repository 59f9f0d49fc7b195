/*
 * Turns the recorded hand into a list of table states once, then only moves the index `step`
 * through that list. The timer, the slider and the step buttons all work by changing this index,
 * and the badge, table and status line are drawn from the state it points at. Moving by hand stops
 * the playback, so the timer and the viewer don't pull at the index together. Speed, sound and
 * open cards are settings beside it, which leave the list as it is.
 */
import { ActionIcon, Badge, Slider, Switch } from '@mantine/core'
import { Pause, Play, SkipBack, StepBack, StepForward, Volume2, VolumeX, X } from 'lucide-react'
import { useEffect, useMemo, useState } from 'react'
import { backendNow } from '@/core/backend/backend-time.ts'
import { byHandle } from '@/ui/inputs/by-handle.ts'
import { Choices } from '@/ui/inputs/Choices.tsx'
import { counted, formatDayTime, PLAYERS } from '@/ui/text/format.ts'
import { useCalibrationSync } from '../../table-kit/calibration/sync.ts'
import { FullscreenPokerTable } from '../../table-kit/FullscreenPokerTable.tsx'
import { useTableSounds } from '../../table-kit/table-sounds.ts'
import type { HandHistoryItem } from '../hand-record.ts'
import { HAND_STREET_LABELS } from '../words.ts'
import classes from './HandReplayer.module.css'
import { ReplayStatus } from './ReplayStatus.tsx'
import { buildReplayData, type ReplayState } from './replay.ts'

interface HandReplayerProps {
  hand: HandHistoryItem
  /** He sits at the lower middle, with his cards before him. */
  playerId?: string
  onClose: () => void
}

const STEP_MS = 1800
const SPEEDS = [0.5, 1, 2, 3].map((value) => ({ value, label: `${value}x` }))
/**
 * In seconds, as the length of a turn is counted; its end is in milliseconds, hence the factor
 * 1000 where it is used.
 */
const DAY = 86_400
/** The drawn table has no more. */
const MOST_SEATS = 9

/** Plays a hand again at the drawn table, one action at a time. */
export default function HandReplayer({ hand, playerId, onClose }: HandReplayerProps) {
  useCalibrationSync()
  // Rebuilt only for another `hand` object, so a tick of the timer or a switch costs no new
  // calculation. The list is never empty: a hand with 6 actions gives 8 states, the blinds, one
  // for each action and the end, so `last` is 7.
  const steps = useMemo(() => buildReplayData(hand), [hand])
  const last = steps.length - 1
  const [step, setStep] = useState(0)
  const [isPlaying, setIsPlaying] = useState(false)
  const [speed, setSpeed] = useState(1)
  const [isSoundOn, setIsSoundOn] = useState(true)
  // The viewer's own wish only. The last step shows the cards in any case, without changing this
  // switch.
  const [hasOpenCards, setHasOpenCards] = useState(false)
  const { table, lastAction } = steps[step] as ReplayState
  useTableSounds(table, isSoundOn)
  // The timer marks who acts next. It lasts a day, so it never seems to run.
  const turn = useMemo(() => ({ endsAt: backendNow() + DAY * 1000, length: DAY }), [])

  // Each step sets one timer for the next one, and the cleanup clears it when the step, the speed
  // or the playback changes, or the replayer goes away. A change of speed therefore begins the
  // wait anew: 3600 ms at 0.5x, 600 ms at 3x. At the last step the timer moves nothing and only
  // ends the playback.
  useEffect(() => {
    if (!isPlaying) return
    const next = setTimeout(() => (step < last ? setStep(step + 1) : setIsPlaying(false)), STEP_MS / speed)
    return () => clearTimeout(next)
  }, [isPlaying, step, last, speed])

  function go(to: number) {
    setIsPlaying(false)
    // Keeps the index within the list whatever is asked for: with `last` at 7, -1 becomes 0 and 8
    // becomes 7.
    setStep(Math.min(last, Math.max(0, to)))
  }
  function play() {
    // Started from the end, the hand plays from the blinds again; otherwise the timer would find
    // no further step and stop at once.
    if (step === last) setStep(0)
    setIsPlaying(!isPlaying)
  }

  const me = hand.players.find((player) => player.playerId === playerId)
  // Seats count from 0, so the table needs one more than the highest number: seat 5 without a
  // known `maxSeats` gives 6 seats. The 1 keeps at least two seats, even where the list of players
  // is empty.
  const highest = Math.max(1, ...hand.players.map(({ seatNumber }) => seatNumber))
  // Hidden from screen readers, because the buttons around the icons carry the labels.
  const icon = { size: 22, 'aria-hidden': true }
  return (
    <div className={classes.replayer}>
      <header className={classes.header}>
        <h2>Hand #{hand.handNumber}</h2>
        <Badge variant="filled" color={table.phase === 'showdown' ? 'warning' : 'gray'}>
          {table.phase !== 'waiting' && HAND_STREET_LABELS[table.phase]}
        </Badge>
        <span>
          {formatDayTime(hand.startedAt)} · {counted(hand.players.length, PLAYERS)}
        </span>
        <ActionIcon aria-label="Закрыть" onClick={onClose}>
          <X {...icon} />
        </ActionIcon>
      </header>
      <div className={classes.table}>
        <FullscreenPokerTable
          tableState={{ ...table, hasOpenCards: hasOpenCards || step === last }}
          maxSeats={Math.min(MOST_SEATS, Math.max(hand.maxSeats ?? 0, highest + 1))}
          heroSeat={me?.seatNumber ?? null}
          heroCards={me?.holeCards}
          turn={turn}
        />
      </div>
      <ReplayStatus hand={hand} table={table} lastAction={lastAction} />
      <div className={classes.controls}>
        <span className="figures">
          {step}/{last}
        </span>
        <Slider
          {...byHandle}
          className={classes.slider}
          min={0}
          max={last}
          value={step}
          onChange={go}
          label={null}
          thumbLabel="Ход раздачи"
        />
        <div className={classes.buttons}>
          <ActionIcon aria-label="В начало" disabled={!step} onClick={() => go(0)}>
            <SkipBack {...icon} />
          </ActionIcon>
          <ActionIcon data-stepper aria-label="Шаг назад" disabled={!step} onClick={() => go(step - 1)}>
            <StepBack {...icon} />
          </ActionIcon>
          <ActionIcon
            variant="filled"
            color={isPlaying ? 'warning' : 'live'}
            aria-label={isPlaying ? 'Пауза' : 'Воспроизвести'}
            onClick={play}
          >
            {isPlaying ? <Pause {...icon} /> : <Play {...icon} />}
          </ActionIcon>
          <ActionIcon
            data-stepper
            aria-label="Шаг вперёд"
            disabled={step === last}
            onClick={() => go(step + 1)}
          >
            <StepForward {...icon} />
          </ActionIcon>
          <ActionIcon
            aria-label={isSoundOn ? 'Выключить звук' : 'Включить звук'}
            onClick={() => setIsSoundOn(!isSoundOn)}
          >
            {isSoundOn ? <Volume2 {...icon} /> : <VolumeX {...icon} />}
          </ActionIcon>
        </div>
        <Choices label="Скорость" options={SPEEDS} value={speed} onChange={setSpeed} />
        <Switch
          label="Показать карты"
          checked={hasOpenCards}
          onChange={(event) => setHasOpenCards(event.currentTarget.checked)}
        />
      </div>
    </div>
  )
}
