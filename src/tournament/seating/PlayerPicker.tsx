/*
 * Shows a dialog that searches for players who can be entered and registers one at each tap; a
 * club also gets a form that enters somebody by name. The text of both fields is kept in
 * PlayerPicker, where it becomes one delayed search, and the rows found come from that search.
 * Each row and the form run their own write through the panel's actions, so one of them can be
 * busy while the others stay usable. After a success the fields are made ready for the next name
 * and the dialog stays open.
 */
import { Badge, Button, Group, Modal, TextInput } from '@mantine/core'
import { useDebouncedValue } from '@mantine/hooks'
import { UserPlus } from 'lucide-react'
import { type FormEvent, useRef, useState } from 'react'
import { useWrite } from '@/core/writing/use-write.ts'
import { PlayerAvatar } from '@/player/PlayerAvatar.tsx'
import { Row } from '@/ui/Row.tsx'
import { RowList } from '@/ui/RowList.tsx'
import { SearchField } from '@/ui/SearchField.tsx'
import { freePlaces } from '../record/fields.ts'
import type { EntryActions } from './actions.ts'
import { toDone } from './entry-context.ts'
import classes from './PlayerPicker.module.css'
import { type KnownPlayer, useEntrants } from './queries.ts'
import { OUTCOME_TEXTS, useNamedEntries } from './register-form.ts'
import { readName } from './registration-lists.ts'
import type { EntryPanel } from './use-entry-panel.tsx'
import { useLingering } from './use-lingering.ts'

interface PlayerPickerProps {
  panel: EntryPanel
  opened: boolean
  onClose: () => void
  /** A club looks among its members, and makes new players of names. */
  isClub?: boolean
}

/** As many as the backend finds at once. */
const MOST_FOUND = 100
/**
 * How long the text must rest before it is searched for, so that a quickly typed name causes one
 * search and not one for each letter.
 */
const TYPING_MS = 200
/**
 * One shared empty array. A literal in the default below would be a new array on each render, and
 * would look like a changed list to code that compares by reference.
 */
const NOBODY: KnownPlayer[] = []

/** Enters known players, one tap each; stays open for the next one. */
export function PlayerPicker({ panel, opened, onClose, isClub }: PlayerPickerProps) {
  const { tournament, entries, actions, hasRoom } = panel
  const searchField = useRef<HTMLInputElement>(null)
  // Both texts live here because both feed the search. The search field wins: with "Ив " in it and
  // "Анна" as the new name, the text searched for is "Ив". The new name counts only while the
  // search field is blank.
  const [searched, setSearched] = useState('')
  const [newName, setNewName] = useState('')
  // Whoever types a new name sees who is meant by it already.
  const [text] = useDebouncedValue(searched.trim() || readName(newName), TYPING_MS)
  // The number of entries is part of the search, so entering or removing somebody makes it a
  // different search even when the text is the same.
  const search = { text, isInClub: isClub, entered: entries.length }
  const { data: available = NOBODY, isPending } = useEntrants(tournament.id, search, opened)
  // The rows drawn are found, not available: somebody who has just dropped out of the result can
  // still be among them, and left then holds his id so that his row is marked.
  const [found, left] = useLingering(available)
  // Can be infinite, in which case the badge shows ∞ in place of a number.
  const free = freePlaces(tournament, entries.length)

  return (
    <Modal opened={opened} onClose={onClose} title="Добавить участников" size="lg">
      {isClub && <NewPlayer panel={panel} typed={newName} onType={setNewName} />}
      <div className={classes.search}>
        <SearchField
          ref={searchField}
          label="Поиск участников"
          placeholder={isClub ? 'Поиск существующих...' : 'Поиск участников...'}
          value={searched}
          onChange={setSearched}
          isFirst
        />
        <Badge size="lg" variant="default">
          Мест: {Number.isFinite(free) ? free : '∞'}
        </Badge>
      </div>
      <div className={classes.found}>
        {!hasRoom && (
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
              isFull={!hasRoom}
              actions={actions}
              // The next letter begins another name.
              onRegistered={() => searched && searchField.current?.select()}
            />
          )}
        </RowList>
        {found.length >= MOST_FOUND && (
          <p className={classes.note}>Показаны первые {MOST_FOUND}. Введите имя, чтобы найти остальных</p>
        )}
        {!found.length && !isPending && <p className={classes.note}>Никто не найден</p>}
      </div>
    </Modal>
  )
}

interface PickerRowProps {
  player: KnownPlayer
  hasLeft: boolean
  isFull: boolean
  actions: EntryActions
  onRegistered: () => void
}

/**
 * Has a write of its own, so only the tapped button shows that it is loading.
 */
function PickerRow({ player, hasLeft, isFull, actions, onRegistered }: PickerRowProps) {
  // The callback runs only when the action reports success. It selects the text in the search
  // field, so typing replaces it; after a refusal the text stays unselected, ready to be
  // corrected.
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

interface NewPlayerProps {
  panel: EntryPanel
  typed: string
  onType: (name: string) => void
}

/** Somebody whom the search does not find, by his name alone. */
function NewPlayer({ panel, typed, onType }: NewPlayerProps) {
  // An empty result means that there is no one to enter: no outcome is looked up, the button is
  // disabled and submitting does nothing.
  const name = readName(typed)
  // Hooks must run on each render, so without a name this one gets an empty list and is not
  // skipped; planned is then undefined and the field shows its general hint.
  const [planned] = useNamedEntries(name ? [name] : [], panel)
  const { done, failed } = panel.settings.texts.registerPlayerByName
  // The field is cleared only after enterByName has succeeded. If it rejects, the then step is
  // passed over and the typed name stays for another try.
  const [add, isAdding] = useWrite(() => panel.actions.enterByName(name, {}).then(() => onType('')), {
    done: () => done(toDone([], { name })),
    failed,
  })
  // Without preventDefault the browser would submit the form itself and load the page again.
  const submit = (event: FormEvent) => {
    event.preventDefault()
    if (name) add()
  }
  return (
    <form onSubmit={submit}>
      <Group gap="sm" align="flex-start" wrap="nowrap" mb="md">
        <TextInput
          flex={1}
          aria-label="Имя нового игрока"
          placeholder="Имя нового игрока..."
          autoComplete="off"
          description={planned ? OUTCOME_TEXTS[planned.outcome] : 'Кого ещё нет в клубе'}
          inputWrapperOrder={['input', 'description']}
          value={typed}
          onChange={(event) => onType(event.currentTarget.value)}
        />
        <Button
          type="submit"
          leftSection={<UserPlus size={18} aria-hidden />}
          loading={isAdding}
          disabled={!name}
        >
          Добавить
        </Button>
      </Group>
    </form>
  )
}
