/*
 * Turns the scenes between two table states into animations on a stage. Cards already in the table
 * are moved from a starting point to their own place, while chips, glows and confetti are elements
 * made for one flight. Scenes start together and are set apart by delays; a payout also waits
 * until the collected bets have arrived. Heavier work, such as dealing and paying, is queued over
 * several frames. Spots are turned into pixels by the room of the layout.
 */
import { formatNumber } from '@/ui/text/format.ts'
import { chipPicture } from '../chips/chip-picture.ts'
import { getChipColorByBB, getChipDenomination } from '../chips/chips.ts'
import { CENTRE, POT, pointOf, type Room, type Spot } from '../spots.ts'
import classes from './Flights.module.css'
import type { Scene, Share } from './scenes.ts'
import type { Stage } from './stage.ts'

/** Where things are while a scene is played. */
export interface Layout {
  room: Room
  /** The seats, in the order in which they get cards. */
  dealOrder: readonly number[]
  seatSpot: (seatNumber: number) => Spot
  betSpot: (seatNumber: number) => Spot
  bigBlind: number
  /** Whose win is celebrated. */
  heroSeat: number | null
}

type SceneOf<Kind> = Extract<Scene, { kind: Kind }>

const GLIDE = 'cubic-bezier(0.25, 0.46, 0.45, 0.94)'
const SLIDE = 'cubic-bezier(0.4, 0, 0.2, 1)'

const SHUFFLE_MS = 100
const DEAL_MS = 350
const TURN_MS = 300
/**
 * Together with `STAGGER_MS` this also decides when the pot goes out; see `after`.
 */
const COLLECT_MS = 500
const STAGGER_MS = 80
const PAY_MS = 1000
/**
 * A share is paid in two batches of this size, with up to 8 chips in all. Below 4, the two batches
 * would no longer reach the last chips.
 */
const CHIPS_AT_ONCE = 4
const CONFETTI = 18

function make(name: string | undefined, text = '') {
  const element = document.createElement('span')
  element.className = name ?? ''
  element.textContent = text
  return element
}

function makeChip(blinds: number) {
  const picture = document.createElement('img')
  picture.className = classes.chip ?? ''
  picture.src = chipPicture(getChipColorByBB(blinds))
  picture.alt = ''
  return picture
}

