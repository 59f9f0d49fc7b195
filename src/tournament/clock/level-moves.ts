/*
 * Moves the clock between levels. Both a step and a jump by setLevel end in moveLevel, which
 * changes the clock through change and queues effects on the turn. When the target isn't in the
 * list, the move is kept in clock.move and the levels are read; receiveLevels then calls moveLevel
 * again with isListFresh set. If the level is still missing, meetEndOfStructure decides what
 * happens.
 */
import { wholeMinutes } from '../structures/levels.ts'
import {
  type BlindLevel,
  enterLevel,
  fullLength,
  isRunning,
  resetTimer,
  startTimer,
  stopTimer,
} from './clock.ts'
import { findLevel } from './levels.ts'
import type { Notice } from './screens.ts'
import { change, type LevelMove, type Turn, takeControl } from './turn.ts'

const NO_EARLIER_LEVEL: Notice = {
  title: 'Предупреждение',
  description: 'Нельзя вернуться ниже 1-го уровня',
  isError: true,
}

/**
 * length is in seconds and is used for a break alone; a played level is described by its blinds,
 * with the ante only when there is one.
 */
function levelNotice(level: BlindLevel, length: number): Notice {
  if (level.is_break) return { title: 'Перерыв', description: `Перерыв ${wholeMinutes(length)} минут` }
  const ante = level.ante ? ` (анте ${level.ante})` : ''
  return {
    title: `Уровень ${level.level}`,
    description: `Блайнды: ${level.small_blind}/${level.big_blind}${ante}`,
  }
}

/**
 * Goes on or back, mostly by one level; the clock keeps running or standing. A level missing from the list is looked up
 * once more in the stored structure, which may have grown or not have been read yet.
 */
export function moveLevel(turn: Turn, move: LevelMove, isListFresh = false) {
  const { clock, effects, now, setup } = turn
  const { defaultLength } = setup.screen
  // A record without a level counts as level 1, so a step back from there gives 0 and ends
  // silently on the next line.
  const target = (clock.record.current_level ?? 1) + move.by
  if (target < 1) return
  const level = findLevel(clock.levels, target)
  // Asks for the list only once per move; the second call has isListFresh set and can't ask again.
  if (!level && !isListFresh) {
    clock.move = move
    effects.push({ type: 'readLevels' })
    return
  }
  // Cleared before going on, or the next read of the levels would repeat the move.
  clock.move = null
  if (!level) {
    meetEndOfStructure(turn, move, target)
    return
  }

  // Only a move made by hand takes control of the clock; an automatic one leaves it as it is.
  if (!move.isAutomatic) takeControl(turn)
  const isRunningAfter = isRunning(clock.record)
  const entered = enterLevel(level, isRunningAfter, now, defaultLength)
  const length = fullLength(entered, defaultLength)
  change(turn, entered, {
    done: levelNotice(level, length),
    offline: {
      action: 'level_change',
      payload: {
        level: target,
        small_blind: entered.current_small_blind,
        big_blind: entered.current_big_blind,
        timer_duration: length,
        timer_active: isRunningAfter,
      },
    },
  })
  // Going back changes the clock and gives the notice, but nothing is announced.
  if (move.by < 0) return
  const announcement = level.is_break
    ? ({ kind: 'break start', level: target, minutes: wholeMinutes(length) } as const)
    : ({ kind: 'level start', level } as const)
  effects.push({ type: 'announce', announcement })
}

export function setLevel(turn: Turn, { level }: { level: number }) {
  // Turns a level number into a distance: from level 3 to 7 is 4. Choosing the current level does
  // nothing, so its time isn't reset.
  const by = level - (turn.clock.record.current_level ?? 1)
  if (by !== 0) moveLevel(turn, { by, isAutomatic: false })
}

function meetEndOfStructure(turn: Turn, { by, isAutomatic }: LevelMove, missing: number) {
  const { clock, effects, now, setup } = turn
  const { defaultLength, repeatsLastLevel, lastLevelNotice } = setup.screen
  effects.push({ type: 'notify', notice: by > 0 ? lastLevelNotice(missing) : NO_EARLIER_LEVEL })
  // A move by hand past the end gets the notice alone, and the clock goes on as it was.
  if (!isAutomatic) return
  if (!repeatsLastLevel) {
    change(turn, stopTimer(clock.record, now, defaultLength))
    return
  }
  // A length of 0 is passed over like a missing one, in favour of the record's own full length.
  const length = findLevel(clock.levels, clock.record.current_level)?.duration
  const full = resetTimer(length || fullLength(clock.record, defaultLength))
  change(turn, startTimer(full, now, defaultLength))
}
