/*
 * Bars a player from play: the form takes a player, a reason and a duration, and shows beforehand
 * what the ban would end for him. The draft is made in `BanDialog` and passed down to `BanForm`,
 * which submits it through `ban`. Success resets the draft, closes the dialog and reloads the list
 * of bans.
 */
import { Select, Textarea } from '@mantine/core'
import { type UseFormReturnType, useForm } from '@mantine/form'
import { backendClient } from '@/core/backend/backend-client.ts'
import { backendNow } from '@/core/backend/backend-time.ts'
import { SubmitForm } from '@/core/forms/SubmitForm.tsx'
import { useSubmitForm } from '@/core/forms/use-submit-form.ts'
import { Refused, unwrap } from '@/core/writing/write.ts'
import { EditorDialog } from '@/ui/dialogs/EditorDialog.tsx'
import { PlayerPicker } from '../PlayerPicker.tsx'
import type { PokerPlayer } from '../players.ts'
import { DURATIONS, type Duration, expiryOf } from './durations.ts'
import { EndedPlay } from './EndedPlay.tsx'
import { BANS, usePlayEndedByBan } from './queries.ts'

type Draft = { player: PokerPlayer | undefined; reason: string; duration: Duration }

const EMPTY: Draft = { player: undefined, reason: '', duration: 'permanent' }

/**
 * The end is counted from the backend's time at the moment of sending, not from when the dialog
 * was opened: one hour sent at 12:00 ends at 13:00. A refusal comes back as `error` in the answer
 * and is thrown; otherwise the result tells whether the player still has a hand to finish.
 */
async function ban({ player, reason, duration }: Draft) {
  const { error, is_waiting } = await unwrap(
    backendClient.rpc('ban_poker_player', {
      p_player_id: player?.id ?? '',
      p_reason: reason,
      p_expires_at: expiryOf(duration, backendNow()),
    }),
  )
  if (error) throw new Refused(error)
  return is_waiting
}

interface BanDialogProps {
  opened: boolean
  onClose: () => void
}

/** What was chosen in it stays for the next time, unless it was done. */
export function BanDialog(props: BanDialogProps) {
  // Held outside the content of the dialog, so the draft does not depend on `BanForm` staying
  // mounted.
  const draft = useForm<Draft>({
    initialValues: EMPTY,
    validate: {
      // A check yields false when the field is in order, and its message otherwise.
      player: (player) => !player && 'Выберите игрока',
      // A reason of spaces alone counts as empty.
      reason: (reason) => !reason.trim() && 'Укажите причину бана',
    },
    clearInputErrorOnChange: true,
  })
  return (
    <EditorDialog
      {...props}
      title="Заблокировать игрока"
      text="Игрок будет удален со всех столов и не сможет присоединяться к играм"
    >
      <BanForm draft={draft} onClose={props.onClose} />
    </EditorDialog>
  )
}

function BanForm({ draft, onClose }: { draft: UseFormReturnType<Draft>; onClose: () => void }) {
  const form = useSubmitForm({
    form: draft,
    stored: EMPTY,
    isFleeting: true,
    reloads: [BANS],
    submit: (_, typed) => ban(typed),
    // `isWaiting` is what `ban` returned. It adds a second line saying that he leaves the table
    // only after the hand.
    done: (isWaiting, { player }) => {
      const title = `Игрок ${player?.name} заблокирован`
      return isWaiting ? [title, 'Из-за стола он встанет после раздачи'] : title
    },
    onStored: draft.reset,
    onDone: onClose,
  })
  const { player, duration } = form.values
  // Asked again for each player and duration, and not at all while the id is empty. Submitting is
  // blocked while it loads, so that the losses can be seen before the ban is confirmed.
  const ended = usePlayEndedByBan(player?.id ?? '', duration)
  return (
    <SubmitForm form={form} action="Заблокировать" onCancel={onClose} isBlocked={ended.isLoading}>
      <PlayerPicker
        label="Поиск игрока"
        player={player}
        onPick={(player) => form.set({ player })}
        isOffered={({ is_banned }) => !is_banned}
        error={form.field('player').error}
      />
      <Textarea
        label="Причина блокировки"
        placeholder="Укажите причину..."
        rows={2}
        {...form.field('reason')}
      />
      <Select
        label="Срок блокировки"
        allowDeselect={false}
        data={DURATIONS.map(({ value, label }) => ({ value, label }))}
        {...form.field('duration')}
      />
      <EndedPlay ended={ended} />
    </SubmitForm>
  )
}
