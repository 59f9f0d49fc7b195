import { Badge, Button, Modal, TextInput } from '@mantine/core'
import { Search } from 'lucide-react'
import { useMemo, useRef, useState } from 'react'
import { PlayerAvatar } from '@/core/PlayerAvatar.tsx'
import { useWrite } from '@/core/writing/use-write.ts'
import { freePlaces } from '../record/fields.ts'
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
  const searchField = useRef<HTMLInputElement>(null)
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
          ref={searchField}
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
      <div className={classes.found}>
        {free <= 0 && (
          <p className={classes.note}>
            Мероприятие заполнено. Максимальное количество участников: {tournament.max_players}
          </p>
        )}
        <ul className={classes.players}>
          {found.slice(0, SHOWN).map((player) => (
            <PickerRow
              key={player.id}
              player={player}
              hasLeft={left.has(player.id)}
              isFull={free <= 0}
              actions={actions}
              onRegistered={() => {
                onRegistered()
                // The next letter begins another name.
                if (searched) searchField.current?.select()
              }}
            />
          ))}
        </ul>
        {found.length > SHOWN && (
          <p className={classes.note}>Показаны первые {SHOWN}. Введите имя, чтобы найти остальных</p>
        )}
        {!found.length && <p className={classes.note}>Никто не найден</p>}
      </div>
    </Modal>
  )
}

interface PickerRowProps extends Pick<RegisterFormProps, 'actions' | 'onRegistered'> {
  player: KnownPlayer
  hasLeft: boolean
  isFull: boolean
}

function PickerRow({ player, hasLeft, isFull, actions, onRegistered }: PickerRowProps) {
  const [register, isRegistering] = useWrite(async () => {
    if (await actions.registerExistingPlayer(player)) onRegistered()
  })
  return (
    <li data-left={hasLeft || undefined} inert={hasLeft}>
      <PlayerAvatar player={player} />
      <div className={classes.about}>
        <strong>{player.name}</strong>
        <span>Рейтинг: {player.elo_rating}</span>
      </div>
      <Button variant="default" loading={isRegistering} disabled={isFull} onClick={register}>
        Добавить
      </Button>
    </li>
  )
}
