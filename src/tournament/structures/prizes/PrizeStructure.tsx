import { Stack } from '@mantine/core'
import { QueryState } from '@/ui/feedback/QueryState.tsx'
import { WaitingRows } from '@/ui/feedback/States.tsx'
import { usePrizes } from '../queries.ts'
import { PrizePlaces } from './PrizePlaces.tsx'

interface PrizeStructureProps {
  tournamentId: string
  /** Analysis leaves out the settings, and stores nothing unless it is told to. */
  mode?: 'management' | 'analysis'
  title?: string
  /** Roubles that were paid in: then each place also says its share of them. */
  revenue?: number
}

/** A tournament's paid places and what each is worth. */
export function PrizeStructure({
  tournamentId,
  mode = 'management',
  title = 'Призовые места',
  revenue,
}: PrizeStructureProps) {
  const query = usePrizes(tournamentId)
  return (
    <Stack component="section" gap="lg">
      <QueryState
        query={query}
        failed="Не удалось загрузить призовые места"
        waiting={<WaitingRows count={6} />}
      >
        {(data) => (
          <PrizePlaces
            key={tournamentId}
            data={data}
            isManaged={mode === 'management'}
            title={title}
            revenue={revenue}
          />
        )}
      </QueryState>
    </Stack>
  )
}
