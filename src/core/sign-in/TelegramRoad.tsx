import { Badge } from '@mantine/core'
import { TelegramLoginWidget, type TelegramLoginWidgetProps } from './TelegramLoginWidget.tsx'
import classes from './TelegramRoad.module.css'

/** The quickest way in, and why. */
export const TelegramRoad = (props: TelegramLoginWidgetProps) => (
  <section className={classes.road}>
    <header className={classes.heading}>
      <h2>Войти через Telegram</h2>
      <Badge variant="light">Рекомендуем</Badge>
      <p>Быстрый вход одним нажатием</p>
    </header>
    <TelegramLoginWidget {...props} />
  </section>
)
