import type { IncomingMessage } from 'node:http'
import type { Duplex } from 'node:stream'
import { followSessions } from './auth/open-sessions.ts'
import { createAuthService } from './auth/service.ts'
import type { Caller } from './database/database.ts'
import { createFunctionsService } from './functions/service.ts'
import { findOrigin, json, type Outgoing, Refusal, type Resources, type Service } from './http/exchange.ts'
import { type Door, type Exchange, openDoor } from './http/front-door.ts'
import { createStaticFiles } from './http/static-files.ts'
import { passOver, readBody } from './http/wire.ts'
import { watchDisk } from './limits/disk.ts'
import { createProcessQueue } from './limits/fair-queue.ts'
import { createLimits, KB, MB } from './limits/limits.ts'
import { askerOf, findPeer, lineOf } from './limits/peers.ts'
import { createRealtime } from './realtime/service.ts'
import { createRestService } from './rest/service.ts'
import { createStorageService, isUpload } from './storage/service.ts'

interface Offer {
  service: Service
  /** The largest body that a member may send, in bytes; files are the storage's own matter. */
  limit: number
  /** How this service's clients are told that their token is no longer good. */
  badToken: Outgoing
  /** What is open without the application's key, such as links in letters. */
  open?: RegExp
  /** Whether a file comes, which is never read as a whole. */
  takesFile?(method: string, path: string): boolean
}

/** Lists are sent by members only. */
const VISITORS_LIMIT = 64 * KB
/** The functions store the results of whole seasons. */
const OWN_LIMIT = 32 * MB

const EXPIRED = 'JWT expired or not valid'
const NOTHING = Buffer.alloc(0)

type Upgrade = (request: IncomingMessage, socket: Duplex, head: Buffer) => boolean

/**
 * Everything behind one address: the services, the realtime connections and the built application. Other WebSockets
 * are offered to `upgrade`.
 */
