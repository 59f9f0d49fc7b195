/*
 * Shows one player in a side sheet, with a field for his stack while he is in play and a button
 * for each action on offer. The sheet opens and closes by whether it is given an entry, but draws
 * from its own copy of the last one. Saving a stack or pressing an action closes the sheet first
 * and then hands the entry to the panel.
 */
import { Button, Group, TextInput } from '@mantine/core'
import { type FormEvent, useState } from 'react'
import { PlayerAvatar } from '@/player/PlayerAvatar.tsx'
import { SideSheet } from '@/ui/dialogs/SideSheet.tsx'
import { readWholeNumber } from '@/ui/inputs/typed-number.ts'
import { formatNumber } from '@/ui/text/format.ts'
import type { Entry } from '../queries.ts'
import type { EntryPanel } from '../use-entry-panel.tsx'
import { EntryDetails } from './EntryDetails.tsx'
import classes from './EntrySheet.module.css'
import { isInPlay } from './entries.ts'
import { findOffer, type RowAction } from './row-actions.ts'

interface EntrySheetProps {
  panel: EntryPanel
  /** Nobody: closed. */
  entry: Entry | undefined
  /** What tells him from somebody else of his name, by entry. */
  apart: ReadonlyMap<string, string>
  /**
   * Each gives at most what findOffer has for this player; where it has nothing, no button
   * appears.
   */
  rowActions: RowAction[]
  onClose: () => void
}

/** All that can be done with one player, in reach of the thumb. */
export function EntrySheet({ panel, entry, apart, rowActions, onClose }: EntrySheetProps) {
  // The closing sheet keeps its player while it slides away.
  const [last, setLast] = useState(entry)
  // Set while rendering, so React starts over with the new player before anything of the old one
  // is shown. The comparison ends the repetition, and undefined is skipped to keep the copy.
  if (entry && entry !== last) setLast(entry)
  // Nobody has been opened yet, so there is nothing to draw, not even a closed sheet.
  if (!last) return null
  return (
    <SideSheet
      opened={Boolean(entry)}
      onClose={onClose}
      title={
        <Group gap="md" wrap="nowrap">
          <PlayerAvatar player={last.player} size={48} drawn />
          <div>
            <div className={classes.name}>{last.player?.name ?? 'Без имени'}</div>
            <div className={classes.facts}>
              {apart.has(last.id) && <span>{apart.get(last.id)}</span>}
              <EntryDetails
                entry={last}
                playersPerTable={panel.tournament.players_per_table ?? undefined}
                boughtLabel={panel.boughtLabel}
              />
            </div>
          </div>
        </Group>
      }
    >
      {isInPlay(last) && (
        <StackField
          key={last.id}
          entry={last}
          onSave={(chips, since) => {
            onClose()
            // The entry as it was when the typing began goes along, so the panel can tell which
            // stack the count was made against.
            panel.actions.setChips(last, chips, since)
          }}
        />
      )}
      <div className={classes.actions}>
        {rowActions
          .flatMap((place) => findOffer(last, place) ?? [])
          .map(({ action, label, icon: Icon, tone }) => (
            <Button
              key={action}
              classNames={{ root: classes.action, label: classes.label }}
              variant={tone ? 'light' : 'default'}
              color={tone}
              data-tone={tone}
              leftSection={Icon && <Icon size={20} aria-hidden />}
              onClick={() => {
                onClose()
                panel.act(last, action)
              }}
            >
              {label}
            </Button>
          ))}
      </div>
    </SideSheet>
  )
}

interface StackFieldProps {
  entry: Entry
  /** `since` is how the entry was when the chips were counted. */
  onSave: (chips: number, since: Entry) => void
}

/** The stack as it was counted at the table. */
function StackField({ entry, onSave }: StackFieldProps) {
  // It stays as it was found: if the stack changes meanwhile, the next digit would stand behind the new one.
  const [found, setFound] = useState<{ text: string; since: Entry }>()
  // Text and entry are held as a pair from the first focus on; until then both follow the entry.
  const { text, since } = found ?? { text: formatNumber(entry.chips), since: entry }
  // Compared with the stack at the time of focus, not the present one, so a change from elsewhere
  // does not pass for typing.
  const isTyped = text !== formatNumber(since.chips)
  const counted = isTyped ? readWholeNumber(text) : undefined
  // Zero may be saved, the present stack may not. If 5000 was found, has become 6000 meanwhile and
  // 6000 is typed, there is nothing left to save.
  const isCounted = counted !== undefined && counted >= 0 && counted !== entry.chips
  const save = (event: FormEvent) => {
    event.preventDefault()
    if (isCounted) onSave(counted, since)
  }
  return (
    <form className={classes.stack} onSubmit={save}>
      <TextInput
        label="Стек"
        inputMode="numeric"
        value={text}
        onChange={({ currentTarget }) => setFound({ text: currentTarget.value, since })}
        onFocus={({ currentTarget }) => {
          // Holds the text before the first key is pressed. Leaving the field untouched lets go of
          // it again, and it follows the entry as before.
          setFound({ text, since })
          currentTarget.select()
        }}
        onBlur={() => isTyped || setFound(undefined)}
      />
      <Button type="submit" variant="default" disabled={!isCounted}>
        Сохранить
      </Button>
    </form>
  )
}