/** Plays what has happened at a table. Whoever wants less motion, or doesn't look, finds everything where it belongs. */
export function playScenes(stage: Stage, table: Element, scenes: readonly Scene[], layout: Layout) {
  if (document.hidden || matchMedia('(prefers-reduced-motion: reduce)').matches) return
  const { room, dealOrder, seatSpot, betSpot, bigBlind, heroSeat } = layout
  const { unit } = room
  // Takes lengths in the table's units, whereas `pointOf` gives values that are used as pixels as
  // they are.
  const by = (right: number, down: number) => `translate(${right * unit}px, ${down * unit}px)`
  const at = (spot: Spot) => {
    const { left, top } = pointOf(spot, room)
    return `translate(${left}px, ${top}px)`
  }
  // The way back from `to` to `spot`, for an element that already lies at `to`: shifted by this it
  // appears at `spot`, and it comes home when the transform goes to none.
  const from = (spot: Spot, to: Spot) => {
    const [start, end] = [pointOf(spot, room), pointOf(to, room)]
    return `translate(${start.left - end.left}px, ${start.top - end.top}px)`
  }
  const boardCard = (slot: number) => table.querySelector(`[data-board="${slot}"]`)

  function turnOver(place: Element | null, delay = 0) {
    const timing = { delay, duration: TURN_MS }
    // Empty keyframes stand for the card's own style, so it narrows to nothing and widens again. A
    // place without such a part is passed over by `move`.
    stage.move(place?.querySelector('[data-turns]'), [{}, { transform: 'scaleX(0)' }, {}], timing)
    // Two keyframes at 0.5 make the cover vanish in one jump, just when the card has no width and
    // the change can't be seen.
    const cover = [{ opacity: 1 }, { opacity: 1, offset: 0.5 }, { opacity: 0, offset: 0.5 }, { opacity: 0 }]
    stage.move(place?.querySelector('[data-cover]'), cover, timing)
  }

  /** Grows from nothing, so that no second animation has to hide the card until it comes. */
  function land(card: Element | null, start: string, delay: number) {
    const way = [{ transform: `${start} scale(0)` }, { transform: 'none' }]
    stage.move(card, way, { delay, duration: DEAL_MS, easing: GLIDE })
  }

  /** Each seat's cards are hidden until its turn to get them, so that few animations run at the same time. */
  function deal() {
    const hands = dealOrder.map((seat, order) => {
      const start = `${from(CENTRE, seatSpot(seat))} rotate(-120deg)`
      // The third seat (order 2) starts at 190 ms: its cards fly at 190 and 250 and begin to turn
      // at 390 and 450, before they have quite landed.
      const first = SHUFFLE_MS + order * 45
      const cards = [...table.querySelectorAll(`[data-seat="${seat}"] [data-lands]`)]
      // Hides the parent of the cards at once, since the cards are thrown some frames later. By
      // the time this ends, the throw holds them at `scale(0)` through their own delay.
      stage.move(cards[0]?.parentElement, [{ opacity: 0 }, { opacity: 0 }], { duration: first })
      return () =>
        cards.forEach((card, index) => {
          land(card, start, first + index * 60)
          turnOver(card, first + index * 60 + 200)
        })
    })
    // Rounded up, so nine hands are thrown as five and four.
    const half = Math.ceil(hands.length / 2)
    // The first frame is left free: it draws the rest of the new hand.
    for (const some of [[], hands.slice(0, half), hands.slice(half)])
      stage.inTurn(() => {
        for (const throwCards of some) throwCards()
      })
  }

  function burn(phase: string) {
    const [right, turn] = phase === 'flop' ? [120, -15] : phase === 'turn' ? [-120, 10] : [120, -10]
    const way = [
      { opacity: 1, transform: `${at(CENTRE)} scale(0.9)` },
      { opacity: 0, transform: `${at(CENTRE)} ${by(right, -40)} rotate(${turn}deg) scale(0.7)` },
    ]
    stage.fly(make(classes.burnt), way, { duration: 200, easing: SLIDE })
  }

  function street({ phase, slots, preDealDelay, dealDelay }: SceneOf<'street'>) {
    burn(phase)
    slots.forEach((slot, index) => {
      // Flop cards come from the left, each from 20 units further than the one before and tilted 3
      // degrees less; a single card comes from the right.
      const [right, turn] = phase === 'flop' ? [-150 - 20 * index, -10 + 3 * index] : [100, 15]
      // With 400 and 120 ms the flop cards start at 400, 520 and 640, and each begins to turn 180
      // ms later.
      const delay = preDealDelay + index * dealDelay
      land(boardCard(slot), `${by(right, -60)} rotate(${turn}deg)`, delay)
      turnOver(boardCard(slot), delay + 180)
    })
  }

  function collect({ bets }: SceneOf<'collect'>) {
    bets.forEach(({ seatNumber, amount }, index) => {
      const way = [
        { transform: at(betSpot(seatNumber)) },
        { transform: `${at(POT)} scale(0.9)`, offset: 0.8 },
        { transform: `${at(POT)} scale(0)` },
      ]
      const timing = { delay: index * STAGGER_MS, duration: COLLECT_MS, easing: SLIDE }
      // The chip's colour depends on the bet in big blinds: 1200 at a blind of 100 counts as 12. A
      // blind of 0 is taken as 1 to avoid dividing by it.
      stage.fly(makeChip(amount / (bigBlind || 1)), way, timing)
    })
  }

  function payChips({ seatNumber, amount }: Share, after: number, first: number) {
    const seat = at(seatSpot(seatNumber))
    const chips = [
      { transform: at(POT) },
      { transform: `${seat} scale(1.05)`, offset: 0.8 },
      { transform: `${seat} scale(0)` },
    ]
    // From 500 upwards a share gets 8 chips, otherwise 5. The second batch starts at index 4, so
    // it adds four chips or just one.
    const last = Math.min(first + CHIPS_AT_ONCE, amount >= 500 ? 8 : 5)
    for (let index = first; index < last; index++) {
      const timing = { delay: after + index * 40, duration: PAY_MS, easing: 'ease' }
      // Halving the index gives two chips in a row the same denomination. The delay uses the whole
      // index, so the second batch carries on where the first stopped.
      stage.fly(makeChip(getChipDenomination(Math.floor(index / 2))), chips, timing)
    }
  }

  function tellWin({ seatNumber, amount }: Share, after: number) {
    const seat = at(seatSpot(seatNumber))
    const glow = [
      { opacity: 0, transform: `${seat} scale(0)` },
      { opacity: 0.6, transform: `${seat} scale(1)` },
      { opacity: 0, transform: `${seat} scale(1.5)` },
    ]
    // Glow and amount begin while the chips are still on their way, which takes them `PAY_MS`.
    stage.fly(make(classes.glow), glow, { delay: after + 600, duration: 600 })
    // Where his bet was: the cards that have won are looked at.
    const beside = at(betSpot(seatNumber))
    const won = [
      { opacity: 0, transform: `${beside} ${by(0, 12)} scale(0.8)` },
      { opacity: 1, transform: `${beside} ${by(0, 4)}`, offset: 0.15 },
      { opacity: 1, transform: beside, offset: 0.8 },
      { opacity: 0, transform: `${beside} ${by(0, -6)}` },
    ]
    stage.fly(make(classes.won, `+${formatNumber(amount)}`), won, { delay: after + 500, duration: 1400 })
  }

  function celebrate(seatNumber: number, after: number) {
    const seat = at(seatSpot(seatNumber))
    for (let piece = 0; piece < CONFETTI; piece++) {
      // Up to 130 units to either side, 90 to 220 up, and as much as two and a half turns. Each
      // piece rises quickly, then falls to 40 units below the seat.
      const [right, up, turn] = [Math.random() * 260 - 130, 90 + Math.random() * 130, Math.random() * 900]
      const way = [
        { transform: `${seat} scale(0)`, easing: 'ease-out' },
        {
          transform: `${seat} ${by(right * 0.6, -up)} rotate(${turn * 0.6}deg)`,
          offset: 0.35,
          easing: 'ease-in',
        },
        { transform: `${seat} ${by(right, 40)} rotate(${turn}deg) scale(0)` },
      ]
      const paper = make(classes.confetti)
      paper.style.background = `hsl(${piece * 47} 90% 60%)`
      stage.fly(paper, way, { delay: after + PAY_MS * 0.7, duration: 1300 + Math.random() * 500 })
    }
  }

  const bets = scenes.flatMap((scene) => (scene.kind === 'collect' ? scene.bets : []))
  // The moment when the last bet is in the pot: three bets give 500 + 2 × 80 = 660 ms. Without
  // bets it is 0 and the pot goes out at once.
  const after = bets.length && COLLECT_MS + STAGGER_MS * (bets.length - 1)

  for (const scene of scenes) {
    if (scene.kind === 'deal') deal()
    if (scene.kind === 'street') street(scene)
    if (scene.kind === 'turn-over') for (const slot of scene.slots) turnOver(boardCard(slot))
    if (scene.kind === 'collect') collect(scene)
    if (scene.kind === 'reveal')
      for (const seat of scene.seats)
        for (const card of table.querySelectorAll(`[data-seat="${seat}"] [data-lands]`))
          stage.move(card, [{ transform: 'scaleX(0)' }, {}], { duration: TURN_MS, easing: GLIDE })
    if (scene.kind === 'pay') {
      const { shares } = scene
      // One task runs per frame. The first chips of each winner are queued before anybody's second
      // batch, so that winners are paid side by side and not one after the other.
      stage.inTurn(
        ...shares.map((share) => () => payChips(share, after, 0)),
        ...shares.map((share) => () => payChips(share, after, CHIPS_AT_ONCE)),
        ...shares.map((share) => () => tellWin(share, after)),
      )
      // A `heroSeat` of null equals no seat number, so `Number` never gets to turn it into seat 0.
      if (shares.some(({ seatNumber }) => seatNumber === heroSeat))
        stage.inTurn(() => celebrate(Number(heroSeat), after))
    }
  }
}
