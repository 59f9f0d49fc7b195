/*
 * Checks who is dealt in, who pays for missed blinds and who may straddle. Worked examples come
 * first, with seats written as short strings; then random comings and goings are played through
 * hand after hand, with each hand's positions passed to the next. That second part keeps its own
 * account of what each player owes and how long he has played without paying, and holds the rules
 * against it.
 */
import fc from 'fast-check'
import { expect, it } from 'vitest'
import {
  dealIn,
  findStraddles,
  firstPositions,
  type Missed,
  missHand,
  nextPositions,
  type Positions,
  seatsAfter,
  wantsToPost,
} from './blinds.ts'

/**
 * Chosen so that a sum tells what was paid: 5 is the small blind alone, 15 is both.
 */
const AMOUNTS = { smallBlindAmount: 5, bigBlindAmount: 10 }

/** `3` plays on, `3:both` waits for the big blind, `3:both!` pays what he has missed. */
const sit = (text: string) =>
  text.split(' ').map((one) => {
    // `8:both!` becomes seat 8, missed `both`, posting; a bare `8` has missed nothing and doesn't
    // post.
    const [seat, missed = 'nothing'] = one.split(':')
    return {
      seat: Number(seat),
      missed: missed.replace('!', '') as Missed,
      isPosting: missed.endsWith('!'),
    }
  })

// The last hand had its button at 1, its small blind at 3 and its big blind at 5.
it.each([
  ['a newcomer waits', '1 3 5 7 8:both', { 1: 0, 3: 0, 5: 0, 7: 0 }],
  ['a newcomer pays', '1 3 5 7 8:both!', { 1: 0, 3: 0, 5: 0, 7: 0, 8: 15 }],
  ['the big blind reaches him', '1 3 5 6:both 7', { 1: 0, 3: 0, 5: 0, 6: 0, 7: 0 }],
  ['only the small blind is missing', '1 3 5 7 8:small!', { 1: 0, 3: 0, 5: 0, 7: 0, 8: 5 }],
  ['nobody comes in between button and small blind', '1 3 4:both! 5 7', { 1: 0, 3: 0, 5: 0, 7: 0 }],
  ['not even who owes nothing', '1 3 4 5 7', { 1: 0, 3: 0, 5: 0, 7: 0 }],
  ['nor in the seat that the small blind has left', '1 3 5:both! 7', { 1: 0, 3: 0, 7: 0 }],
  ['a newcomer may pay on the button', '1 3:both! 5 7', { 1: 0, 3: 15, 5: 0, 7: 0 }],
  ['one player is left and the game begins afresh', '3:both 5', { 3: 0, 5: 0 }],
  ['so it does for people who find the table empty', '1:both! 3:both! 4:both!', { 1: 0, 3: 0, 4: 0 }],
])('deals in: %s', (_, sitters, expected) => {
  const last = { button: 1, smallBlind: 3, bigBlind: 5 }
  const { players } = dealIn(last, sit(sitters), AMOUNTS)
  // Whoever isn't dealt in is missing from the result, while 0 means that he plays without a post.
  const owed = players.map(({ seat, post }) => [seat, (post?.live ?? 0) + (post?.dead ?? 0)])
  expect(Object.fromEntries(owed)).toEqual(expected)
})

it('counts what an absent player misses, and how often the big blind passes him', () => {
  const seats = [1, 5, 7]
  let last: Positions = { button: 1, smallBlind: 3, bigBlind: 5 }
  let absence = { missed: 'nothing' as Missed, orbits: 0 }
  // With seats 1 and 7 left, the big blind goes 7, 1, 7, 1, 7. At first only the small blind
  // passes seat 5; the big blind passes it on its way from 1 to 7, in the third and fifth hands,
  // and there the count grows.
  const seen = Array.from({ length: 5 }, () => {
    const now = nextPositions(
      last,
      seats.filter((seat) => seat !== 5),
    )
    absence = missHand(absence, 5, last, now)
    last = now
    return `${absence.missed} ${absence.orbits}`
  })
  expect(seen).toEqual(['small 0', 'small 0', 'both 1', 'both 1', 'both 2'])
})

/**
 * Six seats, and `stays` is listed twice so that more hands go by without a change.
 */
const changes = fc.array(
  fc.record({
    seat: fc.nat(5),
    kind: fc.constantFrom('stays', 'stays', 'leaves', 'sits out', 'comes back'),
    isPosting: fc.boolean(),
  }),
  { maxLength: 60 },
)

