/*
 * Loads a club's bot record, saves the four setup forms and puts the mini app on the bot's menu
 * button. Bot settings go through a server function, the club's own columns through updateClub.
 * The channel and mini app forms can use both, bot first, so a rejected bot save stops before the
 * club is touched. The resulting types are exported for the components that receive these objects
 * as props.
 */
import { useState } from 'react'
import { updateClub } from '@/club/update-club.ts'
import { backendClient } from '@/core/backend/backend-client.ts'
import { callFunction } from '@/core/backend/call-function.ts'
import type { Tables } from '@/core/backend/database.types.ts'
import { keepPicture } from '@/core/files/kept-picture.ts'
import { useSubmitForm } from '@/core/forms/use-submit-form.ts'
import { useLiveQuery } from '@/core/reading/use-live-query.ts'
import { USER_CLUB_KEY } from '@/core/session/club-role.ts'
import { BOT_KEY } from '@/core/site/use-bot.ts'
import { useWrite } from '@/core/writing/use-write.ts'
import { Refused, unwrap } from '@/core/writing/write.ts'
import { toast } from '@/ui/feedback/toast.ts'
import { safeLink } from '@/ui/text/safe-link.ts'
import { HOUSE_COLOUR } from '@/ui/theme/colour.ts'
import { isBotToken, readChannel, tellRefusal } from './credentials.ts'

export type Club = Tables<'clans'>

const botKey = (clubId: string) => ['club', clubId, 'telegram']

/** What the staff may know of the club's bot: that there is a token, and its last four characters. */
export const useClubBot = (clubId: string) =>
  useLiveQuery({
    queryKey: botKey(clubId),
    // Selects the token's last characters and a flag, not the token itself. For a club without a
    // row maybeSingle gives null instead of an error.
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

/** Each step is a form of its own: what Telegram refuses in one stops no other. */
export function useTelegramForms(club: Club, bot: ClubBot) {
  const storedChannel = bot?.telegram_channel_id ?? ''
  const saveBot = async (change: {
    telegram_bot_token?: string
    telegram_channel_id?: string
    mini_app_url?: string
  }) => {
    const { warning } = await callFunction<{ warning?: string }>('save-club-telegram', {
      clan_id: club.id,
      ...change,
    })
    return { warning }
  }
  // Common to all four forms. The keys include the one that useClubBot reads under, so a saved
  // token or channel shows up in its result.
  const saving = {
    reloads: [USER_CLUB_KEY, botKey(club.id), BOT_KEY],
    // A pair of texts, the second being the server's warning or empty. Branding answers with an
    // empty object, so it has no warning.
    done: ({ warning }: { warning?: string }) => ['✅ Настройки сохранены', warning ?? ''] as const,
    failed: 'Не удалось сохранить настройки',
  }
  // Also the fallback for a club whose colours are null or empty. The house colour doesn't count
  // as branding in doneSteps, so saving this default without a logo leaves that step open.
  const colours = { primary_color: HOUSE_COLOUR, secondary_color: '#000000' }
  const address = { mini_app_url: ownMiniApp(club.id) }
  return {
    bot: useSubmitForm({
      ...saving,
      stored: { token: '' },
      afterwards: { token: '' },
      validate: {
        // Checks the trimmed token because submit sends it trimmed too; spaces pasted around it do
        // no harm.
        token: (token) =>
          isBotToken(token.trim())
            ? null
            : 'Это не токен бота. @BotFather присылает его в виде 123456789:ABCdef…',
      },
      submit: (_, { token }) => saveBot({ telegram_bot_token: token.trim() }),
    }),
    channel: useSubmitForm({
      ...saving,
      stored: {
        channel: storedChannel,
        auto_post_registrations: club.auto_post_registrations,
        auto_post_results: club.auto_post_results,
      },
      validate: {
        // Compares with undefined rather than testing truthiness: readChannel gives an empty text
        // for an empty field, which is allowed and means no channel.
        channel: (channel) =>
          readChannel(channel) === undefined
            ? 'Укажите имя канала (@yourchannel) или его номер (-1001234567890)'
            : null,
      },
      async submit({ channel, ...switches }) {
        const answer =
          channel === undefined ? {} : await saveBot({ telegram_channel_id: readChannel(channel) })
        // Without this check, saving the channel alone would also send the club an empty change.
        if (Object.keys(switches).length) await updateClub(club.id, switches)
        return answer
      },
    }),
    branding: useSubmitForm({
      ...saving,
      defaults: colours,
      stored: {
        logo_url: club.logo_url ?? '',
        primary_color: club.primary_color || colours.primary_color,
        secondary_color: club.secondary_color || colours.secondary_color,
      },
      validate: {
        // A file from the device has an address on this server.
        logo_url: (address) =>
          !address || /^(\/|data:)/.test(address) || safeLink(address) ? null : 'Адрес начинается с https://',
      },
      async submit({ logo_url, ...colours }) {
        // An undefined logo_url adds no key, so the stored logo stays as it is; an empty result is
        // written as null.
        const logo = logo_url === undefined ? {} : { logo_url: (await keepPicture(logo_url.trim())) || null }
        await updateClub(club.id, { ...colours, ...logo })
        return {}
      },
    }),
    miniapp: useSubmitForm({
      ...saving,
      defaults: address,
      stored: { mini_app_url: club.mini_app_url || address.mini_app_url },
      async submit(_, { mini_app_url }) {
        const page = mini_app_url.trim()
        const answer = await saveBot({ mini_app_url: page })
        // An emptied address is stored as null, and the form then falls back to the one from
        // ownMiniApp.
        await updateClub(club.id, { mini_app_url: page || null })
        return answer
      },
    }),
  }
}

export type TelegramForms = ReturnType<typeof useTelegramForms>

interface BotAnswer {
  ok: boolean
  description?: string
}

interface Activation {
  hasWorked: boolean
  text: string
}

/** Puts the mini app on the bot's menu button. `ended` keeps the outcome for the page. */
export function useMiniAppActivation(clubId: string) {
  const [ended, setEnded] = useState<Activation | null>(null)
  const [activate, isActivating] = useWrite(
    async (url: string) => {
      // The default description matches none of the patterns in tellRefusal, so it comes back
      // unchanged.
      const { ok, description = 'Ошибка конфигурации' } = await callFunction<BotAnswer>(
        'set-club-bot-menu-button',
        {
          clan_id: clubId,
          menu_button: { type: 'web_app', text: '🎰 Открыть', web_app: { url } },
        },
      )
      // A refusal arrives as an ordinary answer with ok set to false, so it must be thrown to
      // count as a failure. Unauthorized, for example, becomes the advice to get a valid token,
      // with the original word in brackets.
      if (!ok) throw new Refused(tellRefusal(description))
      setEnded({ hasWorked: true, text: 'Mini App подключен к боту!' })
      return true
    },
    {
      reloads: [USER_CLUB_KEY],
      done: '✅ Mini App активирован!',
      failed: 'Ошибка конфигурации',
      // Null clears the last outcome; a text replaces it with a failure and, unless empty, also
      // raises a toast.
      showFailure(text) {
        setEnded(text === null ? null : { hasWorked: false, text })
        if (text) toast.error('Ошибка', text)
      },
    },
  )
  return { ended, activate, isActivating }
}

export type MiniAppActivation = ReturnType<typeof useMiniAppActivation>
