/*
 * Adds a person to a club through a dialog, taking care not to create somebody twice. While the
 * form is filled in, leaving a text field looks the typed person up, and the result decides the
 * notice, the button's words and which fields are shown. Submitting looks the person up again and
 * goes on only if the answer agrees with what the user has seen. The answer has three forms
 * throughout: a known player, null for nobody known, and undefined while it is open who is meant.
 */
import { Alert, Button, Group, TextInput } from '@mantine/core'
import { UserPlus } from 'lucide-react'
import { useRef, useState } from 'react'
import { SubmitForm } from '@/core/forms/SubmitForm.tsx'
import { useSubmitForm } from '@/core/forms/use-submit-form.ts'
import { findDoubt, whoIsMeant } from '@/core/who-is-meant.ts'
import { Refused } from '@/core/writing/write.ts'
import {
  askWho,
  describeKnown,
  findPlayers,
  type KnownPlayer,
  type SoughtPerson,
  useKnownPlayers,
} from '@/player/search/recognition.ts'
import { WhoIsIt } from '@/player/search/WhoIsIt.tsx'
import { EditorDialog } from '@/ui/dialogs/EditorDialog.tsx'
import { useDialog } from '@/ui/dialogs/use-dialog.ts'
import { FieldRow } from '@/ui/inputs/FieldRow.tsx'
import { WholeNumberInput } from '@/ui/inputs/WholeNumberInput.tsx'
import { SectionHeading } from '@/ui/surfaces/SectionHeading.tsx'
import { addClubPlayer } from './actions.ts'
import { EMPTY_CLUB_PLAYER, findContradiction, type NewClubPlayer } from './new-player.ts'

/** Brings one person into the club: somebody whom the platform knows, or a new player. */
export function AddClubPlayerDialog({ clubId, disabled }: { clubId: string; disabled: boolean }) {
  const dialog = useDialog('new player')
  return (
    <>
      <Button leftSection={<UserPlus size={18} />} disabled={disabled} onClick={() => dialog.open()}>
        Добавить
      </Button>
      <EditorDialog opened={dialog.isOpen} onClose={dialog.close} title="Добавить игрока">
        <NewPlayerForm clubId={clubId} onClose={dialog.close} />
      </EditorDialog>
    </>
  )
}

/**
 * Each entry is a field of the new player with its label; the form draws one number input for
 * each, none of them below 0.
 */
const PAST: [keyof NewClubPlayer, string][] = [
  ['games_played', 'Турниров сыграно'],
  ['wins', 'Побед (1-е место)'],
  ['top3', 'Топ-3 финиши'],
  ['elo_rating', 'Рейтинг (ELO)'],
]

/**
 * How long a lookup waits after a field is left, in milliseconds.
 */
const PRESS_MS = 250

/**
 * Only what identifies a person goes into the search; the past results stay out, so editing them
 * doesn't change who is sought.
 */
const toSought = ({ name, phone, email, telegram_username }: NewClubPlayer): SoughtPerson => ({
  name,
  phone,
  email,
  telegram_username,
})

const NOBODY: ReadonlySet<string> = new Set()
/**
 * Doubt is checked first and gives undefined, which must not be confused with null: undefined
 * stops a submit, while null lets a new player be created.
 */
const findMeant = (found: readonly KnownPlayer[], chosen?: string) =>
  findDoubt({ found, chosen }, NOBODY) ? undefined : whoIsMeant({ found, chosen })

function describeFound(found: readonly KnownPlayer[], known: KnownPlayer | null | undefined, typed: string) {
  // Compared strictly with undefined, since null has its own message on the next line.
  if (known === undefined) return askWho(found)
  if (!known) return 'Будет создан новый игрок, хотя так зовут и других'
  // A known player may have no name of his own, and then the typed one is shown.
  const name = known.name || typed
  return known.is_member
    ? `Игрок «${name}» уже в клубе`
    : `Найден игрок «${name}» в глобальной базе. Он будет привязан к клубу.`
}

