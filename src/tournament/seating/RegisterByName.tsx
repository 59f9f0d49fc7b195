/*
 * Draws the form that registers one person by name, with optional contacts, seat and chips. While
 * a name is typed, planNames works out what would become of it, and the text for that outcome is
 * shown under the field. Submitting turns the same plan into an entry, adds the other fields and
 * hands it to registerPlayerByName. Only after a success is the form emptied, the name field
 * focused and the parent told.
 */
import { Button, SimpleGrid, Stack, Text, TextInput } from '@mantine/core'
import { useForm } from '@mantine/form'
import { UserPlus } from 'lucide-react'
import { useEffect, useRef } from 'react'
import { useWrite } from '@/core/writing/use-write.ts'
import { WholeNumberInput } from '@/ui/WholeNumberInput.tsx'
import { hasRoom, OUTCOME_TEXTS, planNames, type RegisterFormProps, toNewEntry } from './register-form.ts'
import { getSeatAtTable, getTableNumber } from './seats.ts'

/**
 * Stands in when the tournament has no starting chips; because of the || below, 0 counts as none
 * too.
 */
const USUAL_STACK = 10_000

/** Enters one person by name; a new player is made on the spot. */
export function RegisterByName(props: RegisterFormProps) {
  const { tournament, actions, ignoresCase, onRegistered } = props
  const startingChips = tournament.starting_chips || USUAL_STACK
  const form = useForm({
    initialValues: { name: '', phone: '', telegram: '', seat: '', chips: startingChips },
  })
  const nameField = useRef<HTMLInputElement>(null)
  const { setFieldValue } = form
  // The form reads its initial values only once, so a later change of the tournament's starting
  // chips has to be carried over here. It replaces a number typed by hand, but only when
  // startingChips itself changes. The setter is taken out of the form so that the effect depends
  // on it and not on the whole form object.
  useEffect(() => setFieldValue('chips', startingChips), [setFieldValue, startingChips])

  const name = form.values.name.trim()
  // A blank name gives an empty list, so planned is undefined: no outcome is shown, and register
  // stops at its first check.
  const [planned] = name ? planNames([name], props) : []
  const isFull = !hasRoom(props)
  // "12" gives 12; an empty field gives NaN and "0" gives 0, and both become null, which means
  // that no seat was chosen.
  const seat = Number.parseInt(form.values.seat, 10) || null
  const playersPerTable = tournament.players_per_table ?? undefined

  const [register, isRegistering] = useWrite(async () => {
    if (!planned) return
    // Blank contacts are sent as null, not as empty strings, and spaces around them are cut off.
    const { phone, telegram, chips } = form.values
    const person = {
      ...toNewEntry(planned),
      phone: phone.trim() || null,
      telegram: telegram.trim() || null,
      chips,
      seat_number: seat,
    }
    // Without a success everything typed stays in the form, so it can be corrected and sent again.
    if (!(await actions.registerPlayerByName(person, ignoresCase))) return
    // Chips are left out on purpose of this reset: setValues merges, so a stack changed for one
    // player stays for the next. After 15,000 was typed, the next form starts with 15,000.
    form.setValues({ name: '', phone: '', telegram: '', seat: '' })
    // The next one in the queue is telling his name already.
    nameField.current?.focus()
    onRegistered()
  })

  return (
    <form onSubmit={form.onSubmit(register)}>
      <Stack gap="md">
        <TextInput
          ref={nameField}
          label="Имя игрока"
          placeholder="Введите имя игрока"
          autoComplete="off"
          description={planned && OUTCOME_TEXTS[planned.outcome.kind]}
          inputWrapperOrder={['label', 'input', 'description']}
          {...form.getInputProps('name')}
        />
        <SimpleGrid cols={2} spacing="md">
          <TextInput
            label="Телефон"
            type="tel"
            placeholder="+7 (999) 123-45-67"
            {...form.getInputProps('phone')}
          />
          <TextInput
            label="Telegram"
            placeholder="@username"
            autoCapitalize="none"
            {...form.getInputProps('telegram')}
          />
          <TextInput
            label="Место"
            type="number"
            min={1}
            max={tournament.max_players || undefined}
            placeholder="Опционально"
            {...form.getInputProps('seat')}
          />
          <WholeNumberInput
            label="Стартовые фишки"
            min={100}
            value={form.values.chips}
            onChange={(typed) => form.setFieldValue('chips', typed)}
          />
        </SimpleGrid>
        {seat && seat > 0 && (
          <Text c="dimmed" size="sm">
            Стол {getTableNumber(seat, playersPerTable)}, место {getSeatAtTable(seat, playersPerTable)}
          </Text>
        )}
        <Button
          type="submit"
          leftSection={<UserPlus size={18} aria-hidden />}
          loading={isRegistering}
          disabled={!name || isFull}
        >
          Зарегистрировать
        </Button>
        {isFull && (
          <Text c="dimmed" size="sm">
            Достигнуто максимальное количество игроков
          </Text>
        )}
      </Stack>
    </form>
  )
}
