import { backendNow } from '@/core/backend/backend-time.ts'
import { randomId } from '@/core/random-id.ts'
import { saveFile } from '@/ui/copying/save-file.ts'

export type BotLogType = 'success' | 'error' | 'warning' | 'action' | 'ws' | 'bot' | 'info'

export interface BotLogEntry {
  id: string
  timestamp: Date
  type: BotLogType
  message: string
  /** An error, an event or a result. */
  details?: unknown
}

/** Bots write many lines: the screen is redrawn at most this often. */
const GATHER_MS = 100

/** Bots may play for days. More than this would in the end take the page's memory, and with it the whole log. */
const MOST_ENTRIES = 50_000

export type BotLog = ReturnType<typeof createBotLog>

/** What a manager and its bots have done since it was opened, the oldest first. */
export function createBotLog() {
  let entries: readonly BotLogEntry[] = []
  let fresh: BotLogEntry[] = []
  const listeners = new Set<() => void>()

  function show(next: readonly BotLogEntry[]) {
    entries = next
    fresh = []
    for (const listener of listeners) listener()
  }

  return {
    addBotLogEntry(type: BotLogType, message: string, details?: unknown) {
      fresh.push({ id: randomId(), timestamp: new Date(backendNow()), type, message, details })
      if (fresh.length === 1)
        setTimeout(() => fresh.length && show([...entries, ...fresh].slice(-MOST_ENTRIES)), GATHER_MS)
    },
    clear: () => show([]),
    read: () => entries,
    subscribe(listener: () => void) {
      listeners.add(listener)
      return () => listeners.delete(listener)
    },
  }
}

/** `JSON.stringify` leaves out an error's message. */
export function readDetails(details: unknown): string {
  if (typeof details !== 'object') return String(details)
  const { message } = details instanceof Error ? details : {}
  return JSON.stringify(message ? { message, ...details } : details, null, 2)
}

const formatBotLog = (entries: readonly BotLogEntry[]) =>
  entries
    .map(({ timestamp, type, message, details }) => {
      const line = `[${timestamp.toISOString()}] [${type.toUpperCase()}] ${message}`
      return details ? `${line}\n  ${readDetails(details)}` : line
    })
    .join('\n')

export const downloadBotLog = (entries: readonly BotLogEntry[], name: string) =>
  saveFile(`${name}_${backendNow()}.log`, formatBotLog(entries), 'text/plain')
