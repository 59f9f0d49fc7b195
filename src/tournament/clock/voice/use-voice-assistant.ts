import { useRef, useState } from 'react'
import { backendNow } from '@/core/backend/backend-time.ts'
import type { Tables } from '@/core/backend/database.types.ts'
import { startStopwatch } from '@/core/device/clocks.ts'
import { useWrite, useWriter } from '@/core/writing/use-write.ts'
import { failureText } from '@/core/writing/write.ts'
import { confirm } from '@/ui/dialogs/confirm.tsx'
import { toast } from '@/ui/feedback/toast.ts'
import { usePointsPerRouble } from '../../record/points-rate.ts'
import { isLive } from '../../record/statuses.ts'
import { useEntries } from '../../seating/queries.ts'
import { useBlindLevels } from '../../structures/queries.ts'
import { hasNewLevel, isBreakCalled, isRunning } from '../clock.ts'
import { isInBreak, UNREAD_LEVELS } from '../levels.ts'
import { countTournament, OVERVIEW_COUNTING } from '../statistics.ts'
import { speak } from './announce.ts'
import { ASSISTANT_VOICES, type AssistantVoice } from './commands.ts'
import { NoMicrophone } from './listening.ts'
import { type ActionDetails, renderAnswer, understandCommand } from './requests.ts'
import type { Occasion } from './speaker.ts'
import { useListening } from './use-listening.ts'
import { useVoiceAnnouncements } from './use-voice-announcements.ts'

/** Carries out a command and says so; true once it is done, undefined when the director has gone back. */
export type OnVoiceAction = (action: string, details: ActionDetails) => Promise<boolean | undefined>

export interface HistoryEntry {
  type: 'user' | 'assistant' | 'system'
  content: string
  timestamp: number
}

const KEPT_ENTRIES = 10
const COMMAND_LIMIT_MS = 8000
/** Within this time the same command is one, heard or tapped twice. */
const SAME_COMMAND_MS = 2000

/** What these mean depends on the level that was played when the director began to speak. */
const LEVEL_MOVES = ['next_blind_level', 'previous_blind_level', 'end_break']

const FAILED = 'Произошла ошибка при выполнении команды'

