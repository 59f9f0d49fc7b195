/*
 * Reads and changes the state of the platform's bot through one backend function, which tells the
 * two requests apart by their body. The status query and the write share `BOT_KEY`, which is how a
 * configuration names the status as what to reload.
 */
import { useQuery } from '@tanstack/react-query'
import { useState } from 'react'
import { callFunction } from '@/core/backend/call-function.ts'
import { useWrite } from '@/core/writing/use-write.ts'
import { Refused } from '@/core/writing/write.ts'

const FUNCTION = 'configure-telegram-bot'
const BOT_KEY = ['platform bot']

interface BotStatus {
  bot?: { username?: string }
  webhook?: { url?: string; last_error_message?: string; pending_update_count?: number }
}

/** How the platform's own bot stands with Telegram. */
export const usePlatformBot = () =>
  useQuery({
    queryKey: BOT_KEY,
    queryFn: () => callFunction<BotStatus>(FUNCTION, { action: 'check' }),
    retry: false,
  })

interface Configured {
  success: boolean
  message?: string
  bot_username?: string
  instructions?: string[]
}

/** Gives the platform's bot its webhook, its menu button and its commands. */
export function useBotConfiguration() {
  const [failure, setFailure] = useState<string | null>(null)
  const [answer, setAnswer] = useState<Configured>()
  const [configure, isConfiguring] = useWrite(
    async (address: string) => {
      // The last success goes first, so it can't be taken for the outcome of this run.
      setAnswer(undefined)
      const answer = await callFunction<Configured>(FUNCTION, { web_app_url: address })
      // A reply may arrive and still say no. Throwing turns it into a failure like any other and
      // keeps it out of `answer`.
      if (!answer.success) throw new Refused('Failed to configure Telegram bot')
      setAnswer(answer)
      return answer
    },
    { reloads: [BOT_KEY], failed: 'Failed to configure Telegram bot', showFailure: setFailure },
  )
  return { configure, isConfiguring, failure, answer }
}
