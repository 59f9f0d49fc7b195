import { setTimeout as pause } from 'node:timers/promises'
import { RealtimeClient } from '@supabase/realtime-js'
import { WebSocket } from 'ws'
import { channelOf } from '../../../src/core/reading/feeds.ts'
import { TIMER_BROADCAST_PREFIX } from '../../../src/tournament/clock/engine/messages.ts'
import { LINE } from './asking.ts'
import type { Hall } from './hall.ts'

class HallSocket extends WebSocket {
  constructor(address: string, protocols?: string | string[]) {
    super(address, protocols, { headers: LINE })
  }
}

interface Wish {
  tournament: string
  token?: string
  /** What it follows beside the tournament. */
  subjects?: string[]
  /** Is called for each change, with the part that has changed, such as `entries`, and its rows. */
  changed?(part: string, ids: string[] | null): void
}

const GATHER_MS = 50

/** What is wanted several times in a moment is done once, and begins anew only when it has ended. */
export function gather(ms: number, work: () => Promise<unknown>) {
  let isWanted = false
  let isWorking = false
  return async () => {
    isWanted = true
    if (isWorking) return
    isWorking = true
    while (isWanted) {
      await pause(ms)
      isWanted = false
      await work()
    }
    isWorking = false
  }
}

export type Screen = ReturnType<typeof openScreen>

/** A phone, a director's laptop or a screen on the wall: it follows what the application follows there. */
export function openScreen(hall: Hall, { tournament, token, subjects = [], changed }: Wish) {
  const ask = hall.askAs(token)
  const client = new RealtimeClient(`${hall.url.replace('http', 'ws')}/realtime/v1`, {
    params: { apikey: hall.anonKey },
    accessToken: async () => token ?? hall.anonKey,
    transport: HallSocket as never,
  })
  const channels = new Map(
    [`tournament:${tournament}:record`, 'tournaments:published', 'page:footer:content', ...subjects].map(
      (subject) => {
        const { name, feeds } = channelOf(subject)
        return [name, feeds]
      },
    ),
  )
  const live = new Set<string>()
  let status = ''
  let waiting: { status: string; seen: () => void }[] = []

  const readRecord = gather(GATHER_MS, async () => {
    const rows = await ask<{ status: string }[]>(`tournaments?select=*&id=eq.${tournament}`)
    status = rows?.[0]?.status ?? status
    for (const one of waiting) if (one.status === status) one.seen()
    waiting = waiting.filter((one) => one.status !== status)
  })

  function hear({ new: row }: { new: { subject?: string; ids?: string[] | null } }) {
    const part = row.subject?.split(':')[2] ?? ''
    if (part === 'clock' || part === 'record') readRecord()
    changed?.(part, row.ids ?? null)
  }

  for (const [name, feeds] of channels) {
    const channel = client.channel(name)
    for (const feed of feeds)
      channel.on('postgres_changes' as never, { schema: 'public', ...feed } as never, hear as never)
    channel.on('system', {}, ({ status }) => status === 'ok' && live.add(name))
    channel.subscribe((state, error) => {
      if (state === 'SUBSCRIBED') return
      live.delete(name)
      if (state !== 'CLOSED') hall.note(`live channel: ${error?.message ?? state}`)
    })
  }
  const clock = client.channel(TIMER_BROADCAST_PREFIX + tournament, { config: { private: true } })
  clock.on('broadcast', { event: 'timer_state' }, () => {}).subscribe()

  return {
    tournament,
    ask,
    isLive: () => live.size === channels.size,
    /** Ends as soon as it shows this status. */
    shows: (wanted: string) =>
      new Promise<void>((seen) => {
        if (status === wanted) seen()
        else waiting.push({ status: wanted, seen })
      }),
    /** As the device that runs the clock does, once a second. */
    tellClock(payload: object) {
      if (clock.state === 'joined') clock.send({ type: 'broadcast', event: 'timer_state', payload })
    },
    close: () => client.disconnect(),
  }
}
