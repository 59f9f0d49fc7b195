/*
 * Turns what is typed into the fields into at most one planned line, shows under the name what
 * will become of it, and hands that line on when the form is sent. On each render the values go
 * through `readFields` and `useNamedEntries`, so the preview and the submit share the same
 * `planned`. The form empties itself for the next person while the answer is still on its way; the
 * chips belong to the parent and therefore outlast that reset.
 */
import { SimpleGrid, Text, TextInput } from '@mantine/core'
import { useDidUpdate } from '@mantine/hooks'
import { useRef } from 'react'
import { SubmitForm } from '@/core/forms/SubmitForm.tsx'
import { useSubmitForm } from '@/core/forms/use-submit-form.ts'
import { WholeNumberInput } from '@/ui/inputs/WholeNumberInput.tsx'
import { describeSeat } from '../seats/seats.ts'
import type { EntryPanel } from '../use-entry-panel.tsx'
import { NamedOutcome } from './NamedOutcome.tsx'
import { OpenNames, useEntering } from './OpenNames.tsx'
import { useNamedEntries } from './register-form.ts'
import { SitDownSwitch } from './SitDownSwitch.tsx'
import { isSomebody, readPerson } from './typed-people.ts'

interface RegisterByNameProps {
  panel: EntryPanel
  /**
   * Shows the phone and Telegram fields. Without it both values stay empty, and contacts can come
   * only from what is typed as the name.
   */
  asksContacts?: boolean
  chips: number
  onChipsChange: (chips: number) => void
}

/**
 * Both the first state and the one after each submit. Seat 0 means that none was chosen: the field
 * shows it as empty, and it is sent as null.
 */
const NOBODY = { name: '', phone: '', telegram: '', seat: 0, sitsDown: false }

/** Enters one person by name; a new player is made on the spot. */
export function RegisterByName({ panel, asksContacts, chips, onChipsChange }: RegisterByNameProps) {
  // `hasRoom` only changes the hint under an empty name. It doesn't block the button, so somebody
  // can still be sent when there is no room.
  const { tournament, hasRoom } = panel
  const nameField = useRef<HTMLInputElement>(null)
  const enter = useEntering(panel)

  const form = useSubmitForm({
    stored: NOBODY,
    isFleeting: true,
    afterwards: NOBODY,
    validate: { name: (name) => (isSomebody(readPerson(name)) ? null : 'Введите имя игрока') },
    // Its answer is waited for elsewhere: the next one is being typed.
    async submit(_, { seat, sitsDown }) {
      // `planned` is declared further down, which works because this runs only after the render
      // has finished. The line is passed on as it was resolved, including a choice made in the
      // preview, rather than read anew from the fields.
      if (planned) enter(planned, { seat_number: seat || null, chips, is_playing: sitsDown })
    },
  })
  const isEmpty = !form.values.name
  // The next name can be typed at once.
  useDidUpdate(() => {
    // Runs on changes only, so opening the form doesn't take the focus.
    if (isEmpty) nameField.current?.focus()
  }, [isEmpty])

  const person = readFields(form.values)
  // The name field alone decides whether there is anybody: with only a phone typed in its own
  // field the list is empty, `planned` is undefined and the button stays blocked.
  const named = useNamedEntries(isSomebody(readPerson(form.values.name)) ? [person] : [], panel)
  const [planned] = named.lines
  const { seat } = form.values
  return (
    <SubmitForm form={form} action="Зарегистрировать" isBlocked={!planned}>
      <TextInput
        ref={nameField}
        label="Имя игрока"
        placeholder={asksContacts ? 'Введите имя игрока' : 'Введите имя'}
        autoComplete="off"
        // Its line is there from the start, so that nothing moves while he types.
        description={
          planned ? (
            <NamedOutcome line={planned} onChoose={named.choose} />
          ) : (
            !hasRoom && 'Достигнуто максимальное количество игроков'
          )
        }
        inputWrapperOrder={['label', 'input', 'description', 'error']}
        {...form.field('name')}
      />
      <OpenNames
        panel={panel}
        onEnter={enter}
        onWrite={(text) => form.set({ name: `${text} ${form.values.name}`.trim() })}
      />
      <SimpleGrid cols={2} spacing="md">
        {asksContacts && (
          <>
            <TextInput
              label="Телефон"
              type="tel"
              placeholder="+7 (999) 123-45-67"
              autoComplete="off"
              {...form.field('phone')}
            />
            <TextInput
              label="Telegram"
              placeholder="@username"
              autoCapitalize="none"
              autoComplete="off"
              {...form.field('telegram')}
            />
          </>
        )}
        <WholeNumberInput
          label="Место"
          min={1}
          max={tournament.max_players || undefined}
          placeholder={asksContacts ? 'Опционально' : 'Авто'}
          {...form.field('seat')}
          value={seat || ''}
        />
        <WholeNumberInput
          label={asksContacts ? 'Стартовые фишки' : 'Фишки'}
          min={100}
          value={chips}
          onChange={onChipsChange}
        />
      </SimpleGrid>
      <SitDownSwitch panel={panel} {...form.field('sitsDown')} />
      {seat > 0 && (
        <Text c="dimmed" size="sm">
          {describeSeat(seat, tournament.players_per_table ?? undefined)}
        </Text>
      )}
    </SubmitForm>
  )
}

/** A number may stand behind the name, too. */
function readFields({ name, phone, telegram }: Omit<typeof NOBODY, 'seat' | 'sitsDown'>) {
  const { aside, ...person } = readPerson(name)
  // A field of its own wins over what stood in the name. Spaces alone count as empty: a phone of "
  // " trims to "" and gives way to `person.phone`.
  return { ...person, phone: phone.trim() || person.phone, telegram: telegram.trim() || person.telegram }
}
