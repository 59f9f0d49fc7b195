import type { RealtimeChannel } from '@supabase/realtime-js'
import { answerTime, isOnline, look, onConnection } from '../backend/connection.ts'
import { startStopwatch } from '../device/clocks.ts'
import { createLogger } from '../logger.ts'
import { lineSilence, realtimeClient } from './realtime-client.ts'

const log = createLogger('Live')

/** How long the backend may take to answer over the line. */
const ANSWERS_WITHIN_MS = 2000
/** After such a silence it is asked where people go by what they hear; elsewhere the client asks now and then. */
const LONGEST_SILENCE_MS = 2000

let doubt: ReturnType<typeof setTimeout> | undefined
/** How long ago it was asked. */
let unanswered = startStopwatch()

/** Asks for a sign of life, and opens a new line where the one before is still unanswered. */
const ask = () => realtimeClient.sendHeartbeat()

/** A line whose other end is gone stays open, and silent. The backend itself may well be there. */
async function openAnew() {
  await look()
  if (!isOnline() || !realtimeClient.pendingHeartbeatRef) return
  const silence = Math.min(lineSilence(), unanswered())
  clearTimeout(doubt)
  // Where every answer takes long, a new line would be no better, and takes several of them to open.
  if (silence > Math.max(ANSWERS_WITHIN_MS, 2 * answerTime())) ask()
  else doubt = setTimeout(openAnew, ANSWERS_WITHIN_MS)
}
realtimeClient.onHeartbeat((status) => {
  clearTimeout(doubt)
  if (status !== 'sent') return
  unanswered = startStopwatch()
  doubt = setTimeout(openAnew, ANSWERS_WITHIN_MS)
})
onConnection((isOnline) => {
  if (realtimeClient.isConnected()) ask()
  else if (isOnline && realtimeClient.getChannels().length) realtimeClient.connect()
})

function askAfterSilence() {
  const isAsked = !realtimeClient.isConnected() || realtimeClient.pendingHeartbeatRef
  if (!document.hidden && !isAsked && lineSilence() > LONGEST_SILENCE_MS) ask()
}

interface ChannelUse {
  /** Who may listen and who may send is then up to the row rules on `realtime.messages`. */
  isPrivate?: boolean
  /** For changes of the database: they begin to flow a while after the channel was joined. */
  hearsChanges?: boolean
  /** People go by what comes over it: a line that has gone silent is replaced within seconds. */
  mustBeHeard?: boolean
  /** Says what the channel is to hear. */
  listen(channel: RealtimeChannel): void
  /** Messages are heard from now on; those before were not. Also after each loss. */
  joined?(): void
  /** The connection is gone; the client goes on trying. */
  lost?(): void
}

/** Until the backend has confirmed that a channel was left, the client would give the old one out again. */
const leaving = new Map<string, Promise<unknown>>()

/** Opens a channel of the backend, and opens it anew when the page is shown again and finds it closed. */
export function openChannel(name: string, use: ChannelUse) {
  const { isPrivate = false, hearsChanges, mustBeHeard, listen, joined, lost } = use
  let channel: RealtimeChannel | undefined
  let isWanted = true

  async function open() {
    await leaving.get(name)
    // A channel hears what its caller may see at the moment of joining, so the token comes first.
    await realtimeClient.setAuth()
    if (!isWanted) return
    const opened = realtimeClient.channel(name, { config: { private: isPrivate } })
    channel = opened
    listen(opened)
    const follow = (status: string, isWell: boolean) => {
      if (channel !== opened) return
      log.debug(`${name}: ${status}`)
      if (isWell) joined?.()
      else {
        look()
        lost?.()
      }
    }
    opened.on('system', {}, ({ extension, status, message }) => {
      if (hearsChanges && extension === 'postgres_changes') follow(message, status === 'ok')
    })
    opened.subscribe((status) => {
      const isJoined = status === 'SUBSCRIBED'
      if (!isJoined || !hearsChanges) follow(status, isJoined)
    })
  }

  function leave() {
    if (!channel) return
    const left = realtimeClient.removeChannel(channel).finally(() => {
      if (leaving.get(name) === left) leaving.delete(name)
    })
    leaving.set(name, left)
    channel = undefined
  }

  function reopenClosed() {
    if (document.visibilityState !== 'visible' || !channel || channel.state !== 'closed') return
    log.debug(`${name}: visibility restored, reconnecting`)
    leave()
    open()
  }

  open()
  const asking = mustBeHeard ? setInterval(askAfterSilence, LONGEST_SILENCE_MS / 2) : undefined
  document.addEventListener('visibilitychange', reopenClosed)
  return {
    /** Tells the others on the channel, at once or not at all. */
    send(event: string, payload: object) {
      const isHeard = channel?.state === 'joined' && realtimeClient.isConnected()
      if (isHeard) channel?.send({ type: 'broadcast', event, payload })
    },
    close() {
      isWanted = false
      clearInterval(asking)
      document.removeEventListener('visibilitychange', reopenClosed)
      leave()
    },
  }
}
