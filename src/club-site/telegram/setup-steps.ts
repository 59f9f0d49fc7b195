import { HOUSE_COLOUR } from '@/ui/theme/colour.ts'
import type { Club, ClubBot } from './use-telegram-settings.ts'

/** What connects a club to Telegram, in the order in which it is done. */
export const TELEGRAM_SETUP_STEPS = [
  { id: 'bot', name: 'Создание бота' },
  { id: 'channel', name: 'Канал' },
  { id: 'branding', name: 'Брендинг' },
  { id: 'miniapp', name: 'Mini App' },
  { id: 'verify', name: 'Проверка' },
] as const

export type SetupStep = (typeof TELEGRAM_SETUP_STEPS)[number]['id']

const isBranded = ({ logo_url, primary_color }: Club) =>
  Boolean(logo_url) || (primary_color || HOUSE_COLOUR).toLowerCase() !== HOUSE_COLOUR

/** What is stored counts, not what has been typed. */
export function doneSteps(club: Club, bot: ClubBot): Record<SetupStep, boolean> {
  const hasBot = Boolean(bot?.token_stored)
  const hasChannel = Boolean(bot?.telegram_channel_id)
  return {
    bot: hasBot,
    channel: hasChannel,
    branding: isBranded(club),
    miniapp: club.mini_app_enabled,
    verify: hasBot && hasChannel && club.mini_app_enabled,
  }
}
