import { useNavigate } from 'react-router'
import type { ClubRole } from '@/club/roles.ts'
import { useClubBot } from '@/club-site/telegram/use-telegram-settings.ts'
import { mayGo } from '@/ui/dialogs/unsaved-work.ts'
import { toast } from '@/ui/feedback/toast.ts'

/** For whoever takes an administrator's role away: he may have stored the bot's token, and goes on knowing it. */
export function useTokenWarning(clubId: string) {
  const { data: bot } = useClubBot(clubId)
  const navigate = useNavigate()
  return (role: ClubRole) => {
    if (role !== 'admin' || !bot?.token_stored) return
    toast.warning(
      'Он мог знать токен бота клуба',
      'Получите у @BotFather новый: команда /revoke. Прежний перестанет действовать.',
      {
        label: 'Сменить токен',
        accept: async () => (await mayGo()) && navigate(`/club-admin?club=${clubId}&tab=telegram`),
      },
    )
  }
}
