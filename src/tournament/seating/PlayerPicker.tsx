import { Badge, Button, Modal, TextInput } from '@mantine/core'
import { Search } from 'lucide-react'
import { useMemo, useState } from 'react'
import { PlayerAvatar } from '@/core/PlayerAvatar.tsx'
import { useAction } from '@/core/use-action.ts'
import { freePlaces } from '../structures/tournament-fields.ts'
import classes from './PlayerPicker.module.css'
import { usePlayerEmails } from './queries.ts'
import type { KnownPlayer, RegisterFormProps } from './register-form.ts'
import { useLingering } from './use-lingering.ts'

interface PlayerPickerProps extends RegisterFormProps {
  opened: boolean
  onClose: () => void
}

/** As many as somebody looks through before he types another letter. */
const SHOWN = 100

/** Enters known players, one tap each; stays open for the next one. */
export function PlayerPicker({ opened, onClose, ...form }: PlayerPickerProps) {
  const { tournament, players, entries, actions, onRegistered } = form
  const [searched, setSearched] = useState('')
  const { data: emails } = usePlayerEmails(opened)
  const free = freePlaces(tournament, entries.length)

  const available = useMemo(() => {
    const entered = new Set(entries.map((entry) => entry.player_id))
    return players.filter((player) => !entered.has(player.id))
  }, [players, entries])
  const [shown, left] = useLingering(available)
  const text = searched.trim().toLocaleLowerCase('ru')
  const found = shown.filter(({ id, name }) =>
    [name, emails?.get(id)].some((value) => value?.toLocaleLowerCase('ru').includes(text)),
  )

  return (
    <Modal opened={opened} onClose={onClose} title="Добавить участников" size="lg">
      <div className={classes.search}>
        <TextInput
          placeholder="Поиск участников..."
          aria-label="Поиск участников"
          leftSection={<Search size={18} aria-hidden />}
          value={searched}
          onChange={(event) => setSearched(event.currentTarget.value)}
          data-autofocus
        />
        <Badge size="lg" variant="default">
          Мест: {Number.isFinite(free) ? free : '∞'}
        </Badge>
      </div>
      <ul className={classes.players}>
        {found.slice(0, SHOWN).map((player) => (
          <PickerRow
            key={player.id}
            player={player}
            hasLeft={left.has(player.id)}
            isFull={free <= 0}
            actions={actions}
            onRegistered={onRegistered}
          />
        ))}
      </ul>
      {found.length > SHOWN && (
        <p className={classes.note}>Показаны первые {SHOWN}. Введите имя, чтобы найти остальных</p>
      )}
      {!found.length && <p className={classes.note}>Никто не найден</p>}
    </Modal>
  )
}

interface PickerRowProps extends Pick<RegisterFormProps, 'actions' | 'onRegistered'> {
  player: KnownPlayer
  hasLeft: boolean
  isFull: boolean
}

function PickerRow({ player, hasLeft, isFull, actions, onRegistered }: PickerRowProps) {
  const { id, name, elo_rating } = player
  const [register, isRegistering] = useAction(async () => {
    const entered = await actions.registerOne(
      { player_id: id },
      {
        done: ['Участник зарегистрирован', `${name} успешно зарегистрирован на мероприятие`],
        failed: 'Не удалось зарегистрировать участника',
      },
    )
    if (entered) onRegistered()
  })
  return (
    <li data-left={hasLeft || undefined} inert={hasLeft}>
      <PlayerAvatar player={player} />
      <div className={classes.about}>
        <strong>{name}</strong>
        <span>Рейтинг: {elo_rating}</span>
      </div>
      <Button variant="default" loading={isRegistering} disabled={isFull} onClick={register}>
        Добавить
      </Button>
    </li>
  )
}
