/*
 * Lists registered players who still await confirmation, and confirms or removes them singly,
 * ticked together or all at once. The ticks are stored as a set of ids and matched against the
 * current list on every render. While somebody is ticked, the heading shows the actions for the
 * selection in place of the caller's children and the button for everybody. The writes themselves
 * belong to the panel's actions.
 */
import { Badge, Button, Group, Stack } from '@mantine/core'
import { Check, Trash2, UserCheck } from 'lucide-react'
import { type ReactNode, useState } from 'react'
import { confirm } from '@/ui/dialogs/confirm.tsx'
import { EmptyState } from '@/ui/feedback/States.tsx'
import { SelectAll } from '@/ui/lists/SelectAll.tsx'
import { SectionHeading } from '@/ui/surfaces/SectionHeading.tsx'
import { counted } from '@/ui/text/format.ts'
import { EntryList } from '../entries/EntryList.tsx'
import { nameEntries } from '../entries/entry-names.ts'
import type { EntryPanel } from '../use-entry-panel.tsx'

interface RegisteredPlayersProps {
  panel: EntryPanel
  caption?: string
  emptyText?: string
  /** What confirms everybody at once; without it each is confirmed alone. */
  confirmAll?: string
  /** Several can be ticked, and confirmed or removed together. */
  isSelectable?: boolean
  /** What is done to those who are ticked. */
  selectedActions?: readonly [confirm: string, remove: string]
  /** Whoever is confirmed together with all gets the starting stack, whatever he had. */
  allStartAfresh?: boolean
  /** Badges and buttons that concern the whole list. */
  children?: ReactNode
}

const REGISTRATIONS = ['регистрацию', 'регистрации', 'регистраций'] as const

/** Who has registered and not come yet. */
export function RegisteredPlayers(props: RegisteredPlayersProps) {
  const { panel, caption, emptyText, confirmAll, isSelectable, allStartAfresh, children } = props
  const { lists, actions, isOver } = panel
  // Fallback labels for callers that make the list selectable without naming the two buttons.
  const [confirmSelected, removeSelected] = props.selectedActions ?? ['Подтвердить', 'Удалить']
  const { registered } = lists
  // The set is replaced and never changed in place; React compares by identity and would miss a
  // mutation.
  const [ids, setIds] = useState<ReadonlySet<string>>(new Set())
  // Who was confirmed or removed meanwhile is no longer among them.
  const selected = registered.filter(({ id }) => ids.has(id))
  // Runs a bulk write and clears the ticks afterwards.
  const answer = async (work: Promise<unknown>) => {
    // A result of undefined keeps the ticks, so the same players can be tried again without being
    // picked anew.
    if ((await work) !== undefined) setIds(new Set())
  }
  // Names everyone concerned before asking. Declining leaves the ticks as they were.
  const remove = async () => {
    const question = {
      title: `Удалить ${counted(selected.length, REGISTRATIONS)}?`,
      text: selected.map(nameEntries(panel.entries, panel.tournament.players_per_table)).join(', '),
      action: 'Удалить',
      danger: true,
    }
    // Uses the selection from the render in which the button was pressed, so the players removed
    // are the ones named in the question, even if the list changed while the dialog was open.
    if (await confirm(question)) answer(actions.removeRegistrations(selected))
  }
  // Once the tournament is over the confirm buttons disappear, but removing ticked players stays
  // possible. Ticked players are confirmed with a literal true where the button for everybody
  // passes allStartAfresh, so for them a fresh stack does not depend on the caller. Without
  // isSelectable the list gets no selection at all and draws no choice.
  return (
    <Stack gap="md">
      <SectionHeading level={3} title="Ожидают подтверждения" caption={caption}>
        {selected.length ? (
          <>
            <Badge size="lg" variant="default">
              Выбрано: {selected.length}
            </Badge>
            {!isOver && (
              <Button
                leftSection={<Check size={18} aria-hidden />}
                onClick={() => answer(actions.confirm(selected, true))}
              >
                {confirmSelected}
              </Button>
            )}
            <Button
              variant="light"
              color="danger"
              leftSection={<Trash2 size={18} aria-hidden />}
              onClick={remove}
            >
              {removeSelected}
            </Button>
          </>
        ) : (
          <>
            {children}
            {confirmAll && !isOver && registered.length > 0 && (
              <Button
                leftSection={<Check size={18} aria-hidden />}
                onClick={() => actions.confirm(registered, allStartAfresh)}
              >
                {confirmAll} ({registered.length})
              </Button>
            )}
          </>
        )}
      </SectionHeading>
      {isSelectable && registered.length > 0 && (
        <Group px="md">
          <SelectAll rows={registered} selection={[ids, setIds]} showsLabel label="Выбрать всех" />
        </Group>
      )}
      <EntryList
        panel={panel}
        entries={registered}
        rowActions={panel.rowActions.registered}
        selection={isSelectable ? [ids, setIds] : undefined}
        empty={<EmptyState icon={UserCheck} title="Нет ожидающих игроков" text={emptyText} />}
      />
    </Stack>
  )
}
