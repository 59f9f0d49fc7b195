/*
 * Shows one archived tournament as a card with its start date, an archive badge, the entry fee and
 * the status, where a status that isFinished does not accept appears as its raw code.
 */
import { Badge } from '@mantine/core'
import { Card } from '@/ui/Card.tsx'
import { Figures } from '@/ui/Figures.tsx'
import { formatDate, formatMoney } from '@/ui/format.ts'
import { entryFee } from '../record/fields.ts'
import { isFinished } from '../record/statuses.ts'
import type { Tournament } from './queries.ts'

export const ArchivedCard = ({ tournament }: { tournament: Tournament }) => (
  <Card
    title={tournament.name}
    caption={formatDate(tournament.start_time)}
    actions={<Badge variant="default">Архив</Badge>}
  >
    <Figures
      isPlain
      items={[
        ['Взнос', formatMoney(entryFee(tournament))],
        ['Статус', isFinished(tournament.status) ? 'Завершён' : tournament.status],
      ]}
    />
  </Card>
)
