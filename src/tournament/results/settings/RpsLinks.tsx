/*
 * Shows how the selected tournament is tied to the ratings: three checks of the link on one card,
 * and the format and fees on the other. Nothing can be edited here, and without a tournament there
 * is only a hint to choose one.
 */
import { SimpleGrid } from '@mantine/core'
import { Link2 } from 'lucide-react'
import { EmptyState } from '@/ui/feedback/States.tsx'
import { Facts } from '@/ui/figures/Facts.tsx'
import { Card } from '@/ui/surfaces/Card.tsx'
import { SectionHeading } from '@/ui/surfaces/SectionHeading.tsx'
import { formatRubles } from '@/ui/text/format.ts'
import { addonFee, entryFee, reentryFee } from '../../record/fields.ts'
import { formatName } from '../../record/formats.ts'
import { RpsChecks } from './RpsChecks.tsx'
import type { RpsPartProps } from './RpsOverview.tsx'

/**
 * For rebuys and add-ons a fee of 0 reads as «Нет». The entry fee does not go through here, so a
 * free entry still shows as a sum in rubles.
 */
const formatFee = (fee: number) => (fee ? formatRubles(fee) : 'Нет')

/** How the tournament and the ratings hang together. */
export function RpsLinks({ tournament, rps }: RpsPartProps) {
  if (!tournament)
    return (
      <EmptyState
        icon={Link2}
        title="Нет активного турнира"
        text="Выберите турнир для просмотра параметров интеграции"
      />
    )
  // The labels go by position: prizes linked to points, automatic calculation, figures up to date.
  // The first check needs at least one paid place and a pool above 0.
  return (
    <>
      <SectionHeading title="Интеграция RPS с турниром" />
      <SimpleGrid minColWidth="20rem" autoFlow="auto-fit" verticalSpacing="lg">
        <Card title="Статус интеграции">
          <RpsChecks
            rps={rps}
            labels={['Связь RPS ↔ Призы', 'Автоматический расчёт рейтинга', 'Синхронизация с турниром']}
          />
        </Card>
        <Card title="Параметры для турнира">
          <Facts
            items={[
              ['Формат турнира', formatName(tournament.tournament_format)],
              ['Бай-ин', formatRubles(entryFee(tournament))],
              ['Ребай', formatFee(reentryFee(tournament))],
              ['Аддон', formatFee(addonFee(tournament))],
            ]}
          />
        </Card>
      </SimpleGrid>
    </>
  )
}
