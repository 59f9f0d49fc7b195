/*
 * Keeps a map of bots by player id and plays each over its own connection. connectBots or
 * connectBot opens a line, whose frames go through readBotMessage to handleBotMessage, which
 * updates the bot's memory. A turn of its own starts a timer, and act then sends what playTurn
 * decides. Changes reach the screen through publish, which renews the view a little later and
 * calls the listeners.
 */
import { pause } from '@/core/pause.ts'
import { getPlayStyleLabel, getPositionFromSeat } from '../../bots/bot-strategy.ts'
import { classifyPreflopHand } from '../../bots/card-strength.ts'
import { type Connection, createConnection } from '../../client/connection.ts'
import * as ownLine from '../../client/line.ts'
import { CLOSED_FOR_GOOD } from '../../protocol.ts'
import type { BotLog } from './bot-log.ts'
import { readBotMessage, type ToldTurn } from './bot-message.ts'
import type { BotTexts } from './bot-texts.ts'
import { type BotMemory, playTurn } from './bot-turn.ts'

/** Whom a bot is to play, and where. */
interface BotSeat {
  playerId: string
  playerName: string
  tableId: string
  seatNumber: number
  /** How many sit there. */
  players: number
}

interface BotConnection extends BotSeat, BotMemory {
  ws: Connection
  connected: boolean
  isMyTurn: boolean
  /** Calls off the action that it is thinking about. */
  forget(): void
}

export interface BotView {
  /**
   * True from connectBots until disconnectAllBots, whether or not a bot is connected at the
   * moment.
   */
  isActive: boolean
  /** Those that are at their table right now. */
  connected: ReadonlySet<string>
  /** Whose turn it is. */
  acting: ReadonlySet<string>
  hands: number
}

const CONNECT_EVERY_MS = 100
const GATHER_MS = 100
/** The connection ended without a word. */
const BROKEN = 1006

