import type { QueryKey } from '@tanstack/react-query'
import { useEffect, useState, useSyncExternalStore } from 'react'
import { useWrite } from '@/core/writing/use-write.ts'
import { failureText, isRefusal, Refused } from '@/core/writing/write.ts'
import { type BotLog, createBotLog } from './bot-log.ts'
import { createBotRuntime } from './bot-runtime.ts'
import type { BotTexts } from './bot-texts.ts'

/** The bots of one manager with its log. They end with its screen. */
export function useBots(texts: BotTexts, opening: string) {
  const [{ log, runtime }] = useState(() => {
    const log = createBotLog()
    log.addBotLogEntry('info', opening)
    return { log, runtime: createBotRuntime(texts, log) }
  })
  useEffect(() => runtime.disconnectAllBots, [runtime])
  return { log, runtime, view: useSyncExternalStore(runtime.subscribe, runtime.read) }
}

export type Bots = ReturnType<typeof useBots>

/** What a manager's buttons do, one thing at a time; what goes wrong stands in its log, too. */
export const useBotWork = ({ addBotLogEntry }: BotLog, reloads: readonly QueryKey[]) =>
  useWrite(
    async (failed: string, work: () => Promise<string | undefined>) => {
      try {
        return await work()
      } catch (error) {
        addBotLogEntry('error', failed, error)
        throw isRefusal(error) ? error : new Refused(`${failed}: ${failureText(error)}`)
      }
    },
    { done: (notice) => notice, reloads },
  )

/** What can't be read stands in the log, too. */
export function useToldFailure({ addBotLogEntry }: BotLog, text: string, error: unknown) {
  useEffect(() => {
    if (error) addBotLogEntry('error', text, error)
  }, [addBotLogEntry, text, error])
}

export const BOTS = ['бот', 'бота', 'ботов'] as const
