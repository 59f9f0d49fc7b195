import { NoAnswer, postToService } from '../outside.ts'

/** Where Telegram listens; a setting, so that a recorder can stand in its place. */
const server = () => process.env.TELEGRAM_API_URL || 'https://api.telegram.org'

/** The address of one of the bot's methods. It holds the token, which may lead nowhere else, and goes into no log and no answer. */
const botAddress = (token: string, method: string) =>
  `${server()}/bot${token.replace(/[^\w:-]/g, '')}/${method}`

interface Answer<Result> {
  ok: boolean
  result?: Result
  /** Why not: a status, and Telegram's words. */
  error_code?: number
  description?: string
  /**
   * The seconds after which a bot that has asked too much may ask again; the number that a group has got as it grew, under which
   * it is asked for by itself.
   */
  parameters?: { retry_after?: number; migrate_to_chat_id?: number }
  /** The new number, where the chat that was asked for has one. */
  movedTo?: string
  /** Nothing but a disturbance came back, or nothing at all. */
  isSilent?: boolean
  /** Whether Telegram may have done it all the same. */
  mayBeDone?: boolean
}

export type BotQuestion = Record<string, unknown> & { chat_id?: string }

const SILENCE = { ok: false, isSilent: true, mayBeDone: true, description: 'Telegram не отвечает' }

/** Asks Telegram on behalf of a bot. No answer in time is an answer, too. */
export async function callBot<Result = unknown>(
  token: string,
  method: string,
  body: BotQuestion = {},
  limitMs = 10_000,
): Promise<Answer<Result>> {
  try {
    const answer = await postToService(new URL(botAddress(token, method)), {
      headers: { 'content-type': 'application/json' },
      body: JSON.stringify(body),
      limitMs,
    })
    const read = (await answer.json()) as Answer<Result>
    const moved = read.parameters?.migrate_to_chat_id
    if (moved && body.chat_id !== String(moved)) {
      const movedTo = String(moved)
      return { movedTo, ...(await callBot<Result>(token, method, { ...body, chat_id: movedTo }, limitMs)) }
    }
    return (read.error_code ?? 0) < 500 ? read : SILENCE
  } catch (error) {
    return { ...SILENCE, mayBeDone: !(error instanceof NoAnswer) || error.wasSent }
  }
}
