/*
 * Shows the two ways of registering side by side and holds the stack that they share, so a change
 * made beside the name also applies to the list.
 */
import { SimpleGrid } from '@mantine/core'
import { Flag } from 'lucide-react'
import { useLasting } from '@/ui/dialogs/left.ts'
import { EmptyState } from '@/ui/feedback/States.tsx'
import { Card } from '@/ui/surfaces/Card.tsx'
import type { EntryPanel } from '../use-entry-panel.tsx'
import { RegisterByList } from './RegisterByList.tsx'
import { RegisterByName } from './RegisterByName.tsx'

const USUAL_STACK = 10_000

interface RegisterFormsProps {
  panel: EntryPanel
  /** New players leave their phone and Telegram. */
  asksContacts?: boolean
}

/** One person by name, or a pasted list; both begin with the same stack. */
export function RegisterForms({ panel, asksContacts }: RegisterFormsProps) {
  // A starting stack of 0 counts as none and gives 10 000, too.
  const startingChips = panel.tournament.starting_chips || USUAL_STACK
  const begun = () => ({ chips: startingChips, instead: startingChips })
  const [typed, setTyped] = useLasting(`stack ${panel.tournament.id}`, begun)
  // A typed stack holds only for the starting stack it replaced: 15 000 typed over 10 000 gives
  // way once the tournament starts with 20 000.
  const chips = typed.instead === startingChips ? typed.chips : startingChips
  const setChips = (chips: number) => setTyped({ chips, instead: startingChips })
  // Stands below `useLasting`, as hooks have to run in every render.
  if (panel.isOver)
    return <EmptyState icon={Flag} title="Турнир завершён" text="Записать никого уже нельзя" />
  return (
    <SimpleGrid minColWidth="20rem" autoFlow="auto-fit">
      <Card title="Добавить игрока">
        <RegisterByName panel={panel} asksContacts={asksContacts} chips={chips} onChipsChange={setChips} />
      </Card>
      <Card title="Массовая регистрация">
        <RegisterByList panel={panel} chips={chips} />
      </Card>
    </SimpleGrid>
  )
}
