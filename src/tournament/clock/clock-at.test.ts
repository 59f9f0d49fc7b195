/*
 * Checks that a clock left alone can be worked out for a later moment from its last record and the
 * structure. Each case gives a record, the seconds that pass, and the level and time left expected
 * then.
 */
import { expect, it } from 'vitest'
import { type ClockColumns, enterLevel, secondsLeft, setTimeLeft, startTimer, stopTimer } from './clock.ts'
import { clockAt } from './clock-at.ts'
import { level } from './engine/simulation.ts'
import { UNREAD_LEVELS } from './levels.ts'

const NOW = Date.UTC(2030, 0, 1, 18)
/**
 * In seconds, like the level lengths; `NOW` is in milliseconds.
 */
const HOUR = 3600
/** Twenty minutes, a break of ten, and twenty minutes twice. */
const LEVELS = [level(1, 1200), level(2, 600, true), level(3, 1200), level(4, 1200)]
const begun = enterLevel(level(1, 1200), true, NOW)
/**
 * Stopped at the moment it began, so the full 1200 seconds remain, and with no current level.
 */
const unplayed: ClockColumns = { ...begun, ...stopTimer(begun, NOW), current_level: null }

// After 1260 seconds, level 1 has used 1200 and the break 60 of its 600, leaving 540. The whole
// structure lasts 4200; five more hours are 15 rounds of the last level, so 100 seconds into the
// next one 1100 remain.
it.each([
  ['nothing has passed yet', begun, 1199, 1, 1],
  ['the next level begins where the last one ended', begun, 1260, 2, 540],
  ['over a break', begun, 1200 + 600 + 300, 3, 900],
  ['two and a half levels later', begun, 1200 + 600 + 600, 3, 600],
  ['the last level begins again', begun, 4200 + 100, 4, 1100],
  ['also after hours', begun, 4200 + 5 * HOUR + 100, 4, 1100],
  ['time was added before everybody left', { ...begun, ...setTimeLeft(begun, 1500, NOW) }, 1560, 2, 540],
  [
    'resumed with 100 seconds left',
    { ...begun, ...startTimer(setTimeLeft(begun, 100, NOW), NOW) },
    160,
    2,
    540,
  ],
  ['a clock that stands', { ...begun, ...stopTimer(begun, NOW + 60_000) }, 5 * HOUR, 1, 1140],
  ['a clock that never ran awaits the first level', unplayed, HOUR, 1, 1200],
])(
  'whoever looks at a clock that nobody keeps sees the same: %s',
  (_, record, secondsLater, number, left) => {
    const now = NOW + secondsLater * 1000
    const clock = clockAt(record, LEVELS, now)
    expect([clock.current_level, secondsLeft(clock, now)]).toEqual([number, left])
    // A look in between changes nothing.
    const early = clockAt(record, LEVELS, NOW + secondsLater * 400)
    // Catching up at two fifths of the time and again at the end must give the same row as one
    // step.
    expect(clockAt(early, LEVELS, now)).toEqual(clock)
  },
)

it('waits for a structure that has not been read', () => {
  // `toBe` demands the very same object back, although the first level would be long over after an
  // hour.
  expect(clockAt(begun, UNREAD_LEVELS, NOW + HOUR * 1000)).toBe(begun)
})