/** Takes commands for a tournament, has them carried out and answers aloud. */
export function useVoiceAssistant(
  tournament: Tables<'tournaments'> | undefined,
  onVoiceAction: OnVoiceAction,
) {
  const latest = useRef(tournament)
  latest.current = tournament
  const announcer = useVoiceAnnouncements()
  const { settings } = announcer
  const { data: entries = [] } = useEntries(tournament?.id)
  const { data: levels = UNREAD_LEVELS } = useBlindLevels(tournament?.id)
  const [voice, setVoice] = useState<AssistantVoice>(ASSISTANT_VOICES[0])
  const [history, setHistory] = useState<HistoryEntry[]>([])
  /** False once an answer could not be spoken. */
  const [hasVoice, setHasVoice] = useState(true)
  /** How long ago the last command was given, and then carried out. The tournament changes shortly after either. */
  const sinceCommand = useRef(() => Number.POSITIVE_INFINITY)
  /** How many commands were carried out. */
  const deeds = useRef(0)
  const microphone = useListening(COMMAND_LIMIT_MS)
  /** What was said before the assistant asked for the minutes, which come alone. */
  const unfinished = useRef('')
  const write = useWriter()
  const pointsPerRouble = usePointsPerRouble(tournament)

  const remember = (type: HistoryEntry['type'], content: string) =>
    setHistory((past) => [...past, { type, content, timestamp: backendNow() }].slice(-KEPT_ENTRIES))

  async function answer(text: string, occasion?: Occasion) {
    remember('assistant', text)
    if (!settings.voice_enabled) return
    const render = () => renderAnswer(text, voice.id, tournament?.id)
    try {
      await speak({ text, pitch: voice.pitch, render }, settings, occasion)
      setHasVoice(true)
    } catch {
      setHasVoice(false)
    }
  }

  function announce(action: string, { message }: ActionDetails) {
    switch (action) {
      case 'announce':
        return message && announcer.playAnnouncement(message)
      case 'announce_blinds': {
        const { current_small_blind, current_big_blind } = tournament ?? {}
        const blinds = `малый ${current_small_blind ?? 0}, большой ${current_big_blind ?? 0}`
        return announcer.playAnnouncement(`Текущие блайнды: ${blinds}`)
      }
      case 'announce_chip_stats': {
        const { totalChips, averageStack } = countTournament(
          tournament ?? {},
          entries,
          OVERVIEW_COUNTING,
          pointsPerRouble,
        )
        return announcer.announceChipCount(totalChips, averageStack)
      }
      case 'end_break':
        return announcer.announceBreakEnd()
    }
  }

  /** With a break of the structure its level ends; else somebody has stopped the clock for it. Undefined: there is none. */
  function findBreakEnd() {
    const now = latest.current
    if (!now || !isLive(now.status)) return undefined
    if (isInBreak(levels, now)) return 'next_blind_level'
    return isRunning(now) ? undefined : 'start_timer'
  }

  async function act({ action: asked = 'processed', ...details }: ActionDetails & { action?: string }) {
    const endsBreak = asked === 'end_break'
    const action = endsBreak ? findBreakEnd() : asked
    if (!action) {
      answer('Сейчас нет перерыва.')
      return true
    }
    announce(asked, details)
    sinceCommand.current = startStopwatch()
    const isDone = await onVoiceAction(action, {
      ...details,
      // The hall has been told that play goes on.
      starts: details.starts || endsBreak,
      isDecided: details.isDecided || settings.auto_confirm_critical,
    })
    sinceCommand.current = startStopwatch()
    deeds.current++
    if (isDone) remember('system', 'Команда выполнена')
    return isDone
  }

  async function obey(phrase: string, given: Tables<'tournaments'>, hasActed: () => boolean) {
    const { id, name } = given
    remember('user', phrase)
    const before = unfinished.current
    unfinished.current = ''
    const understand = (isMeant: boolean) =>
      write({
        send: () => understandCommand(phrase, id, { isMeant, before }),
        failed: 'Ошибка обработки команды',
      })
    let understood = await understand(false)
    const deed = understood?.asked_deed
    if (deed) {
      answer(`${deed}?`)
      const isMeant = await confirm({
        title: `${deed}?`,
        text: `Послышалось: «${phrase}». Турнир «${name}».`,
        action: deed,
      })
      if (!isMeant) return remember('system', 'Команда отменена')
      understood = await understand(true)
    }
    if (!understood) return answer(FAILED)
    const { command_recognized, response_text, action_result, asks_amount } = understood
    if (asks_amount) {
      unfinished.current = phrase
      toast.info(response_text ?? '')
    } else if (!command_recognized) toast.warning('Команда не распознана', response_text)
    else {
      const now = latest.current ?? given
      const hasMoved = hasNewLevel(given, now) || isBreakCalled(given) !== isBreakCalled(now)
      // What an own command has done meanwhile was counted on.
      const isPast = hasMoved && !hasActed()
      if (isPast && LEVEL_MOVES.includes(action_result?.action ?? '')) return answer('Уровень уже сменился.')
      const isDone = await act({ ...action_result, isDecided: Boolean(deed) })
      if (isDone === undefined) return remember('system', 'Команда отменена')
      if (!isDone) return answer(FAILED)
    }
    if (response_text) answer(response_text)
  }

  // Commands are carried out in their order, and none waits for the last word of an answer.
  const [run, isBusy] = useWrite(obey, { line: 'voice commands' })
  const last = useRef({ phrase: '', since: startStopwatch() })
  function command(phrase: string, given = tournament) {
    const isSame = phrase === last.current.phrase && last.current.since() < SAME_COMMAND_MS
    if (!given || isSame) return
    last.current = { phrase, since: startStopwatch() }
    const before = deeds.current
    run(phrase, given, () => deeds.current > before)
  }

  async function listen() {
    try {
      const heard = await microphone.listen()
      if (!heard) return
      const { text, confidence = 1 } = heard
      if (text && confidence >= settings.confidence_threshold) command(text, tournament)
      else toast.warning('Не удалось распознать команду', text && `Послышалось: «${text}»`)
    } catch (error) {
      if (error instanceof NoMicrophone) toast.error('Ошибка доступа к микрофону', error.message)
      else toast.error('Ошибка распознавания речи', failureText(error))
    }
  }

  return {
    command,
    isBusy,
    listen,
    microphone,
    history,
    voice,
    setVoice,
    answer,
    sinceCommand,
    isSwitchedOff: !settings.voice_enabled,
    hasVoice,
  }
}
