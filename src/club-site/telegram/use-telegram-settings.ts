import { useState } from 'react'
import { updateClub } from '@/club/update-club.ts'
import { backendClient } from '@/core/backend/backend-client.ts'
import { callFunction } from '@/core/backend/call-function.ts'
import type { Tables } from '@/core/backend/database.types.ts'
import { useSubmitForm } from '@/core/forms/use-submit-form.ts'
import { useLiveQuery } from '@/core/reading/use-live-query.ts'
import { USER_CLUB_KEY } from '@/core/session/club-role.ts'
import { BOT_KEY } from '@/core/site/use-bot.ts'
import { useWrite } from '@/core/writing/use-write.ts'
import { Refused, unwrap } from '@/core/writing/write.ts'
import { HOUSE_COLOUR } from '@/ui/colour.ts'
import { toast } from '@/ui/toast.ts'
import { isBotToken, readChannel, tellRefusal } from './credentials.ts'

export type Club = Tables<'clans'>

const botKey = (clubId: string) => ['club', clubId, 'telegram']

/** What the staff may know of the club's bot: that there is a token, and its last four characters. */
export const useClubBot = (clubId: string) =>
  useLiveQuery({
    queryKey: botKey(clubId),
    queryFn: () =>
      unwrap(
        backendClient
          .from('club_telegram')
          .select('telegram_channel_id, token_stored, token_last_four')
          .eq('clan_id', clubId)
          .maybeSingle(),
      ),
    follows: `club:${clubId}:record`,
  })

export type ClubBot = ReturnType<typeof useClubBot>['data']

/** Opens the club's mini app, wherever it is pressed. */
export const ownMiniApp = (clubId: string) => `${location.origin}/t/${clubId}`

const CLUB_FIELDS = [
  'mini_app_url',
  'primary_color',
  'secondary_color',
  'auto_post_registrations',
  'auto_post_results',
] as const

/** All steps are one form: whichever is saved, what was typed in the others is stored, too. */
export function useTelegramForm(club: Club, bot: ClubBot) {
  const defaults = {
    mini_app_url: ownMiniApp(club.id),
    primary_color: HOUSE_COLOUR,
    secondary_color: '#000000',
  }
  return useSubmitForm({
    defaults,
    secrets: ['token'],
    stored: {
      token: '',
      channel: bot?.telegram_channel_id ?? '',
      mini_app_url: club.mini_app_url || defaults.mini_app_url,
      primary_color: club.primary_color || defaults.primary_color,
      secondary_color: club.secondary_color || defaults.secondary_color,
      auto_post_registrations: club.auto_post_registrations,
      auto_post_results: club.auto_post_results,
    },
    async submit(changes, values) {
      const token = changes.token?.trim() ?? ''
      const channel = 'channel' in changes ? readChannel(values.channel) : values.channel
      // Said above whichever step is open: the field may stand in another.
      if (token && !isBotToken(token))
        throw new Refused('Это не токен бота. @BotFather присылает его в виде 123456789:ABCdef…')
      if (channel === undefined)
        throw new Refused('Укажите имя канала (@yourchannel) или его номер (-1001234567890)')
      const isBotChanged = 'token' in changes || 'channel' in changes || 'mini_app_url' in changes
      const answer = isBotChanged
        ? await callFunction<{ warning?: string }>('save-club-telegram', {
            clan_id: club.id,
            telegram_bot_token: token,
            telegram_channel_id: channel,
            mini_app_url: changes.mini_app_url,
          })
        : undefined
      const fields = CLUB_FIELDS.filter((field) => field in changes)
      if (fields.length)
        await updateClub(club.id, {
          ...Object.fromEntries(fields.map((field) => [field, values[field]])),
          ...('mini_app_url' in changes && { mini_app_url: values.mini_app_url.trim() || null }),
        })
      return answer?.warning ?? ''
    },
    reloads: [USER_CLUB_KEY, botKey(club.id), BOT_KEY],
    done: (warning) => ['✅ Настройки сохранены', warning],
    failed: 'Не удалось сохранить настройки',
  })
}

export type TelegramForm = ReturnType<typeof useTelegramForm>

interface BotAnswer {
  ok: boolean
  description?: string
}

export interface Activation {
  hasWorked: boolean
  text: string
}

/** Hangs the mini app at the bot's menu button; how it ended stays on the page, too. */
export function useMiniAppActivation(clubId: string) {
  const [ended, setEnded] = useState<Activation | null>(null)
  const [activate, isActivating] = useWrite(
    async (url: string) => {
      const { ok, description = 'Ошибка конфигурации' } = await callFunction<BotAnswer>(
        'set-club-bot-menu-button',
        {
          clan_id: clubId,
          menu_button: { type: 'web_app', text: '🎰 Открыть', web_app: { url } },
        },
      )
      if (!ok) throw new Refused(tellRefusal(description))
      setEnded({ hasWorked: true, text: 'Mini App подключен к боту!' })
      return true
    },
    {
      reloads: [USER_CLUB_KEY],
      done: '✅ Mini App активирован!',
      failed: 'Ошибка конфигурации',
      showFailure(text) {
        setEnded(text === null ? null : { hasWorked: false, text })
        if (text) toast.error('Ошибка', text)
      },
    },
  )
  return { ended, activate, isActivating }
}

export type MiniAppActivation = ReturnType<typeof useMiniAppActivation>
