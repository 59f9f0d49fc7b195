import { formatNumber } from '@/ui/format.ts'
import { stackPicture } from '../chips/chip-picture.ts'
import { getChipColorByBB, getChipDenomination } from '../chips/chips.ts'
import { CENTRE, POT, type Spot, wayTo } from '../spots.ts'
import classes from './Stage.module.css'
import type { Scene } from './scenes.ts'

/** Where things are while a scene is played. */
export interface Layout {
  /** In the order in which they get cards. */
  dealOrder: readonly number[]
  seatSpot: (seatNumber: number) => Spot
  betSpot: (seatNumber: number) => Spot
  bigBlind: number
  /** Whose win is celebrated. */
  heroSeat: number | null
}

interface Timing {
  delay?: number
  duration: number
  easing?: string
}

const GLIDE = 'cubic-bezier(0.25, 0.46, 0.45, 0.94)'
const SLIDE = 'cubic-bezier(0.4, 0, 0.2, 1)'
const SPRING = 'cubic-bezier(0.3, 1.4, 0.6, 1)'

const COLLECT_MS = 500
const STAGGER_MS = 80
const PAY_MS = 1000
const CONFETTI = 24

/**
 * Plays scenes on a table that already shows how they end: each piece comes from where it was, so that whatever is
 * broken off leaves nothing behind. Only places and strengths change, which the browser moves by itself.
 */