export async function startBackend(resources: Resources, upgrade: Upgrade = () => false): Promise<Door> {
  const { settings, tokens, database } = resources
  const waitForProcess = createProcessQueue()
  const sessions = await followSessions(database)
  // Functions that the server before this one was running have ended with it.
  await database.run('update app.done_requests set ends_by = now() where ends_by > now()')
  const realtime = await createRealtime(resources, sessions, waitForProcess)
  const offers: Record<string, Offer> = {
    rest: {
      service: createRestService(resources),
      limit: 2 * MB,
      badToken: json(401, { code: 'PGRST301', message: EXPIRED, details: null, hint: null }),
    },
    auth: {
      service: createAuthService(resources),
      limit: 64 * KB,
      badToken: json(403, { code: 403, error_code: 'bad_jwt', msg: EXPIRED }),
      open: /^verify$/,
    },
    storage: {
      service: await createStorageService(resources),
      limit: 64 * KB,
      badToken: json(400, { statusCode: '403', error: 'Unauthorized', message: EXPIRED }),
      open: /^object\//,
      takesFile: isUpload,
    },
    functions: {
      service: createFunctionsService(),
      limit: MB,
      badToken: json(401, { code: 401, message: EXPIRED }),
      open: /./,
    },
    realtime: {
      service: realtime.respond,
      limit: 64 * KB,
      badToken: json(401, { message: EXPIRED }),
    },
  }
  const staticFiles = createStaticFiles(settings)
  const limitsOf = createLimits(waitForProcess)
  const insistOnDisk = watchDisk(settings.dataDir, database)
  let isClosing = false

  async function answer(request: IncomingMessage, exchange: Exchange): Promise<Outgoing> {
    const { method = 'GET', headers } = request
    const { address, search } = splitAddress(request)
    if (address === '/health') return health()
    const peer = findPeer(request)
    const line = lineOf(peer)
    const [, name = '', path = ''] =
      /^\/(rest|auth|storage|functions|realtime)\/v1(?:\/(.*))?$/.exec(address) ?? []
    const offer = offers[name]
    if (!offer) {
      await waitForProcess({ line })
      return staticFiles(method, address, { ...headers, 'x-forwarded-for': peer }, search)
    }
    if (method === 'OPTIONS') return preflight(request)
    const query = new URLSearchParams(search)
    const key = headers.apikey ?? query.get('apikey')
    query.delete('apikey')
    if (!offer.open?.test(path) && !tokens.isKey(String(key))) return noKey
    const found = await findCaller(request)
    // The accounts' service says itself that a session has ended.
    if (!found || (name !== 'auth' && (await sessions.hasEnded(found)))) return offer.badToken
    const named = headers['x-named']?.toString()
    const caller = found.role === 'service_role' ? found : { ...found, line, named }

    const isFile = offer.takesFile?.(method, path) ?? false
    const source = isFile ? request : undefined
    const isGone = () => request.socket.destroyed
    const origin = findOrigin(headers)
    const rest = { method, path, query, headers, source, caller, peer, origin, isGone, insistOnDisk }
    if (caller.role === 'service_role')
      return offer.service({ ...rest, body: isFile ? NOTHING : await readBody(request, OWN_LIMIT) })
    if (isClosing) throw new Refusal(503, { code: '503', message: 'The server is restarting' })
    const limits = limitsOf(askerOf(caller), exchange)
    if (isFile) await insistOnDisk()
    const body = isFile
      ? NOTHING
      : await limits.read(request, caller.role === 'anon' ? VISITORS_LIMIT : offer.limit)
    const outgoing = await offer.service({ ...rest, body })
    if (!request.complete) passOver(request)
    return limits.give(outgoing)
  }

  async function health(): Promise<Outgoing> {
    await database.answers()
    return json(200, { status: 'ok' })
  }

  /** Without a bearer token the caller is anonymous: the public key alone says nothing about him. */
  async function findCaller({ headers }: IncomingMessage): Promise<Caller | null> {
    const token = /^bearer\s+(.+)$/i.exec(headers.authorization ?? '')?.[1]
    return token ? tokens.read(token.trim()) : { role: 'anon', claims: { role: 'anon' } }
  }

  const door = await openDoor(settings, answer, (request, socket, head) => {
    const isRealtime = /^\/realtime\/v1\/websocket(\?|$)/.test(request.url ?? '')
    if (isRealtime) realtime.upgrade(request, socket, head)
    return isRealtime || upgrade(request, socket, head)
  })
  // The serverless functions find their backend by these, here as on a hosted service.
  Object.assign(process.env, {
    BACKEND_URL: door.url,
    BACKEND_ANON_KEY: settings.backendAnonKey,
    BACKEND_SERVICE_KEY: tokens.serviceKey,
    // The service key changes with each start, while codes and bots' messages are on their way.
    INTERNAL_AUTH_SECRET: process.env.INTERNAL_AUTH_SECRET || tokens.seal('functions'),
  })
  return {
    url: door.url,
    async close() {
      isClosing = true
      await realtime.close()
      await door.close()
      await sessions.close()
    },
  }
}

/** Where the backend is a hosted service, this server only hands out the application. */
export function startSite(settings: Resources['settings']): Promise<Door> {
  const staticFiles = createStaticFiles(settings)
  return openDoor(
    settings,
    async (request) => {
      const { address, search } = splitAddress(request)
      if (address === '/health') return json(200, { status: 'ok' })
      const headers = { ...request.headers, 'x-forwarded-for': findPeer(request) }
      return staticFiles(request.method ?? 'GET', address, headers, search)
    },
    () => false,
  )
}

function splitAddress({ url = '/' }: IncomingMessage) {
  const [, address = '', search = ''] = /^([^?]*)(.*)$/s.exec(url) ?? []
  return { address, search }
}

const noKey = json(401, {
  message: 'No API key found in request',
  hint: 'No `apikey` request header or url param was found.',
})

function preflight(request: IncomingMessage): Outgoing {
  return {
    status: 204,
    headers: {
      'access-control-allow-methods': 'GET, HEAD, POST, PUT, PATCH, DELETE, OPTIONS',
      'access-control-allow-headers': request.headers['access-control-request-headers'] ?? '*',
      'access-control-max-age': '86400',
    },
  }
}
