/*
 * Puts the diamond section together: totals on top, and below them three tabs for the players, the
 * operations and the history. The open tab lives in the address, and finishing an operation or a
 * mass bonus switches it to the players. The totals are loaded once here and also give the mass
 * bonus its number of players.
 */
import { SimpleGrid, Stack } from '@mantine/core'
import { useQueryClient } from '@tanstack/react-query'
import { useState } from 'react'
import { useChoiceInAddress } from '@/core/site/filter-in-address.ts'
import { RefreshButton } from '@/ui/feedback/RefreshButton.tsx'
import { Figures } from '@/ui/figures/Figures.tsx'
import { PanelTabs } from '@/ui/surfaces/PanelTabs.tsx'
import { SectionHeading } from '@/ui/surfaces/SectionHeading.tsx'
import { formatKnown } from '@/ui/text/format.ts'
import { useBalanceTotals } from '../queries.ts'
import { DiamondHistory } from './DiamondHistory.tsx'
import { DiamondPlayers } from './DiamondPlayers.tsx'
import { MassBonus } from './MassBonus.tsx'
import type { Operation } from './movements.ts'
import { PlayerOperation } from './PlayerOperation.tsx'
import { PriceNotes } from './PriceNotes.tsx'

/**
 * These values are the ids of the tabs, the choices in the address and the keys of `contents`. A
 * new part needs an entry there too, or `contents[value]` no longer compiles.
 */
const PARTS = [
  { value: 'players', label: 'Игроки' },
  { value: 'operations', label: 'Операции' },
  { value: 'history', label: 'История' },
] as const

/** Everybody's diamonds: who has how many, what is added or taken, what has moved. */
export default function DiamondManagement() {
  const queries = useQueryClient()
  // Undefined until loaded; the figures and `MassBonus` are handed that as it is.
  const { data: totals } = useBalanceTotals()
  const [part, openPart] = useChoiceInAddress('part', PARTS)
  // Kept here and not in `PlayerOperation`, so the chosen operation survives if that tab's content
  // is unmounted.
  const [operation, setOperation] = useState<Operation>('admin_add')
  const showPlayers = () => openPart('players')
  // Creating these elements runs none of the three components; a part starts its queries when
  // `PanelTabs` renders it.
  const contents = {
    players: <DiamondPlayers />,
    operations: (
      <SimpleGrid minColWidth="20rem" autoFlow="auto-fit">
        <PlayerOperation operation={operation} onOperation={setOperation} onDone={showPlayers} />
        <Stack gap="md">
          <MassBonus players={totals?.players} onDone={showPlayers} />
          <PriceNotes />
        </Stack>
      </SimpleGrid>
    ),
    history: <DiamondHistory />,
  }
  // The refresh button refetches the queries in use on the page, however fresh they are, and not
  // just the totals. Queries without a mounted component are left alone.
  return (
    <Stack gap="lg">
      <SectionHeading title="Управление алмазами" caption="Курс: 100 ₽ = 500 💎">
        <RefreshButton onClick={() => queries.refetchQueries({ type: 'active' })} />
      </SectionHeading>
      <Figures
        isAboveList
        items={[
          ['Всего алмазов', formatKnown(totals?.diamonds)],
          ['Куплено', formatKnown(totals?.purchased)],
          ['Потрачено', formatKnown(totals?.spent)],
          ['Выиграно', formatKnown(totals?.diamonds_won)],
          ['С балансом', formatKnown(totals?.with_diamonds)],
          ['За сегодня', formatKnown(totals?.movements_today)],
        ]}
      />
      <PanelTabs
        label="Алмазы"
        value={part}
        onChange={(id) => openPart(id as typeof part)}
        tabs={PARTS.map(({ value, label }) => ({ id: value, label, content: contents[value] }))}
      />
    </Stack>
  )
}
