/*
 * Shows a form that creates a player with a starting balance, and sends it to the database in one
 * call. The values run from the fields through validate to createPlayer, and after success the
 * form goes back to the same values it began with. The balance can be typed or picked from
 * presets, and both ways write the same field.
 */
import { TextInput } from '@mantine/core'
import { backendClient } from '@/core/backend/backend-client.ts'
import { SubmitForm } from '@/core/forms/SubmitForm.tsx'
import { useSubmitForm } from '@/core/forms/use-submit-form.ts'
import { Refused, unwrap } from '@/core/writing/write.ts'
import { Choices } from '@/ui/inputs/Choices.tsx'
import { WholeNumberInput } from '@/ui/inputs/WholeNumberInput.tsx'
import { Card } from '@/ui/surfaces/Card.tsx'
import { formatNumber } from '@/ui/text/format.ts'
import { CREDIT_RELOADS, CREDITS_WORTH } from '../credits/actions.ts'

/**
 * Serves as the starting balance, one of the presets, the placeholder and the value that replaces
 * a zero.
 */
const STANDARD = 10_000
const EMPTY = { name: '', balance: STANDARD, email: '', telegram: '' }
/**
 * Labels are in thousands: 5000 becomes '5k' and 100 000 becomes '100k'.
 */
const PRESETS = [5000, STANDARD, 50_000, 100_000].map((value) => ({ value, label: `${value / 1000}k` }))

/**
 * The call can come back with an error inside its answer. That is thrown as Refused, so whoever
 * awaits this gets an id only when no error was given.
 */
async function createPlayer({ name, balance, email, telegram }: typeof EMPTY) {
  const { id, error } = await unwrap(
    backendClient.rpc('create_player_with_balance', {
      p_name: name,
      p_email: email,
      p_telegram: telegram,
      p_balance: balance,
    }),
  )
  if (error) throw new Refused(error)
  return id
}

/** Makes a player who has no account yet, with play credits to begin with. */
export function CreatePlayerWithBalance() {
  const form = useSubmitForm({
    stored: EMPTY,
    afterwards: EMPTY,
    validate: {
      name: (name) => (name.trim() ? null : 'Укажите имя игрока'),
      // The input lets a minus be typed, so a negative number gets this far and is answered with a
      // message.
      balance: (balance) => (balance < 0 ? 'Баланс не может быть отрицательным' : null),
    },
    submit: (_, values) => createPlayer(values),
    reloads: CREDIT_RELOADS,
    done: (_, { name, balance }) => `Игрок ${name} создан с балансом ${formatNumber(balance)}`,
    failed: 'Ошибка при создании игрока',
  })
  // Taken out by itself because the input wraps its onChange, which must come after the spread to
  // take effect. A 0 turns into 10 000 there, while -5 is kept and left to validate.
  const balance = form.field('balance')
  return (
    <Card title="Создать игрока" caption="Создание нового игрока с начальным балансом">
      <SubmitForm form={form} action="Создать игрока" busyAction="Создание...">
        <TextInput
          label="Имя игрока"
          withAsterisk
          placeholder="Введите имя..."
          autoComplete="off"
          {...form.field('name')}
        />
        <WholeNumberInput
          label="Начальный баланс"
          description={CREDITS_WORTH}
          placeholder={String(STANDARD)}
          allowNegative
          {...balance}
          onChange={(typed) => balance.onChange(typed || STANDARD)}
        />
        <Choices
          label="Частые балансы"
          options={PRESETS}
          value={form.values.balance}
          onChange={(balance) => form.set({ balance })}
        />
        <TextInput
          label="Email (опционально)"
          type="email"
          placeholder="player@example.com"
          autoComplete="off"
          {...form.field('email')}
        />
        <TextInput
          label="Telegram ID (опционально)"
          placeholder="123456789"
          inputMode="numeric"
          autoComplete="off"
          {...form.field('telegram')}
        />
      </SubmitForm>
    </Card>
  )
}
