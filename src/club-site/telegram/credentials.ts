export const MAY_NOT_POST = 'Бот не может писать в этот канал. Добавьте его туда администратором'

/** What Telegram's short refusals mean, and what helps. */
const REMEDIES: [refusal: RegExp, remedy: string][] = [
  [/^(Unauthorized|Not Found)/, 'Telegram не знает такого токена. Возьмите действующий у @BotFather'],
  [/chat not found/, 'Telegram не находит этот канал. Проверьте его имя'],
  [/not a member|kicked|rights|inaccessible/, MAY_NOT_POST],
]

/** Telegram's refusal, with what the user can do about it. */
export function tellRefusal(description = 'Telegram отказал без объяснения'): string {
  const [, remedy] = REMEDIES.find(([refusal]) => refusal.test(description)) ?? []
  return remedy ? `${remedy} (${description})` : description
}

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
