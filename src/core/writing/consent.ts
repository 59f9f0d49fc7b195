/** A club whose documents have to be accepted before it may see somebody's contacts. */
export interface StrictClub {
  id: string
  name: string
  primary_color: string | null
}

type Ask = (club: StrictClub) => Promise<boolean>

let ask: Ask | undefined
let connect = () => {}
const isConnected = new Promise<void>((resolve) => {
  connect = resolve
})

/** The page that shows the documents plugs in here, perhaps after somebody's first press. True once they are accepted. */
export const connectConsents = (next: Ask) => {
  ask = next
  connect()
}

/** What the database refuses a change with until then. */
const CONSENT_FIRST = 'PT428'

/** Sends a change. Where the backend wants a club's documents accepted first, the person reads them, and it is sent again. */
export async function sendWithConsent<T>(send: () => Promise<T>): Promise<T> {
  try {
    return await send()
  } catch (error) {
    const { code, details } = (error ?? {}) as { code?: string; details?: string }
    if (code !== CONSENT_FIRST || !details) throw error
    await isConnected
    if (!(await ask?.(JSON.parse(details)))) throw error
    return send()
  }
}
