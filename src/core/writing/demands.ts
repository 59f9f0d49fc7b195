import { whenAtRest } from '@/ui/dialogs/hands.ts'

/** A club whose documents have to be accepted before it may see somebody's contacts. */
export interface StrictClub {
  id: string
  name: string
  primary_color: string | null
}

/** How the database refuses a change until the person has done something else, which he can do at once. */
export interface Demand {
  code: string
  message: string
  details: string
}

/** Accepting a club's documents, and adding an address to a guest's player. */
export const WANTS_CONSENT = 'PT428'
export const WANTS_EMAIL = 'PT426'

type Ask = (demand: Demand) => Promise<boolean>

function awaitHost() {
  let connect = (_: Ask) => {}
  const connected = new Promise<Ask>((resolve) => {
    connect = resolve
  })
  return { connect, connected }
}
const hosts = new Map([WANTS_CONSENT, WANTS_EMAIL].map((code) => [code, awaitHost()]))

/** The dialog for a demand plugs in here, perhaps after somebody's first press. `ask` gives true once it is met. */
export const connectDemand = (code: string, ask: Ask) => hosts.get(code)?.connect(ask)

/** Sends a change. Where the backend wants something else first, the person is asked for it, and it is sent again. */
export async function sendWithDemands<T>(send: () => Promise<T>): Promise<T> {
  try {
    return await send()
  } catch (error) {
    const demand = error as Partial<Demand> | null
    const host = hosts.get(demand?.code ?? '')
    if (!host || !demand?.details) throw error
    const ask = await host.connected
    await whenAtRest()
    if (!(await ask(demand as Demand))) throw error
    return sendWithDemands(send)
  }
}
