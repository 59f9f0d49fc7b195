/*
 * Joins a player with the account that the same person uses now. What is typed goes, deferred,
 * into the paged search of players and accounts, and the first usable matches become clickable
 * rows. A click reads the clubs of the old player, asks for confirmation with all the consequences
 * spelled out, and then leaves the joining to one backend function. `useWrite` gets the messages
 * and the key to reload, while `onDone` tells the parent that the work is finished.
 */
import { Loader, Stack, Text } from '@mantine/core'
import { useDeferredValue, useState } from 'react'
import { backendClient } from '@/core/backend/backend-client.ts'
import { useWrite } from '@/core/writing/use-write.ts'
import { unwrap } from '@/core/writing/write.ts'
import { PlayerAvatar } from '@/player/PlayerAvatar.tsx'
import { confirm } from '@/ui/dialogs/confirm.tsx'
import { EmptyState } from '@/ui/feedback/States.tsx'
import { Row } from '@/ui/lists/Row.tsx'
import { RowList } from '@/ui/lists/RowList.tsx'
import { SearchField } from '@/ui/lists/SearchField.tsx'
import { FactLine } from '@/ui/text/FactLine.tsx'
import { contactsOf } from './contacts.ts'
import { PLAYERS_KEY, type PlayerWithAccount, usePlayersAndAccounts } from './queries.ts'

/**
 * An account opened after the loss is a recent one, so this order keeps it near the top, within
 * the cut to ten.
 */
const NEWEST = { by: 'created_at', isDescending: true }
const MOST_SHOWN = 10

interface ReturnPlayerProps {
  /** Whose account its owner can't open any more. */
  player: PlayerWithAccount
  /**
   * Called after the backend has joined the two, and not when the question is declined.
   */
  onDone: () => void
}

/** Somebody has lost his number and signed up anew: the account that he has now gets the player that he was. */
export default function ReturnPlayer({ player, onDone }: ReturnPlayerProps) {
  const [typed, setTyped] = useState('')
  // The field shows each letter at once; the query key follows when React has time, so typing
  // stays smooth.
  const sought = useDeferredValue(typed)
  const { data = [], isPending } = usePlayersAndAccounts(sought, NEWEST, 1)
  // An entry without a `role` is passed over, and so is the player himself, who can't be given to
  // himself. Filtering comes before the cut: if 3 of 12 rows drop out, the other 9 are still
  // shown.
  const found = data.filter(({ id, role }) => role && id !== player.id).slice(0, MOST_SHOWN)
  const [giveTo, isGiving, isGivenTo] = useWrite(
    async (owner: PlayerWithAccount) => {
      // Read before the question, because its text names the clubs that will move and bends its
      // verb to one or several.
      const clubs = await unwrap(
        backendClient.from('clans').select('name').eq('don_player_id', player.id).order('name'),
      )
      const isSure = await confirm({
        title: `${player.name} и ${owner.name} — один человек?`,
        text: [
          `Игры, рейтинг, билеты и роли обоих достанутся аккаунту ${contactsOf(owner).join(', ')}.`,
          clubs.length > 0 &&
            `К нему ${clubs.length > 1 ? 'перейдут и клубы' : 'перейдёт и клуб'} ${clubs.map(({ name }) => `«${name}»`).join(', ')}.`,
          player.role && `Прежний (${contactsOf(player).join(', ')}) закроется.`,
          'Разделить их будет нельзя.',
        ]
          .filter(Boolean)
          .join(' '),
        action: 'Объединить',
        danger: true,
      })
      // `false` reaches `done` below, which then returns no message, so a declined question
      // doesn't announce a success.
      if (!isSure) return false
      await unwrap(backendClient.rpc('return_player', { p_player_id: player.id, p_owner_id: owner.id }))
      onDone()
      return true
    },
    {
      done: (isDone) =>
        isDone ? ['Игрок вернулся к владельцу', `${player.name}. Пусть он войдёт ещё раз`] : undefined,
      failed: 'Не удалось вернуть игрока',
      reloads: [PLAYERS_KEY],
    },
  )
  return (
    <Stack gap="md">
      <Text>Найдите аккаунт, которым владелец пользуется теперь.</Text>
      <SearchField
        label="Поиск аккаунта"
        placeholder="Имя, email, телефон или Telegram..."
        value={typed}
        onChange={setTyped}
      />
      {found.length || isPending ? (
        <RowList rows={found}>
          {(owner) => (
            <Row
              key={owner.id}
              leading={<PlayerAvatar player={owner} />}
              title={owner.name}
              caption={<FactLine facts={contactsOf(owner)} />}
              figure={isGivenTo(owner) && <Loader size="sm" />}
              onClick={() => !isGiving && giveTo(owner)}
            />
          )}
        </RowList>
      ) : (
        <EmptyState title="Аккаунты не найдены" text="Пусть владелец сначала войдёт с новым номером" />
      )}
    </Stack>
  )
}
