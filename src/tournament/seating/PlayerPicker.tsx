import { Badge, Button, Modal, TextInput } from '@mantine/core'
import { Search } from 'lucide-react'
import { useMemo, useState } from 'react'
import { PlayerAvatar } from '@/core/PlayerAvatar.tsx'
import { freePlaces } from '../structures/tournament-fields.ts'
import classes from './PlayerPicker.module.css'
import { usePlayerEmails } from './queries.ts'
import type { KnownPlayer, RegisterFormProps } from './register-form.ts'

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
  const text = searched.trim().toLocaleLowerCase('ru')
  const found = available.filter(({ id, name }) =>
    [name, emails?.get(id)].some((value) => value?.toLocaleLowerCase('ru').includes(text)),
  )

  const register = async ({ id, name }: KnownPlayer) => {
    const entered = await actions.registerOne(
      { player_id: id },
      {
        done: ['Участник зарегистрирован', `${name} успешно зарегистрирован на мероприятие`],
        failed: 'Не удалось зарегистрировать участника',
      },
    )
    if (entered) onRegistered()
  }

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
          <li key={player.id}>
            <PlayerAvatar player={player} />
            <div className={classes.about}>
              <strong>{player.name}</strong>
              <span>Рейтинг: {player.elo_rating}</span>
            </div>
            <Button variant="default" disabled={free <= 0} onClick={() => register(player)}>
              Добавить
            </Button>
          </li>
        ))}
      </ul>
      {found.length > SHOWN && (
        <p className={classes.note}>Показаны первые {SHOWN}. Введите имя, чтобы найти остальных</p>
      )}
      {!found.length && <p className={classes.note}>Никто не найден</p>}
    </Modal>
  )
}