function NewPlayerForm({ clubId, onClose }: { clubId: string; onClose: () => void }) {
  // Looked up whenever a field is left.
  const [typed, setTyped] = useState<SoughtPerson>({})
  // Holds the pending lookup between renders, so that submit can cancel it.
  const looking = useRef<ReturnType<typeof setTimeout>>(undefined)
  const [chosen, setChosen] = useState<string>()
  /** Pressed again without an answer it means the same person, though the club may have him by now. */
  const sent = useRef<{ press: string; meant: KnownPlayer | null }>(undefined)
  // meant is null for a new player, and then the user's own answer, if any, is passed on as the
  // id. isMember tells how things stood before the adding, which is what the closing message
  // depends on.
  async function add(player: NewClubPlayer, meant: KnownPlayer | null) {
    const added = await addClubPlayer(clubId, player, meant?.id ?? chosen)
    return { ...(added as { name: string }), isMember: meant?.is_member }
  }
  // Without a name nothing is sought, even if a phone or email is typed, and found stays an empty
  // list.
  const { data: [found = []] = [], refetch } = useKnownPlayers(clubId, typed.name?.trim() ? [typed] : [])
  // What the user is being shown right now; submit compares its own fresh lookup with this.
  const known = findMeant(found, chosen)
  const form = useSubmitForm({
    stored: EMPTY_CLUB_PLAYER,
    validate: {
      name: (name) => (name.trim() ? null : 'Введите покерный ник'),
      // Contradictions among the past results are reported at this one field, whichever of them is
      // at fault.
      games_played: (_, player) => findContradiction(player) ?? null,
    },
    async submit(_, player) {
      // It would find the player who is being added.
      clearTimeout(looking.current)
      // The whole form and the chosen answer make up the press, so changing any of them leads to a
      // fresh lookup instead of a repeat.
      const press = JSON.stringify([player, chosen])
      if (sent.current?.press === press) return add(player, sent.current.meant)
      const person = toSought(player)
      // Asked directly and not taken from the hook, whose answer may belong to what was typed
      // earlier.
      const [found = []] = await findPlayers(clubId, [person])
      // Example: a name is typed and submitted at once, so known is still null, but the lookup
      // finds a player. The submit is refused and he is shown; the next one finds the same id in
      // known and goes through.
      const meant = findMeant(found, chosen)
      // Sent before the lookup has answered, the form must not add a player whom the user has not seen.
      if (meant === undefined || (meant && meant.id !== known?.id)) {
        setTyped(person)
        // He may have signed up since the same was looked up.
        void refetch()
        throw new Refused(meant ? `Игрок «${meant.name}» уже есть. Проверьте, он ли это` : askWho(found))
      }
      // Kept before the adding starts, so it is still there if the request fails or its answer is
      // lost.
      sent.current = { press, meant }
      return add(player, meant)
    },
    // A member is not added again, so the message speaks of saved contacts instead.
    done: ({ name, isMember }) =>
      isMember ? `Контакты игрока "${name}" сохранены` : `Игрок "${name}" добавлен в клуб`,
    failed: 'Ошибка при добавлении игрока',
    onDone: onClose,
  })
  // Wraps the form's own field so that leaving it also starts a lookup. The form's onBlur is taken
  // out of the rest and called first, as ours would otherwise replace it.
  const text = (field: 'name' | 'phone' | 'telegram_username' | 'email') => {
    const { onBlur, ...input } = form.field(field)
    return {
      ...input,
      // toSought runs at once and only setTyped is delayed, so the lookup uses the values as they
      // were when the field was left.
      onBlur: (event: unknown) => {
        onBlur?.(event)
        // The press that took the focus may be on a button, which the result of the lookup would move away.
        looking.current = setTimeout(setTyped, PRESS_MS, toSought(form.values))
      },
    }
  }
  const { name, phone, email, telegram_username } = form.values
  // For a member only contacts can be saved: the past results are hidden, and the button is
  // blocked until a phone, an email or a Telegram name is given.
  const isMember = Boolean(known?.is_member)
  return (
    <SubmitForm
      form={form}
      action={isMember ? 'Сохранить контакты' : known ? 'Привязать к клубу' : 'Создать и добавить'}
      onCancel={onClose}
      isBlocked={!name.trim() || (isMember && !`${phone}${email}${telegram_username}`.trim())}
    >
      <TextInput
        label="Покерный ник"
        withAsterisk
        placeholder="SharkPlayer"
        data-autofocus
        autoComplete="off"
        {...text('name')}
      />
      <FieldRow>
        <TextInput label="Телефон" type="tel" autoComplete="off" {...text('phone')} />
        <TextInput
          label="Telegram"
          placeholder="@username"
          autoComplete="off"
          {...text('telegram_username')}
        />
      </FieldRow>
      <TextInput label="Email" type="email" autoComplete="off" {...text('email')} />
      {found.length > 0 && (
        <Alert color={known && !known.is_member ? 'live' : 'warning'} role="status">
          {describeFound(found, known, name)}
          <Group gap="sm" mt="xs" justify="space-between">
            {known && describeKnown(known)}
            <WhoIsIt name={name} found={found} known={known} onChoose={setChosen} />
          </Group>
        </Alert>
      )}
      {!isMember && (
        <>
          <SectionHeading level={4} title="Историческая статистика (сохраняется при турнирах)" />
          <FieldRow least="7.5rem">
            {PAST.map(([field, label]) => (
              <WholeNumberInput key={field} label={label} min={0} {...form.field(field)} />
            ))}
          </FieldRow>
        </>
      )}
    </SubmitForm>
  )
}
