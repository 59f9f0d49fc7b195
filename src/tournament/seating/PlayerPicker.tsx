import { Badge, Button, Modal } from '@mantine/core'
import { useMemo, useRef, useState } from 'react'
import { PlayerAvatar } from '@/core/PlayerAvatar.tsx'
import { useWrite } from '@/core/writing/use-write.ts'
import { Row } from '@/ui/Row.tsx'
import { RowList } from '@/ui/RowList.tsx'
import { SearchField } from '@/ui/SearchField.tsx'
import { isFound } from '@/ui/search.ts'
import { freePlaces } from '../record/fields.ts'
import classes from './PlayerPicker.module.css'
import { usePlayerEmails } from './queries.ts'
import type { KnownPlayer, RegisterFormProps } from './register-form.ts'
import { useLingering } from './use-lingering.ts'

interface PlayerPickerProps extends RegisterFormProps {
  opened: boolean
  onClose: () => void
}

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
  const found = shown.filter(({ id, name }) => isFound(searched, name, emails?.get(id)))

  return (
    <Modal opened={opened} onClose={onClose} title="Добавить участников" size="lg">
      <div className={classes.search}>
        <SearchField
          ref={searchField}
          label="Поиск участников"
          placeholder="Поиск участников..."
          value={searched}
          onChange={setSearched}
          isFirst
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
        <RowList rows={found}>
          {(player) => (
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
          )}
        </RowList>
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
    <Row
      hasLeft={hasLeft}
      leading={<PlayerAvatar player={player} />}
      title={player.name}
      caption={`Рейтинг: ${player.elo_rating}`}
      actions={
        <Button variant="default" loading={isRegistering} disabled={isFull} onClick={register}>
          Добавить
        </Button>
      }
    />
  )
}
