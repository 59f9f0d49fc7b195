import type { IncomingMessage } from 'node:http'
import { createAuthService } from './auth/service.ts'
import type { Caller } from './database.ts'
import { watchDisk } from './disk.ts'
import {
  findOrigin,
  type Incoming,
  json,
  type Outgoing,
  Refusal,
  type Resources,
  type Service,
} from './exchange.ts'
import { type Door, type Exchange, findPeer, openDoor } from './front-door.ts'
import { createFunctionsService } from './functions/service.ts'
import { createRealtime } from './realtime/service.ts'
import { createRestService } from './rest/service.ts'
import { createRoom } from './room.ts'
import { createStaticFiles } from './static-files.ts'
import { createStorageService, isUpload } from './storage/service.ts'
import { createRounds } from './turns.ts'
import { checkValues, isOpenFile, passOver, readBody } from './wire.ts'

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

const KB = 1024
const MB = 1024 * KB
/** Lists are sent by members only. */
const VISITORS_LIMIT = 64 * KB
/** The functions store the results of whole seasons. */
const OWN_LIMIT = 32 * MB
/** For bodies and answers that are under way. Smaller ones than this aren't counted. */
const MEMORY = 48 * MB
const SMALL = 16 * KB

const EXPIRED = 'JWT expired or not valid'

/** Everything behind one address: the services, the realtime connections and the built application. */
export async function startBackend(resources: Resources): Promise<Door> {
  const { settings, tokens, database } = resources
  const takeRound = createRounds()
  const realtime = await createRealtime(resources, takeRound)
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
  const enterMemory = createRoom(MEMORY)
  const isDiskScarce = watchDisk(settings.dataDir)
  let isClosing = false

  async function answer(request: IncomingMessage, exchange: Exchange): Promise<Outgoing> {
    const { method = 'GET', headers, url = '/' } = request
    const [, address = '', search = ''] = /^([^?]*)(.*)$/s.exec(url) ?? []
    const [, name = '', path = ''] =
      /^\/(rest|auth|storage|functions|realtime)\/v1(?:\/(.*))?$/.exec(address) ?? []
    const offer = offers[name]
    if (address === '/health') return health()
    const peer = findPeer(request)
    if (!offer) {
      await takeRound(peer)
      return staticFiles(method, address, headers, search)
    }
    if (method === 'OPTIONS') return preflight(request)
    const query = new URLSearchParams(search)
    const key = headers.apikey ?? query.get('apikey')
    query.delete('apikey')
    if (!offer.open?.test(path) && !tokens.isKey(String(key))) return noKey
    const caller = await findCaller(request)
    if (!caller) return offer.badToken
    const isOwn = caller.role === 'service_role'
    if (isClosing && !isOwn) throw new Refusal(503, { code: '503', message: 'The server is restarting' })

    const asker = String(caller.claims.sub ?? peer)
    const hold = async (bytes: number) => {
      if (bytes < SMALL || isOwn) return
      const leave = await enterMemory(asker, bytes, exchange.abort)
      if (!leave)
        throw new Refusal(429, { code: '429', message: 'Too much at a time. Try again in a moment' })
      exchange.onEnd(leave)
    }
    const isFile = offer.takesFile?.(method, path)
    const isLarge =
      !(Number(headers['content-length'] ?? SMALL) < SMALL) && method !== 'GET' && method !== 'HEAD'
    if (isLarge && !isOwn && (await isDiskScarce()))
      throw new Refusal(503, { code: '53100', message: 'The disk of the server is nearly full' })
    const limit = isOwn ? OWN_LIMIT : caller.role === 'anon' ? VISITORS_LIMIT : offer.limit
    const body = isFile ? Buffer.alloc(0) : await readBody(request, limit, hold)
    if (!isOwn) {
      checkValues(body)
      await takeRound(asker)
    }
    const incoming: Incoming = {
      method,
      path,
      query,
      headers,
      body,
      source: isFile ? request : undefined,
      caller,
      peer,
      origin: findOrigin(request.headers),
    }
    const outgoing = await offer.service(incoming)
    if (!request.complete) passOver(request)
    const size = isOpenFile(outgoing.body) ? 0 : (outgoing.body?.length ?? 0)
    await hold(size)
    // The same answer may be ready for hundreds at this moment.
    if (size > SMALL && !isOwn) await takeRound(asker)
    return outgoing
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
    return isRealtime
  })
  // The serverless functions find their backend by these, here as on a hosted service.
  Object.assign(process.env, {
    BACKEND_URL: door.url,
    BACKEND_ANON_KEY: settings.backendAnonKey,
    BACKEND_SERVICE_KEY: tokens.serviceKey,
  })
  return {
    url: door.url,
    async close() {
      isClosing = true
      await realtime.close()
      await door.close()
    },
  }
}

/** Where the backend is a hosted service, this server only hands out the application. */
export function startSite(settings: Resources['settings']): Promise<Door> {
  const staticFiles = createStaticFiles(settings)
  return openDoor(
    settings,
    async ({ method = 'GET', url = '/', headers }) => {
      const [path = '/', query] = url.split('?')
      if (path === '/health') return json(200, { status: 'ok' })
      return staticFiles(method, path, headers, query && `?${query}`)
    },
    () => false,
  )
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
