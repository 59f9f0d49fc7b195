import pg from 'pg'
import { connectTo } from './connection.ts'

/** Listening needs a connection of its own; a lost one is opened again until the listener leaves. */
export async function listenOnServer(
  address: string,
  channel: string,
  heard: (payload: string) => void,
  resumed: () => void,
) {
  let isWanted = false
  let client: pg.Client
  const connect = async () => {
    client = new pg.Client(connectTo(address))
    client.on('notification', (notice) => isWanted && heard(notice.payload ?? ''))
    // The end follows each error, also that of a connection which was never made.
    client.on('error', () => {})
    client.once('end', () => setTimeout(reconnect, 500).unref())
    await client.connect()
    await client.query(`listen ${pg.escapeIdentifier(channel)}`)
  }
  const reconnect = () => isWanted && connect().then(resumed, () => client.end())
  await connect()
  isWanted = true
  return async () => {
    isWanted = false
    // Its answer is not waited for: a host that has vanished gives none.
    void client.end()
  }
}
