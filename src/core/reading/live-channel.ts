import type { openChannel } from './channel.ts'
import type { Feed } from './feeds.ts'

export interface Change {
  table: string
  eventType: 'INSERT' | 'UPDATE' | 'DELETE'
  new: Record<string, unknown>
  old: Record<string, unknown>
}

export interface Follower {
  changed(change: Change): void
  /** Changes are heard from now on; those before it were not. */
  joined?(): void
  /** The connection is gone; the client goes on trying. */
  lost?(): void
}

interface SharedChannel {
  feeds: string
  followers: Set<Follower>
  channel?: ReturnType<typeof openChannel>
  opening?: ReturnType<typeof setTimeout>
  state: 'opening' | 'joined' | 'lost'
}

/** Screens come and go in quick succession; a channel is worth opening only for one that stays. */
const OPEN_AFTER_MS = 100
const RETRY_MS = 10_000

const channels = new Map<string, SharedChannel>()

async function open(name: string, feeds: Feed[], shared: SharedChannel) {
  const { followers } = shared
  const lost = () => {
    shared.state = 'lost'
    for (const follower of followers) follower.lost?.()
  }
  // Loaded only now, so that it doesn't hold up what the page shows first.
  const line = await import('./channel.ts').catch(() => undefined)
  if (!followers.size) return
  if (!line) {
    shared.opening = setTimeout(() => open(name, feeds, shared), RETRY_MS)
    return lost()
  }
  shared.channel = line.openChannel(name, {
    hearsChanges: true,
    listen(channel) {
      for (const { table, filter, event = '*' } of feeds) {
        channel.on(
          'postgres_changes' as never,
          { event, schema: 'public', table, ...(filter && { filter }) } as never,
          ((change: Change) => {
            for (const follower of followers) follower.changed(change)
          }) as never,
        )
      }
    },
    joined() {
      shared.state = 'joined'
      for (const follower of followers) follower.joined?.()
    },
    lost,
  })
}

/**
 * Follows tables over one channel a name, however many screens ask for it: opened for the first,
 * removed with the last. Call the result to stop.
 */
export function followChanges(
  subject: string,
  feeds: Feed[],
  follower: Follower,
  openAfterMs = OPEN_AFTER_MS,
): () => void {
  const wanted = JSON.stringify(feeds)
  let name = subject
  // Other tables under the same name get a channel of their own.
  while ((channels.get(name)?.feeds ?? wanted) !== wanted) name += '+'
  let shared = channels.get(name)
  if (!shared) {
    const created: SharedChannel = { feeds: wanted, followers: new Set(), state: 'opening' }
    created.opening = setTimeout(() => open(name, feeds, created), openAfterMs)
    channels.set(name, created)
    shared = created
  }
  const { followers } = shared
  followers.add(follower)
  if (shared.state === 'lost') follower.lost?.()
  else if (shared.state === 'joined') queueMicrotask(() => followers.has(follower) && follower.joined?.())
  return () => {
    followers.delete(follower)
    if (followers.size) return
    clearTimeout(shared.opening)
    if (channels.get(name) === shared) channels.delete(name)
    shared.channel?.close()
  }
}
