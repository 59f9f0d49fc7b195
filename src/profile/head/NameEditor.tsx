/*
 * Shows the player's name with a pencil, and in its place a small form while it is being changed.
 * Submitting stores the name through `saveName`; Escape or the cross drops the draft.
 */
import { ActionIcon, TextInput } from '@mantine/core'
import { Check, Pencil, X } from 'lucide-react'
import { type FormEvent, useState } from 'react'
import type { Player } from '@/player/own-player.ts'
import { useProfileChanges } from '../actions.ts'
import classes from './NameEditor.module.css'

/** The player's name, which he changes where it stands. */
export function NameEditor({ player }: { player: Player }) {
  // Null means that nobody is editing. An empty string is a draft like any other, so the field can
  // be cleared without the form closing.
  const [name, setName] = useState<string | null>(null)
  /** What is being stored: he may type on meanwhile. */
  const [sent, setSent] = useState<string>()
  const { saveName } = useProfileChanges(player.id)
  // Has to stay below the hooks: React needs the same hooks in every render, whether the form is
  // open or not.
  if (name === null) {
    return (
      <h1 className={classes.name}>
        {player.name}
        <ActionIcon aria-label="Изменить имя" onClick={() => setName(player.name)}>
          <Pencil size={18} />
        </ActionIcon>
      </h1>
    )
  }
  const save = async (event: FormEvent) => {
    event.preventDefault()
    // Refuses a name of nothing but spaces. Other names are sent as typed, with any spaces around
    // them.
    if (!name.trim()) return
    setSent(name)
    const isStored = await saveName(name)
    // Clears the mark only if it is still this save's. When a second name has been sent meanwhile,
    // its spinner goes on.
    setSent((now) => (now === name ? undefined : now))
    // Closes the form only if the draft is still the stored name. If "Anna" was sent and he has
    // typed on to "Anna B", the form stays open with "Anna B". It also stays open when storing
    // fails, so the text isn't lost.
    if (isStored) setName((now) => (now === name ? null : now))
  }
  return (
    <form className={classes.editor} onSubmit={save}>
      <TextInput
        className={classes.field}
        aria-label="Имя"
        placeholder="Введите имя"
        maxLength={80}
        value={name}
        onChange={(event) => setName(event.currentTarget.value)}
        onKeyDown={(event) => event.key === 'Escape' && setName(null)}
        data-autofocus
        autoFocus
      />
      <ActionIcon
        type="submit"
        color="live"
        aria-label="Сохранить имя"
        loading={sent === name}
        disabled={!name.trim()}
      >
        <Check size={20} />
      </ActionIcon>
      <ActionIcon aria-label="Не менять имя" onClick={() => setName(null)}>
        <X size={20} />
      </ActionIcon>
    </form>
  )
}
