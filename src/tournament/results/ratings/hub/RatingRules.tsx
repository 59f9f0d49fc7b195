/*
 * Builds the list of rules as sentences from the current rating settings, so the figures in the
 * text follow the configuration.
 */
import { List } from '@mantine/core'
import { Card } from '@/ui/surfaces/Card.tsx'
import { formatNumber } from '@/ui/text/format.ts'
import { pointsPer1000, type RatingSystemSettings } from '../../rating-settings.ts'
import { useRatingSystemConfig } from '../../use-rating-settings.ts'

/**
 * Returns four sentences, or five when either multiplier is nonzero: with 0 for a rebuy and 5 for
 * an addon the extra line still appears and reads +0 and +5. The sentences also serve as React
 * keys, so they must differ from one another.
 */
const describeRules = (settings: RatingSystemSettings) => [
  'Новые игроки получают 100 баллов при регистрации',
  `Каждые 1000 ₽ взносов, ребаев и аддонов дают фонду турнира ${formatNumber(pointsPer1000(settings))} RPS`,
  'Фонд делят призовые места по таблице выплат турнира',
  ...(settings.rebuy_multiplier || settings.addon_multiplier
    ? [
        `Призёры получают +${settings.rebuy_multiplier} за каждый ребай и +${settings.addon_multiplier} за аддон`,
      ]
    : []),
  'Рейтинг не может быть меньше 0 баллов',
]

/** What the points follow from, as it is set now. */
export const RatingRules = () => (
  <Card title="Как работает система RPS">
    <List withPadding spacing="sm">
      {describeRules(useRatingSystemConfig().config).map((rule) => (
        <List.Item key={rule}>{rule}</List.Item>
      ))}
    </List>
  </Card>
)