it('lets nobody play without paying, pay twice or stand wrongly, whoever comes and goes', () => {
  // freeHands is the test's own count of hands played since he last put in a big blind or a live
  // post.
  const newcomer = { missed: 'both' as Missed, orbits: 0, isIn: true, freeHands: 0 }
  fc.assert(
    fc.property(changes, (all) => {
      const table = new Map([0, 2, 4].map((seat) => [seat, { ...newcomer, isPosting: false }]))
      let last = firstPositions(0, [0, 2, 4])
      for (const { seat, kind, isPosting } of all) {
        const player = table.get(seat)
        // At an empty seat every kind but `leaves` brings a newcomer, who owes both blinds.
        if (kind === 'leaves') table.delete(seat)
        else if (!player) table.set(seat, { ...newcomer, isPosting })
        else if (kind !== 'stays') Object.assign(player, { isIn: kind === 'comes back', isPosting })
        // A Map keeps the order of arrival, so somebody who left and came again stands last: the
        // sitters aren't sorted by seat.
        const sitters = [...table].flatMap(([seat, one]) => (one.isIn ? [{ seat, ...one }] : []))
        // No hand is played, so the positions stay and nobody misses a blind.
        if (sitters.length < 2) continue
        const { players, ...now } = dealIn(last, sitters, AMOUNTS)
        const round = seatsAfter(
          now.button,
          players.map(({ seat }) => seat),
        )
        expect(round.length).toBeGreaterThan(1)
        // Going round from the button, the first one dealt in besides the small blind has to be
        // the big blind. This holds too when nobody sits at the small blind, and for two players,
        // where the button is the small blind.
        expect(round.filter((one) => one !== now.smallBlind)[0]).toBe(now.bigBlind)
        // Otherwise somebody would pay the big blind twice running.
        expect(now.bigBlind).not.toBe(last.bigBlind)
        for (const [seat, one] of table) {
          const dealt = players.find((player) => player.seat === seat)
          // This includes those who are sitting out and those who wait for the big blind: what
          // passes them is added to what they owe.
          if (!dealt) Object.assign(one, missHand(one, seat, last, now))
          else {
            // A post that is dead only doesn't count, so the free hands go on adding up.
            const hasPaid = seat === now.bigBlind || dealt.post?.live
            Object.assign(one, { missed: 'nothing', freeHands: hasPaid ? 0 : one.freeHands + 1 })
          }
          // At a full table of six the big blind comes back after five hands, so a sixth free one
          // would mean that somebody got round it.
          expect(one.freeHands).toBeLessThan(6)
        }
        last = now
      }
    }),
    { numRuns: 2000 },
  )
})

it('lets a wish to wait count before a standing order to pay', () => {
  // Neither wish is set here, so the standing order decides; below, each wish wins against an
  // order that says the opposite.
  const wish = { postDead: false, waitForBB: false }
  expect([wantsToPost(wish, true), wantsToPost(wish, false)]).toEqual([true, false])
  expect(wantsToPost({ ...wish, waitForBB: true }, true)).toBe(false)
  expect(wantsToPost({ ...wish, postDead: true }, false)).toBe(true)
})

it.each([
  ['under the gun', [0, 1, 2, 3], { mississippiStraddleEnabled: false }, [3]],
  ['of two the button', [0, 1, 2, 3], {}, [0]],
  ['both', [0, 1, 2, 3], { maxStraddleCount: 2 }, [3, 0]],
  ['one player is under the gun and the button', [0, 1, 2], { maxStraddleCount: 2 }, [0]],
  ['of two players the button', [0, 1], {}, [0]],
  ['none without the setting', [0, 1, 2, 3], { straddleEnabled: false }, []],
])('takes straddles: %s', (_, seats, change, expected) => {
  // 20 is exactly two big blinds of 10. With a big blind of 11 it would take 22, so the last check
  // expects no straddle from the same players.
  const players = seats.map((seat) => ({ seat, stack: 20, wantsStraddle: true }))
  const rules = {
    straddleEnabled: true,
    mississippiStraddleEnabled: true,
    maxStraddleCount: 1,
    bigBlindAmount: 10,
    ...change,
  }
  // The button is at 0. With four players the blinds are at 1 and 2 and seat 3 is under the gun;
  // with three that is the button again, which is listed once.
  expect(findStraddles(firstPositions(0, seats), players, rules)).toEqual(expected)
  expect(findStraddles(firstPositions(0, seats), players, { ...rules, bigBlindAmount: 11 })).toEqual([])
})
