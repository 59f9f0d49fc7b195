import { Anchor } from '@mantine/core'

/** Telegram's own bot, with which every other bot is made. */
export const BotFather = () => (
  <Anchor href="https://t.me/BotFather" target="_blank" rel="noopener noreferrer">
    @BotFather
  </Anchor>
)
