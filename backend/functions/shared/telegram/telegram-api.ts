/** Where Telegram listens; a setting, so that a recorder can stand in its place. */
const server = () => process.env.TELEGRAM_API_URL || 'https://api.telegram.org'

/** The address of one of the bot's methods. It holds the token, so it goes into no log and no answer. */
const botAddress = (token: string, method: string) => `${server()}/bot${token}/${method}`

interface Answer<Result> {
  ok: boolean
  result?: Result
  /** Why not: a status, and Telegram's words. */
  error_code?: number
  description?: string
  /** No answer came in time, so that nothing is known. */
  isSilent?: boolean
}

/** Asks Telegram on behalf of a bot. No answer in time is an answer, too. */
export async function callBot<Result = unknown>(
  token: string,
  method: string,
  body: object = {},
  longestAnswerMs = 10_000,
): Promise<Answer<Result>> {
  try {
    const answer = await fetch(botAddress(token, method), {
      method: 'POST',
      headers: { 'content-type': 'application/json' },
      body: JSON.stringify(body),
      signal: AbortSignal.timeout(longestAnswerMs),
    })
    return (await answer.json()) as Answer<Result>
  } catch {
    return { ok: false, isSilent: true, description: 'Telegram не отвечает' }
  }
}