export function createStage(table: HTMLElement, flights: HTMLElement) {
  const running = new Set<Animation>()
  let pace = 1

  function move(element: Element | null, keyframes: Keyframe[], timing: Timing) {
    const animation = element?.animate(keyframes, { fill: 'backwards', ...timing })
    if (!animation) return
    animation.playbackRate = pace
    running.add(animation)
    animation.onfinish = () => running.delete(animation)
  }

  /** Something that is only there while it flies. */
  function fly(element: HTMLElement, from: Spot, keyframes: Keyframe[], timing: Timing) {
    element.style.left = `calc(${from.x}% + ${from.right} * var(--u))`
    element.style.top = `calc(${from.y}% + ${from.down} * var(--u))`
    flights.append(element)
    const animation = element.animate(keyframes, { fill: 'both', ...timing })
    animation.playbackRate = pace
    running.add(animation)
    animation.onfinish = () => {
      running.delete(animation)
      element.remove()
    }
  }

  const make = (name: string | undefined, text = '') => {
    const element = document.createElement('span')
    element.className = name ?? ''
    element.textContent = text
    return element
  }

  function chip(blinds: number) {
    const picture = document.createElement('img')
    picture.className = classes.chip ?? ''
    picture.src = stackPicture(getChipColorByBB(blinds), 1)
    picture.alt = ''
    return picture
  }

  const turnOver = (card: Element | null, delay: number) => {
    move(card, [{ transform: 'none' }, { transform: 'scaleX(0)' }, { transform: 'none' }], {
      delay,
      duration: 300,
    })
    move(
      card?.querySelector('[data-cover]') ?? null,
      [{ opacity: 1 }, { opacity: 1, offset: 0.5 }, { opacity: 0, offset: 0.5 }, { opacity: 0 }],
      { delay, duration: 300 },
    )
  }

  const boardCard = (slot: number) => table.querySelector(`[data-board="${slot}"]`)

  function deal({ dealOrder, seatSpot }: Layout) {
    dealOrder.forEach((seat, order) => {
      const way = wayTo(seatSpot(seat), CENTRE)
      table.querySelectorAll(`[data-seat="${seat}"] [data-card]`).forEach((card, index) => {
        const delay = 100 + order * 45 + index * 60
        const from = { opacity: 0, transform: `${way} rotate(-120deg) scale(0.4)` }
        move(card, [from, { opacity: 1, offset: 0.3 }, { opacity: 1, transform: 'none' }], {
          delay,
          duration: 350,
          easing: GLIDE,
        })
        turnOver(card.querySelector('[data-turns]'), delay + 200)
      })
    })
  }

  function burn(phase: string) {
    const way = phase === 'turn' ? -120 : 120
    const turn = phase === 'flop' ? -15 : phase === 'turn' ? 10 : -10
    fly(
      make(classes.burnt),
      CENTRE,
      [
        { opacity: 1, transform: 'scale(0.9)' },
        {
          opacity: 0,
          transform: `translate(calc(${way} * var(--u)), calc(-40 * var(--u))) rotate(${turn}deg) scale(0.7)`,
        },
      ],
      { duration: 200, easing: SLIDE },
    )
  }

  function street({ phase, slots, preDealDelay, dealDelay }: Extract<Scene, { kind: 'street' }>) {
    burn(phase)
    slots.forEach((slot, index) => {
      const delay = preDealDelay + index * dealDelay
      const [right, turn] = phase === 'flop' ? [-150 - 20 * index, -10 + 3 * index] : [100, 15]
      const from = `translate(calc(${right} * var(--u)), calc(-60 * var(--u))) rotate(${turn}deg) scale(0.6)`
      const card = boardCard(slot)
      move(
        card,
        [
          { opacity: 0, transform: from },
          { opacity: 1, transform: 'none' },
        ],
        {
          delay,
          duration: 350,
          easing: GLIDE,
        },
      )
      turnOver(card?.querySelector('[data-turns]') ?? null, delay + 180)
    })
  }

  function collect({ bets }: Extract<Scene, { kind: 'collect' }>, { betSpot, bigBlind }: Layout) {
    bets.forEach(({ seatNumber, amount }, index) => {
      const from = betSpot(seatNumber)
      const end = wayTo(from, POT)
      fly(
        chip(amount / (bigBlind || 1)),
        from,
        [
          { opacity: 1, transform: 'none' },
          { opacity: 1, transform: `${end} scale(0.9)`, offset: 0.8 },
          { opacity: 0, transform: `${end} scale(0.6)` },
        ],
        { delay: index * STAGGER_MS, duration: COLLECT_MS, easing: SLIDE },
      )
    })
  }

  function pay({ shares }: Extract<Scene, { kind: 'pay' }>, { seatSpot, heroSeat }: Layout, after: number) {
    for (const { seatNumber, amount } of shares) {
      const seat = seatSpot(seatNumber)
      const way = wayTo(POT, seat)
      if (seatNumber === heroSeat) celebrate(seat, after + PAY_MS * 0.7)
      const chips = amount >= 500 ? 8 : 5
      for (let index = 0; index < chips; index++)
        fly(
          chip(getChipDenomination(Math.floor(index / 2))),
          POT,
          [
            { opacity: 1, transform: 'none' },
            { opacity: 1, transform: `${way} scale(1.05)`, offset: 0.75 },
            { opacity: 0, transform: `${way} scale(0.85)` },
          ],
          { delay: after + index * 40, duration: PAY_MS, easing: 'cubic-bezier(0.25, 0.1, 0.25, 1)' },
        )
      fly(
        make(classes.glow),
        seat,
        [
          { opacity: 0, transform: 'scale(0)' },
          { opacity: 0.6, transform: 'scale(1)' },
          { opacity: 0, transform: 'scale(1.5)' },
        ],
        { delay: after + 600, duration: 600 },
      )
      const above = (units: number) => `translateY(calc(${units} * var(--u)))`
      fly(
        make(classes.won, `+${formatNumber(amount)}`),
        seat,
        [
          { opacity: 0, transform: `${above(-20)} scale(0.8)` },
          { opacity: 1, transform: above(-62), offset: 0.15 },
          { opacity: 1, transform: above(-70), offset: 0.8 },
          { opacity: 0, transform: above(-80) },
        ],
        { delay: after + 500, duration: 1400 },
      )
    }
  }

  function celebrate(seat: Spot, delay: number) {
    for (let piece = 0; piece < CONFETTI; piece++) {
      const element = make(classes.confetti)
      element.style.background = `hsl(${piece * 47} 90% 60%)`
      const [right, up, turn] = [Math.random() * 260 - 130, 90 + Math.random() * 130, Math.random() * 900]
      const at = (share: number, down: number) =>
        `translate(calc(${right * share} * var(--u)), calc(${down} * var(--u))) rotate(${turn * share}deg)`
      fly(
        element,
        seat,
        [
          { opacity: 0, transform: 'none', easing: 'ease-out' },
          { opacity: 1, transform: at(0.6, -up), offset: 0.35, easing: 'ease-in' },
          { opacity: 0, transform: at(1, 40) },
        ],
        { delay, duration: 1300 + Math.random() * 500 },
      )
    }
  }

  function play(scene: Scene, layout: Layout, after: number) {
    if (scene.kind === 'deal') deal(layout)
    if (scene.kind === 'street') street(scene)
    if (scene.kind === 'turn-over')
      for (const slot of scene.slots) turnOver(boardCard(slot)?.querySelector('[data-turns]') ?? null, 0)
    if (scene.kind === 'collect') collect(scene, layout)
    if (scene.kind === 'pay') pay(scene, layout, after)
    if (scene.kind === 'reveal')
      for (const seat of scene.seats)
        for (const card of table.querySelectorAll(`[data-seat="${seat}"] [data-card]`))
          move(card, [{ transform: 'scale(0, 0.8)' }, { transform: 'none' }], {
            duration: 300,
            easing: SPRING,
          })
  }

  return {
    /** Whoever wants less motion, or doesn't look, finds everything where it belongs. */
    play(scenes: readonly Scene[], layout: Layout, isFast: boolean) {
      if (document.hidden || matchMedia('(prefers-reduced-motion: reduce)').matches) return
      pace = isFast ? 2 : 1
      const bets = scenes.flatMap((scene) => (scene.kind === 'collect' ? scene.bets : []))
      const after = bets.length && COLLECT_MS + STAGGER_MS * (bets.length - 1)
      for (const scene of scenes) play(scene, layout, after)
    },
    stop() {
      for (const animation of running) animation.cancel()
      running.clear()
      flights.replaceChildren()
    },
  }
}

export type Stage = ReturnType<typeof createStage>