/** Plays for bots, each over a connection of its own, as long as its manager is open. */
export function createBotRuntime(texts: BotTexts, { addBotLogEntry }: BotLog, line = ownLine) {
  const bots = new Map<string, BotConnection>()
  // A set, because several bots at one table hear of the same hand.
  const hands = new Set<string | symbol>()
  const listeners = new Set<() => void>()
  let speed = 1000
  /** Another object each time the bots are switched on; null while they are off. */
  let shift: object | null = null
  let isTelling = false
  let view: BotView = { isActive: false, connected: new Set(), acting: new Set(), hands: 0 }

  function publish() {
    // Calls made while a timer is pending fold into it. Nothing is lost, since the view is built
    // when the timer fires, from the state at that time.
    if (isTelling) return
    isTelling = true
    setTimeout(() => {
      isTelling = false
      const idsOf = (isMeant: (bot: BotConnection) => boolean) =>
        new Set([...bots.values()].filter(isMeant).map(({ playerId }) => playerId))
      // A new object for each change; between changes read returns the same one, so it can be
      // compared by identity.
      view = {
        isActive: shift !== null,
        connected: idsOf(({ connected }) => connected),
        acting: idsOf(({ isMyTurn }) => isMyTurn),
        hands: hands.size,
      }
      for (const listener of listeners) listener()
    }, GATHER_MS)
  }

  function openLine(bot: Omit<BotConnection, 'ws'>): Connection {
    const { playerId, playerName: name, tableId } = bot
    const address = line.addressOf(tableId, playerId)
    const ws = createConnection({
      clock: line.clock,
      readToken: line.readToken,
      address,
      place: { tableId, playerId },
      greeting: { type: 'subscribe' },
      // Looks the bot up by id for each frame, so frames that come after its removal are dropped.
      onMessage: (message) => handleBotMessage(playerId, message),
      onLost(code, reason) {
        // Without this the action being thought about would still fire after the loss. The turn
        // has to be told again on the new connection.
        bot.forget()
        Object.assign(bot, { connected: false, isMyTurn: false })
        if (code === BROKEN) addBotLogEntry('error', `WebSocket ошибка ${name}`)
        addBotLogEntry('ws', texts.closed(name, code, reason))
        publish()
      },
      onStatus(status) {
        if (status === 'connecting') addBotLogEntry('ws', texts.connecting(name, address))
        // Closed for good: the player has left, or another window plays for him.
        if (status === 'disconnected') bots.delete(playerId)
        if (status !== 'connected') return
        bot.connected = true
        addBotLogEntry('ws', `✅ ${name} подключен`)
        publish()
      },
    })
    return ws
  }

  function connectBot(seat: BotSeat) {
    // At least 30 and below 80, drawn anew whenever a bot is connected.
    const aggression = 30 + 50 * Math.random()
    // openLine needs the bot before there is a connection to put in it. The connection is then
    // added to this same object, so that the callbacks and the map share one state.
    const bot = {
      ...seat,
      connected: false,
      isMyTurn: false,
      holeCards: [],
      currentBet: 0,
      stack: 0,
      aggression,
      position: getPositionFromSeat(seat.seatNumber, 0, seat.players),
      // Does nothing until a turn replaces it, so it can be called without a check.
      forget() {},
    }
    const ws = openLine(bot)
    // The bot must be in the map before connecting, or its first frames would find nobody.
    bots.set(seat.playerId, Object.assign(bot, { ws }))
    ws.connect()
    const style = `${getPlayStyleLabel(aggression)} (агрессия: ${Math.round(aggression)}%)`
    addBotLogEntry('bot', `${seat.playerName} - ${style}`)
  }

  function act(bot: BotConnection, turn: ToldTurn) {
    const { message, line } = playTurn(bot, turn, texts)
    // If the action couldn't be sent, the bot stays on turn and the log doesn't claim a deed.
    if (!bot.ws.send(message)) return
    bot.isMyTurn = false
    addBotLogEntry('bot', line)
    publish()
  }

  function handleBotMessage(playerId: string, frame: Record<string, unknown>) {
    const bot = bots.get(playerId)
    const message = readBotMessage(frame)
    if (!bot || !message) return
    const { playerName: name } = bot
    switch (message.type) {
      case 'game_state': {
        const { players, dealerSeat, myCards } = message.data
        const me = players.find(({ id }) => id === playerId)
        // Comes before the position is worked out, which needs the new seat. A bot missing from
        // the list keeps its old stack and seat.
        if (me) Object.assign(bot, { stack: me.stack, seatNumber: me.seatNumber })
        // Empty seats between the players don't count.
        const place = (seat: number) => players.filter(({ seatNumber }) => seatNumber < seat).length
        // Seats become ranks among the seated: with players in seats 1, 4 and 7, the dealer in 4
        // and the bot in 7, the ranks are 1 and 2 of 3. Without a dealer the old position stays.
        if (dealerSeat !== undefined)
          bot.position = getPositionFromSeat(place(bot.seatNumber), place(dealerSeat), players.length || 6)
        bot.holeCards = myCards
        return
      }
      case 'hand_start':
        bot.holeCards = []
        // Each Symbol is unique, so a hand without an id counts once for every bot that hears of
        // it.
        hands.add(message.data.handId ?? Symbol())
        addBotLogEntry('bot', `🃏 Новая раздача - ${name} на позиции ${bot.position}`)
        return publish()
      case 'hole_cards': {
        const { cards } = message.data
        const { category, strength } = classifyPreflopHand(cards)
        bot.holeCards = cards
        return addBotLogEntry('bot', `${name}: ${cards.join(' ')} [${category}, сила: ${strength}]`)
      }
      case 'turn_update': {
        const turn = message.data
        // Any news of a turn makes the planned action stale, also when it is now someone else's
        // turn. A repeated message restarts the wait instead of causing a second action.
        bot.forget()
        bot.isMyTurn = turn.currentPlayerSeat === bot.seatNumber
        bot.currentBet = turn.currentBet
        // after returns the function that stops its timer, and forget keeps it. The speed is taken
        // now, so a later change leaves this wait as it is.
        if (bot.isMyTurn) bot.forget = line.clock.after(speed, () => act(bot, turn))
        return publish()
      }
      case 'hand_complete': {
        const { winners } = message.data
        const own = winners.find((winner) => winner.playerId === playerId)
        if (own) addBotLogEntry('success', texts.won(name, own.amount))
        const names = winners.map((winner) => winner.playerName).join(', ')
        return addBotLogEntry('info', `Рука завершена. Победители: ${names}`)
      }
      case 'player_moved':
        // The frame may be about another player at the table.
        if (message.data.playerId !== playerId) return
        bot.forget()
        bot.ws.close()
        // The new table must be set before openLine, which reads the address and place from the
        // bot. Memory such as aggression goes along, as the object stays the same.
        Object.assign(bot, {
          tableId: message.data.newTableId,
          seatNumber: message.data.newSeat,
          connected: false,
        })
        bot.ws = openLine(bot)
        return bot.ws.connect()
      case 'player_eliminated':
        if (message.data.playerId !== playerId) return
        addBotLogEntry('warning', `💀 ${name} выбыл из турнира`)
        return disconnectBot(playerId)
      case 'error':
        return addBotLogEntry('error', `Ошибка ${name}: ${message.data.message}`)
    }
  }

  function close(bot: BotConnection) {
    bot.forget()
    bot.ws.close()
    // disconnectAllBots calls this while walking through the map, which a Map allows.
    bots.delete(bot.playerId)
    publish()
  }

  function disconnectBot(playerId: string) {
    const bot = bots.get(playerId)
    if (!bot) return
    close(bot)
    addBotLogEntry('ws', texts.closed(bot.playerName, CLOSED_FOR_GOOD, ''))
  }

  return {
    /** Plays for all of them from now on, one after the other. */
    async connectBots(seats: readonly BotSeat[]) {
      // Serves as a token: a later call or a switch-off puts something else into shift, and this
      // loop stops before its next bot.
      const own = {}
      shift = own
      publish()
      for (const seat of seats) {
        if (shift !== own) return
        // Bots already in the map are left alone, so calling again adds just the missing ones.
        if (!bots.has(seat.playerId)) connectBot(seat)
        await pause(CONNECT_EVERY_MS)
      }
    },
    connectBot,
    disconnectBot,
    disconnectAllBots() {
      addBotLogEntry('action', 'Отключение всех ботов...')
      // Comes first so that a connectBots still under way stops and doesn't open further lines.
      shift = null
      for (const bot of bots.values()) close(bot)
      publish()
      addBotLogEntry('info', 'Все боты отключены')
    },
    /** How long a bot thinks, from its next turn on. */
    setSpeed(ms: number) {
      speed = ms
    },
    read: () => view,
    subscribe(listener: () => void) {
      listeners.add(listener)
      return () => listeners.delete(listener)
    },
  }
}
