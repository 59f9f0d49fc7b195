/*
 * Holds the writes a player makes about himself: a new name, a new avatar and leaving a club. The
 * hooks pass the backend call to `useWrite` together with its messages and the query keys to
 * reload. Name and avatar also describe the expected change to the cached player, while leaving a
 * club asks for confirmation before anything is sent.
 */
import { openAccount } from '@/core/backend/account.ts'
import { backendClient } from '@/core/backend/backend-client.ts'
import { backendNow } from '@/core/backend/backend-time.ts'
import { USER_CLUB_KEY } from '@/core/session/club-role.ts'
import { expectChange } from '@/core/writing/expected-changes.ts'
import { useWrite } from '@/core/writing/use-write.ts'
import { Refused, unwrap } from '@/core/writing/write.ts'
import { hearClubs } from '@/player/clubs.ts'
import type { Player } from '@/player/own-player.ts'
import { hasRunOut } from '@/tournament/schedule/own-places.ts'
import { playerEntriesKey, usePlayerEntries } from '@/tournament/schedule/player-entries.ts'
import { confirm } from '@/ui/dialogs/confirm.tsx'

/**
 * The procedure can answer normally and still report `success: false`. That answer is turned into
 * a thrown `Refused`, so callers see a refusal as a failed write and not as a finished one.
 */
async function updatePlayer(p_player_id: string, change: { p_name: string } | { p_avatar_url: string }) {
  const { success, error } = await unwrap(backendClient.rpc('update_player_safe', { p_player_id, ...change }))
  if (!success) throw new Refused(error ?? undefined)
}

/** What a player changes about himself; every screen that shows him hears of it. */
export function useProfileChanges(playerId: string) {
  const queryKey = ['player', playerId]
  const reloads = [queryKey]
  // Merges the change into the cached player under the same key that is reloaded, so the two have
  // to stay in step.
  const expect = (change: Partial<Player>) => [
    expectChange<Player>(queryKey, (player) => ({ ...player, ...change })),
  ]
  const [saveName] = useWrite(
    async (typed: string) => {
      // Trimmed here and again in `expected`; both must agree, or the name expected would differ
      // from the one sent.
      const name = typed.trim()
      // The player's record goes first: if it is refused, the throw keeps the account's display
      // name from being changed.
      await updatePlayer(playerId, { p_name: name })
      // The navigation calls the person by the account's name.
      await (await openAccount()).updateUser({ data: { display_name: name } })
      return true
    },
    {
      done: 'Имя обновлено!',
      failed: 'Не удалось обновить имя',
      reloads,
      line: `name of ${playerId}`,
      expected: (typed) => expect({ name: typed.trim() }),
    },
  )
  const [saveAvatar] = useWrite(
    (address: string) => updatePlayer(playerId, { p_avatar_url: address }).then(() => true),
    {
      done: 'Аватар обновлен!',
      failed: 'Не удалось обновить аватар',
      reloads,
      line: `avatar of ${playerId}`,
      expected: (avatar_url) => expect({ avatar_url }),
    },
  )
  return { saveName, saveAvatar }
}

interface LeftClub {
  id: string
  name: string
  /** False where he never came to it by himself. */
  has_joined?: boolean | null
}

/** Takes the player out of a club, whoever has brought him there. Asks first. */
export function useLeaveClub(playerId: string) {
  const [leave] = useWrite(
    async ({ id, name }: LeftClub) => {
      await unwrap(backendClient.rpc('leave_club', { p_clan_id: id }))
      // Comes after the awaited call, so a failed attempt to leave never gets this far.
      hearClubs([id], false)
      // Handed on to `done`, which puts the club's name under the message.
      return name
    },
    {
      done: (name) => ['Вы больше не в этом клубе', name],
      failed: 'Не удалось выйти из клуба',
      reloads: [
        ['player-clubs', playerId],
        ['player-history', playerId],
        playerEntriesKey(playerId),
        USER_CLUB_KEY,
      ],
    },
  )
  const { data: entries = [] } = usePlayerEntries(playerId)
  return async ({ id, name, has_joined }: LeftClub) => {
    // Only an explicit `false` counts; null or a missing value is treated as a club he joined
    // himself.
    const isStrange = has_joined === false
    // True when at least one entry in this very club hangs on a ticket that has run out by the
    // backend's clock. It only adds a warning to the question and doesn't stop him from leaving.
    const isLost = entries.some(
      ({ tournament, ticket }) => tournament.clan_id === id && hasRunOut(ticket, backendNow()),
    )
    const isSure = await confirm({
      title: isStrange ? `«${name}» — не ваш клуб?` : `Выйти из клуба «${name}»?`,
      text: `Вы выйдете и из его турниров.${
        isLost ? ' Срок билета, по которому вы записаны, истёк: вход пропадёт.' : ''
      } ${
        isStrange
          ? 'Контакты, которые клуб записал сам, у него останутся.'
          : 'Клуб больше не увидит контакты из вашего профиля, но те, что записал сам, у него останутся.'
      }`,
      action: isStrange ? 'Не мой клуб' : 'Выйти из клуба',
      danger: true,
    })
    // A refusal in the dialog ends here with nothing sent; otherwise the caller gets what `leave`
    // gives.
    return isSure && leave({ id, name })
  }
}
