/*
 * Chooses which tournament in play is managed and shows it below the select. The choice lives in
 * the address; when there is none, the first one listed is used and written back. The list only
 * fills the select: a chosen tournament that has left it stays on screen until another is picked.
 * The key on the managed part starts its state afresh for each tournament.
 */
import { Group, Stack } from '@mantine/core'
import { useEffect } from 'react'
import { useFilterInAddress } from '@/core/site/filter-in-address.ts'
import { QueryState } from '@/ui/feedback/QueryState.tsx'
import { RefreshButton } from '@/ui/feedback/RefreshButton.tsx'
import { EmptyState, WaitingRows } from '@/ui/feedback/States.tsx'
import { PlainSelect } from '@/ui/inputs/PlainSelect.tsx'
import { SectionHeading } from '@/ui/surfaces/SectionHeading.tsx'
import { statusLabel } from '../../tournaments/OnlineStatusBadge.tsx'
import { useTournamentsInPlay } from '../live-tools/queries.ts'
import { ManagedTournament } from './ManagedTournament.tsx'

/** Steps into a running online tournament by hand: seats, stacks, tables. */
export default function OnlineTournamentManagerTab() {
  const query = useTournamentsInPlay()
  const [chosen, choose] = useFilterInAddress('tournament')
  const inPlay = query.data ?? []
  // The fallback is used right away, before the effect has put it into the address. It is
  // undefined only when nothing is chosen and nothing is listed.
  const id = chosen ?? inPlay[0]?.id
  // Once chosen it stays, so that no other tournament slips under the finger when this one ends.
  useEffect(() => {
    // Fills an empty choice and never replaces one.
    if (!chosen && id) choose(id)
  }, [chosen, id, choose])

  // Also reached while the list is loading or has failed, which QueryState tells apart from a list
  // that is empty.
  if (!id)
    return (
      <Stack gap="lg">
        <SectionHeading title="Управление турниром" caption="Выберите турнир для управления" />
        <QueryState query={query} waiting={<WaitingRows />}>
          {() => (
            <EmptyState
              title="Нет активных турниров"
              text="Запустите турнир в разделе «Турниры»: он появится здесь."
            >
              <RefreshButton label="Обновить список" onClick={query.refetch} />
            </EmptyState>
          )}
        </QueryState>
      </Stack>
    )
  // A select can only show a value it has an option for. When the chosen tournament is no longer
  // listed, the value becomes empty and a matching first option is added for it.
  const isListed = inPlay.some((tournament) => tournament.id === id)
  return (
    <Stack gap="lg">
      {inPlay.length > 0 && (
        <Group gap="sm">
          Турнир:
          <PlainSelect
            label="Турнир"
            value={isListed ? id : ''}
            onChange={choose}
            options={[
              ...(isListed ? [] : [{ value: '', label: 'Выберите турнир' }]),
              ...inPlay.map(({ id, name, status }) => ({
                value: id,
                label: `${name} (${statusLabel(status)})`,
              })),
            ]}
          />
        </Group>
      )}
      <ManagedTournament key={id} id={id} />
    </Stack>
  )
}
