/** Whether a text looks like what @BotFather gives: the bot's number, a colon and its secret. */
export const isBotToken = (text: string) => /^\d+:[\w-]{30,}$/.test(text)

const CHANNEL_LINK = /^(?:https?:\/\/)?(?:t|telegram)\.me\/(?:s\/)?/i

/**
 * A channel as bots call it, «@name» or its number, from what people copy: often its link. An empty text means no
 * channel, and undefined that there is none of this kind.
 */
export function readChannel(text: string): string | undefined {
  const typed = text.trim()
  if (!typed || /^-?\d+$/.test(typed)) return typed
  const name = typed.replace(CHANNEL_LINK, '').replace(/^@/, '').replace(/\/.*$/, '')
  return /^[a-z]\w{3,31}$/i.test(name) ? `@${name}` : undefined
}
