import { type RefObject, useEffect, useRef } from 'react'
import type { Tables } from '@/core/backend/database.types.ts'
import { TOURNAMENT_STATUS_LABELS } from '../../record/statuses.ts'
import { useBlindLevels } from '../../structures/queries.ts'
import { hasNewLevel } from '../clock.ts'
import { isInBreak, UNREAD_LEVELS } from '../levels.ts'
import type { Occasion } from './speaker.ts'

/** A change this soon after a command was made by it, and the command has been answered aloud. */
const COMMAND_WORKS_MS = 5000
/** The clock's own announcement of a new level says more. It comes first, and this one is then left out. */
const AFTER_CLOCK_MS = 1000

interface SpokenChanges {
  tournament: Tables<'tournaments'> | undefined
  /** How long ago the last command was given. */
  sinceCommand: RefObject<() => number>
  say: (text: string, occasion?: Occasion) => void
}

/** Tells what other devices do to the tournament. */
export function useSpokenChanges({ tournament, sinceCommand, say }: SpokenChanges) {
  const { data: levels = UNREAD_LEVELS } = useBlindLevels(tournament?.id)
  const known = useRef({ tournament, levels })
  useEffect(() => {
    const before = known.current.tournament
    known.current = { tournament, levels }
    if (!tournament || before?.id !== tournament.id) return
    if (sinceCommand.current() < COMMAND_WORKS_MS) return
    const { id, status } = tournament
    if (status !== before.status)
      say(`Статус турнира изменен на «${TOURNAMENT_STATUS_LABELS[status] ?? status}»`)
    else if (tournament.current_level !== before.current_level)
      setTimeout(() => {
        const { tournament: now, levels } = known.current
        if (now?.id !== id || !hasNewLevel(before, now)) return
        const level = now.current_level
        const text = isInBreak(levels, now) ? 'Начался перерыв' : `Переход на ${level} уровень блайндов`
        say(text, { subject: `${id} level ${level}` })
      }, AFTER_CLOCK_MS)
  })
}
