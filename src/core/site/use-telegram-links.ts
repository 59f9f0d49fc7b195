import { safeLink } from '@/ui/text/safe-link.ts'
import { TELEGRAM_COMMUNITY } from './settings.ts'
import { useBot } from './use-bot.ts'

/** Where the platform's people are reached: its bot, and those who talk to each other; nothing where there is none. */
export function useTelegramLinks() {
  const { data } = useBot(null)
  return {
    bot: data?.username ? `https://t.me/${data.username}` : undefined,
    community: safeLink(TELEGRAM_COMMUNITY),
  }
}
