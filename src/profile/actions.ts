import { openAccount } from '@/core/backend/account.ts'
import { backendClient } from '@/core/backend/backend-client.ts'
import { useWrite } from '@/core/writing/use-write.ts'
import { Refused, unwrap } from '@/core/writing/write.ts'

async function updatePlayer(p_player_id: string, change: { p_name: string } | { p_avatar_url: string }) {
  const { success, error } = await unwrap(backendClient.rpc('update_player_safe', { p_player_id, ...change }))
  if (!success) throw new Refused(error ?? undefined)
}

/** What a player changes about himself; every screen that shows him hears of it. */
export function useProfileChanges(playerId: string) {
  const reloads = [['player', playerId]]
  const [saveName, isSavingName] = useWrite(
    async (typed: string) => {
      const name = typed.trim()
      await updatePlayer(playerId, { p_name: name })
      // The navigation calls the person by the account's name.
      await (await openAccount()).updateUser({ data: { display_name: name } })
      return true
    },
    { done: 'Имя обновлено!', failed: 'Не удалось обновить имя', reloads },
  )
  const [saveAvatar, isSavingAvatar] = useWrite(
    (address: string) => updatePlayer(playerId, { p_avatar_url: address }).then(() => true),
    { done: 'Аватар обновлен!', failed: 'Не удалось обновить аватар', reloads },
  )
  return { saveName, saveAvatar, isSaving: isSavingName || isSavingAvatar }
}
