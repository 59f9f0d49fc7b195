/*
 * Frames the Telegram widget as the recommended way in, or renders nothing once the bot is known
 * to be missing.
 */
import { Badge } from '@mantine/core'
import { useEffect } from 'react'
import { Card } from '@/ui/surfaces/Card.tsx'
import { useBot } from '../../site/use-bot.ts'
import { TelegramLoginWidget, type TelegramLoginWidgetProps } from './TelegramLoginWidget.tsx'

/** The quickest way in, and why; nothing where there is no bot. */
export function TelegramRoad(props: TelegramLoginWidgetProps) {
  const { clubId, onMissing } = props
  const isMissing = useBot(clubId).data?.is_missing
  // The widget isn't rendered in this case and can't report it, so `onMissing` is called from
  // here.
  useEffect(() => {
    if (isMissing) onMissing?.()
  }, [isMissing, onMissing])
  if (isMissing) return null
  return (
    <Card
      title="Войти через Telegram"
      caption="Быстрый вход одним нажатием"
      level={2}
      actions={<Badge>Рекомендуем</Badge>}
    >
      <TelegramLoginWidget {...props} />
    </Card>
  )
}
