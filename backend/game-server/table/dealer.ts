import type { TableRecord } from '../records.ts'
import { isReady, noteDeal } from './dealing.ts'
import type { Client, Floor } from './floor.ts'
import type { Means } from './means.ts'
import { newHand } from './new-hand.ts'
import { createPlay } from './play-hand.ts'
import type { Seats } from './seats.ts'
import type { createTournamentNews } from './tournament-news.ts'
import { createVotes } from './votes.ts'

const VOID_PAUSE_MS = 3000
const FAILED = 'Раздача отменена из-за сбоя на сервере. Ставки вернулись к игрокам'

/** Deals one hand after the other, for as long as there are players. */
export function createDealer(
  floor: Floor,
  means: Means,
  seats: Seats,
  news: ReturnType<typeof createTournamentNews>,
) {
  const { records, clock, draw } = means
  const { scene, clients, planNothing, tellAll, notify } = floor
  const dealLater = (ms: number) => floor.plan(ms, deal, voidHand)
  const votes = createVotes(floor, clock, voidHand)
  const { begin, play, tellTurn, breakOffBroken } = createPlay(floor, means, seats, votes, {
    dealLater,
    voidHand,
  })
  /** Who wants to put in a straddle in the next hand. */
  const straddlers = new Set<string>()
  let sinceBombPot = 0
  /** The database let no hand begin though there are players: until something changes it won't. */
  let isHalted = false
  /** Nothing is waited for but the end of a break, which may come sooner. */
  let isResting = false
  /** The hand in which an earlier server was cut off. It counts as being played until the next one is opened. */
  const cutHand = scene.record.current_hand_id
  let isClosing = false

  const readySeats = () => scene.record.seats.filter((seat) => isReady(seat, scene.record))
  const hasCompany = () =>
    !!scene.record.tournament || floor.isSeen() || readySeats().some(({ isBot }) => !isBot)
  const canDeal = () => hasCompany() && readySeats().length > 1

  async function deal() {
    planNothing()
    isResting = false
    if (isClosing) return floor.stop()
    const isCutOpen = !!cutHand && scene.record.current_hand_id === cutHand
    if (!hasCompany() && !isCutOpen) {
      floor.clear()
      return seats.readAgain()
    }
    const { bomb_pot_enabled, bomb_pot_interval } = scene.record
    if (!bomb_pot_enabled || !canDeal() || ++sinceBombPot <= bomb_pot_interval) return open()
    sinceBombPot = 0
    floor.clear()
    tellAll((state) => ({ type: 'table_state', state }))
    const players = readySeats().map(({ playerId }) => playerId)
    votes.ask('bomb_pot', players, (isAccepted) => open(isAccepted ? players : []))
  }

  async function open(bombers: readonly string[] = []) {
    const record = await records.openHand(scene.record.id)
    if (!record) return seats.end()
    floor.clear()
    seats.take(record)
    if (!record.current_hand_id) return rest(record.tournament)
    isHalted = false
    news.endBreak()
    const [hand, dealt] = newHand(record.current_hand_id, record, { straddlers, bombers, draw })
    for (const seat of record.seats) {
      // What another table or server has noted about it may be over.
      const isHere = [...clients].some(({ playerId }) => playerId === seat.playerId) || undefined
      floor.changeSeat(seat, { notes: { ...noteDeal(seat, record, hand.setup, clock.now()), isHere } })
    }
    straddlers.clear()
    await begin(hand, dealt)
  }

  function rest(tournament: TableRecord['tournament']) {
    tellAll((state) => ({ type: 'table_state', state }))
    const until = tournament?.dealsAt ?? 0
    isResting = until > clock.now()
    isHalted = !isResting && canDeal()
    if (isResting && tournament?.status === 'break') news.announceBreak('break_started', until)
    else news.endBreak()
    if (isResting) dealLater(until - clock.now())
  }

  function voidHand(fault?: unknown, reason = FAILED) {
    const { record, hand } = scene
    if (fault) console.error(`[Game server] table ${record.id}, hand ${hand?.id}:`, fault, hand?.acts)
    if (hand) for (const client of clients) notify(client, reason)
    votes.forget()
    floor.clear()
    dealLater(VOID_PAUSE_MS)
  }

  return {
    votes,
    straddlers,
    play,
    tellTurn,
    breakOffBroken,
    /** What others at the table have been told already. */
    tellNews(client: Client) {
      votes.tell(client)
      news.tellBreak(client)
      const bombPot = scene.hand?.setup.bombPot
      if (bombPot) client.tell({ type: 'bomb_pot_triggered', ...bombPot })
    },
    /** Lets the next hand begin now, unless one is played or voted on. */
    dealNow: () => floor.enqueue(() => scene.hand || votes.isOpen() || deal(), voidHand),
    /** Lets a hand begin soon, if there can be one. */
    wake(hasChanged = false) {
      if (hasChanged) isHalted = false
      if (isHalted || scene.hand || isClosing || (floor.isWaiting() && !(hasChanged && isResting))) return
      if (hasChanged || canDeal()) dealLater(hasChanged ? 0 : scene.record.auto_start_delay_seconds * 1000)
    },
    /** Answers when the hand in play has ended. */
    close() {
      floor.enqueue(() => {
        isClosing = true
        if (!scene.hand) floor.stop()
      })
      return floor.untilStopped
    },
  }
}
