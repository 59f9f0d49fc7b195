import { Badge } from '@mantine/core'
import { Card } from '@/ui/surfaces/Card.tsx'
import { TelegramLoginWidget, type TelegramLoginWidgetProps } from './TelegramLoginWidget.tsx'

/** The quickest way in, and why. */
export const TelegramRoad = (props: TelegramLoginWidgetProps) => (
  <Card
    title="Войти через Telegram"
    caption="Быстрый вход одним нажатием"
    level={2}
    actions={<Badge>Рекомендуем</Badge>}
  >
    <TelegramLoginWidget {...props} />
  </Card>
)
