/*
 * Sums up the current state of the rating settings in three cards: the tournament, the conversion
 * rate, and the checks of the link between them. It only reads the rps state, and it also works
 * with no tournament selected, leaving out the note about the active one.
 */
import { Alert, SimpleGrid } from '@mantine/core'
import { Facts } from '@/ui/figures/Facts.tsx'
import { Card } from '@/ui/surfaces/Card.tsx'
import { counted, formatNumber, formatRubles } from '@/ui/text/format.ts'
import { entryFee } from '../../record/fields.ts'
import { formatRps } from '../../record/money.ts'
import type { Tournament } from '../../record/queries.ts'
import { pointsPer1000 } from '../rating-settings.ts'
import { RpsChecks } from './RpsChecks.tsx'
import type { TournamentRps } from './use-tournament-rps.ts'

/**
 * What the settings page hands to its tabs; the sibling parts import this type from here.
 */
export interface RpsPartProps {
  /**
   * Must be passed even when it is undefined, so a part cannot be left without it by oversight and
   * has to deal with no selection.
   */
  tournament: Tournament | undefined
  /**
   * The same object for every part; its handlers change what the others show.
   */
  rps: TournamentRps
}

/**
 * With no tournament the fee reaches formatRubles as undefined, so that function has to accept a
 * missing sum.
 */
export const RpsOverview = ({ tournament, rps }: RpsPartProps) => (
  <>
    <SimpleGrid minColWidth="18rem" autoFlow="auto-fit" verticalSpacing="lg">
      <Card title="Турнир">
        <Facts
          items={[
            ['Игроки', rps.players],
            ['Бай-ин', formatRubles(tournament && entryFee(tournament))],
            ['RPS пул', formatRps(rps.pool)],
          ]}
        />
      </Card>
      <Card title="Pool-Based RPS система">
        <Facts
          items={[
            ['Очков в фонде', formatNumber(rps.pool)],
            ['Коэффициент', `1000₽ = ${counted(pointsPer1000(rps.config), ['очко', 'очка', 'очков'])}`],
            ['Система', 'Pool-Based'],
          ]}
        />
      </Card>
      <Card title="Интеграция">
        <RpsChecks rps={rps} labels={['RPS ↔ Призы', 'Автоматический расчёт', 'Синхронизация']} />
      </Card>
    </SimpleGrid>
    {tournament && (
      <Alert color="gray">
        <strong>Турнир активен:</strong> Изменения настроек рейтингов будут применены к текущему турниру "
        {tournament.name}". Новая Pool-Based система автоматически рассчитывает очки на основе призового фонда
        турнира.
        <br />
        <strong>💡 Совет:</strong> Используйте кнопку "Пересчитать рейтинги" во вкладке "Анализ" для пересчета
        существующих турниров с новой системой.
      </Alert>
    )}
  </>
)
