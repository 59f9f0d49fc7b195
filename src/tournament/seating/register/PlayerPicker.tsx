/*
 * A dialog that enters people in two ways: by a press on a search result or, for a club, by typing
 * a name. Picker holds the typed text because both use it: NewPlayer edits and plans it, and
 * PeopleSearch takes the name and phone in it as other words to look for. It also holds the switch
 * for sitting down, which reaches either write as is_playing. Found players go through
 * registerExistingPlayer, typed ones through useEntering, whose open questions appear in OpenNames
 * under the field.
 */
import { Badge, Button, Group, Text, TextInput } from '@mantine/core'
import { UserPlus } from 'lucide-react'
import { type FormEvent, useId, useRef, useState } from 'react'
import { useWrite } from '@/core/writing/use-write.ts'
import { PlayerAvatar } from '@/player/PlayerAvatar.tsx'
import { PeopleSearch } from '@/player/search/PeopleSearch.tsx'
import { describeFound, type FoundPlayer } from '@/player/search/queries.ts'
import { Modal } from '@/ui/dialogs/Modal.tsx'
import { Row } from '@/ui/lists/Row.tsx'
import { RowList } from '@/ui/lists/RowList.tsx'
import { useLingering } from '@/ui/lists/use-lingering.ts'
import { formatNumber } from '@/ui/text/format.ts'
import { freePlaces } from '../../record/fields.ts'
import type { EntryPanel } from '../use-entry-panel.tsx'
import { NamedOutcome } from './NamedOutcome.tsx'
import { answered, OpenNames, useEntering } from './OpenNames.tsx'
import classes from './PlayerPicker.module.css'
import { useKeptText, useNamedEntries } from './register-form.ts'
import type { NamedEntry } from './registration-lists.ts'
import { SitDownSwitch } from './SitDownSwitch.tsx'
import { isSomebody, readPerson } from './typed-people.ts'

interface PlayerPickerProps {
  panel: EntryPanel
  opened: boolean
  onClose: () => void
}

/**
 * Serves both as the limit given to the search and as the sign that it was reached. Exactly 100
 * found brings up the note too, since nothing tells whether there are more.
 */
const MOST_FOUND = 100

/** Enters known players, one tap each; stays open for the next one. */
export const PlayerPicker = ({ panel, opened, onClose }: PlayerPickerProps) => (
  <Modal opened={opened} onClose={onClose} title="Добавить участников" size="lg">
    <Picker panel={panel} />
  </Modal>
)

function Picker({ panel }: Pick<PlayerPickerProps, 'panel'>) {
  // `full` is only a text to show here: no button in this dialog is disabled by it.
  const { tournament, entries, full, settings } = panel
  /** A club looks among its members, and can make a new player of a typed name. */
  const isClub = settings.viewer === 'club'
  const searchField = useRef<HTMLInputElement>(null)
  // Begins with the draft kept in the panel, so a half-typed name is there again when Picker is
  // mounted anew. The switch below has no draft and begins switched off.
  const [newName, setNewName] = useState(panel.drafts.get('name') ?? '')
  useKeptText(panel, 'name', newName)
  const [sitsDown, setSitsDown] = useState(false)
  // May be infinite, which the badge shows as ∞.
  const free = freePlaces(tournament, entries.length)
  // Read here for the search alone; NewPlayer reads the same text again to plan the entry.
  const sought = readPerson(newName)
  return (
    <>
      <SitDownSwitch
        panel={panel}
        mb="md"
        checked={sitsDown}
        onChange={({ currentTarget }) => setSitsDown(currentTarget.checked)}
      />
      {isClub && <NewPlayer panel={panel} sitsDown={sitsDown} typed={newName} onType={setNewName} />}
      {full && <p className={classes.note}>{full}</p>}
      <PeopleSearch
        ref={searchField}
        label="Поиск участников"
        placeholder={isClub ? 'Поиск существующих...' : 'Поиск участников...'}
        among={{
          clubId: (isClub && tournament.clan_id) || undefined,
          tournamentId: tournament.id,
          entered: entries.length,
          most: MOST_FOUND,
        }}
        // Whoever types a new name sees who is meant by it already.
        otherwise={[sought.name, sought.phone].filter(Boolean).join(' ')}
        aside={
          <Badge size="lg" variant="default">
            Мест: {Number.isFinite(free) ? free : '∞'}
          </Badge>
        }
      >
        {(found, words) => (
          <Found
            key={words}
            found={found}
            panel={panel}
            sitsDown={sitsDown}
            // The next letter begins another name.
            onRegister={() => searchField.current?.value && searchField.current.select()}
          />
        )}
      </PeopleSearch>
    </>
  )
}

interface FoundProps {
  found: FoundPlayer[]
  panel: EntryPanel
  sitsDown: boolean
  onRegister: () => void
}

/** Nobody moves up while these words stand: people are entered one after another, and on a slow line long after the press. */
function Found({ found, panel, sitsDown, onRegister }: FoundProps) {
  // With an endless time a row that has left stays in its place, marked by `left`, so the next
  // button does not slide under the finger. The list still starts afresh with each search, because
  // Picker keys Found by the words.
  const [rows, left, list] = useLingering(found, undefined, Number.POSITIVE_INFINITY)
  return (
    <div ref={list}>
      <RowList rows={rows}>
        {(player) => (
          <PickerRow
            key={player.id}
            player={player}
            hasLeft={left.has(player.id)}
            panel={panel}
            sitsDown={sitsDown}
            onRegister={onRegister}
          />
        )}
      </RowList>
      {found.length >= MOST_FOUND && (
        <p className={classes.note}>Показаны первые {MOST_FOUND}. Введите имя, чтобы найти остальных</p>
      )}
    </div>
  )
}

interface PickerRowProps {
  player: FoundPlayer
  /**
   * He is no longer among those found, though his row still stands.
   */
  hasLeft: boolean
  panel: EntryPanel
  sitsDown: boolean
  onRegister: () => void
}

function PickerRow({ player, hasLeft, panel, sitsDown, onRegister }: PickerRowProps) {
  // Each row has a write of its own, so only the pressed button shows that it is loading and the
  // next player can be added meanwhile.
  const [register, isRegistering] = useWrite(() =>
    panel.actions.registerExistingPlayer(player, { is_playing: sitsDown }),
  )
  // The search text is selected at the press and not after the answer. By then the next name may
  // be half typed, and a selection would let the next letter wipe it out.
  const press = () => {
    onRegister()
    register()
  }
  // The buttons all read «Добавить»; the id ties each to its player's name for screen readers.
  const nameId = useId()
  return (
    <Row
      hasLeft={hasLeft}
      leading={<PlayerAvatar player={player} drawn />}
      titleId={nameId}
      title={player.name}
      caption={[`Рейтинг: ${formatNumber(player.elo_rating)}`, ...describeFound(player)]
        .filter(Boolean)
        .join(' • ')}
      actions={
        <Button variant="default" aria-describedby={nameId} loading={isRegistering} onClick={press}>
          Добавить
        </Button>
      }
    />
  )
}

interface NewPlayerProps {
  panel: EntryPanel
  sitsDown: boolean
  typed: string
  onType: (typed: string) => void
}

/** Somebody whom the search does not find, by his name alone. */
function NewPlayer({ panel, sitsDown, typed, onType }: NewPlayerProps) {
  const { aside, ...person } = readPerson(typed)
  // While the text names nobody the list is empty and `planned` is undefined: the button is
  // disabled and a hint stands where the outcome would be.
  const named = useNamedEntries(isSomebody(person) ? [person] : [], panel)
  const [planned] = named.lines
  const nameField = useRef<HTMLInputElement>(null)
  const enter = useEntering(panel)
  // The line comes in as an argument, so emptying the field first loses nothing of it.
  const add = (line: NamedEntry) => {
    // The next name can be typed at once.
    onType('')
    // After a press on a button the focus is there and has to be brought back to the field.
    nameField.current?.focus()
    // The switch is read now: turning it later does not change those who are under way, nor a
    // repeat, which keeps this place.
    enter(line, { is_playing: sitsDown })
  }
  const submit = (event: FormEvent) => {
    // Otherwise the browser would send the form itself and load the page again.
    event.preventDefault()
    // Goes on whatever the outcome is: useEntering looks up a line that is still 'sought', and one
    // that cannot be entered ends as a row in OpenNames.
    if (planned) add(planned)
  }
  // Choices come as a list of pairs, but only one line is planned here, so the first is enough.
  // Saying who it is also enters him, with no second press.
  const choose: typeof named.choose = ([choice]) => choice && add(answered(...choice))
  // Text handed back by OpenNames goes before what is being typed, so neither is lost: “555”
  // handed back while “Анна” stands in the field gives “555 Анна”. With an empty field the trim
  // takes off the space left at the end.
  return (
    <form onSubmit={submit}>
      <Group gap="sm">
        <TextInput
          ref={nameField}
          flex="1 1 calc(10rem * var(--words))"
          aria-label="Имя нового игрока"
          placeholder="Имя нового игрока..."
          autoComplete="off"
          value={typed}
          onChange={(event) => onType(event.currentTarget.value)}
        />
        <Button type="submit" leftSection={<UserPlus size={18} aria-hidden />} disabled={!planned}>
          Добавить
        </Button>
      </Group>
      {/* As high with a button in it as without: what stands below must not move while he types. */}
      <Text size="sm" c="dimmed" mih="3.5rem" pt={4} pb={8}>
        {planned ? <NamedOutcome line={planned} onChoose={choose} /> : 'Кого ещё нет в клубе'}
      </Text>
      <OpenNames panel={panel} onEnter={enter} onWrite={(text) => onType(`${text} ${typed}`.trim())} />
    </form>
  )
}
