import type { IncomingMessage } from 'node:http'
import { createAuthService } from './auth/service.ts'
import type { Caller } from './database.ts'
import { findOrigin, type Incoming, json, type Outgoing, type Resources, type Service } from './exchange.ts'
import { type Door, openDoor } from './front-door.ts'
import { createFunctionsService } from './functions/service.ts'
import { createRealtime } from './realtime/service.ts'
import { createRestService } from './rest/service.ts'
import { createStaticFiles } from './static-files.ts'
import { createStorageService } from './storage/service.ts'
import { readBody } from './wire.ts'

interface Offer {
  service: Service
  /** The largest body that is read, in bytes. */
  limit: number
  /** How this service's clients are told that their token is no longer good. */
  badToken: Outgoing
}

const MB = 1024 * 1024
const EXPIRED = 'JWT expired or not valid'

/** Everything behind one address: the services, the realtime connections and the built application. */
export async function startBackend(resources: Resources): Promise<Door> {
  const { settings, tokens, database } = resources
  const realtime = await createRealtime(resources)
  const offers: Record<string, Offer> = {
    rest: {
      service: createRestService(resources),
      limit: 32 * MB,
      badToken: json(401, { code: 'PGRST301', message: EXPIRED, details: null, hint: null }),
    },
    auth: {
      service: createAuthService(resources),
      limit: MB,
      badToken: json(403, { code: 403, error_code: 'bad_jwt', msg: EXPIRED }),
    },
    storage: {
      service: await createStorageService(resources),
      limit: 64 * MB,
      badToken: json(400, { statusCode: '403', error: 'Unauthorized', message: EXPIRED }),
    },
    functions: {
      service: createFunctionsService(),
      limit: 32 * MB,
      badToken: json(401, { code: 401, message: EXPIRED }),
    },
    realtime: {
      service: realtime.respond,
      limit: MB,
      badToken: json(401, { message: EXPIRED }),
    },
  }
  const staticFiles = createStaticFiles(settings)

  async function answer(request: IncomingMessage): Promise<Outgoing> {
    const { method = 'GET', headers, url = '/' } = request
    const queryAt = url.indexOf('?')
    const address = queryAt < 0 ? url : url.slice(0, queryAt)
    const [, name = '', path = ''] =
      /^\/(rest|auth|storage|functions|realtime)\/v1(?:\/(.*))?$/.exec(address) ?? []
    const offer = offers[name]
    const search = queryAt < 0 ? '' : url.slice(queryAt)
    if (!offer) return address === '/health' ? health() : staticFiles(method, address, headers, search)
    if (method === 'OPTIONS') return preflight(request)
    const caller = await findCaller(request)
    if (!caller) return offer.badToken
    const incoming: Incoming = {
      method,
      path,
      query: new URLSearchParams(queryAt < 0 ? '' : url.slice(queryAt + 1)),
      headers,
      // Lists and files are sent by members only.
      body: await readBody(request, caller.role === 'anon' ? Math.min(offer.limit, MB) : offer.limit),
      caller,
      peer: findPeer(request),
      origin: findOrigin(request.headers),
    }
    return offer.service(incoming)
  }

  async function health(): Promise<Outgoing> {
    await database.run('select 1')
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

/** A proxy on this machine speaks for others; anybody else's word on his address counts for nothing. */
function findPeer({ socket, headers }: IncomingMessage): string {
  const direct = socket.remoteAddress ?? ''
  const isLocal = direct === '::1' || direct.endsWith('127.0.0.1')
  const forwarded = String(headers['x-forwarded-for'] ?? '')
    .split(',')
    .at(-1)
  return (isLocal && forwarded?.trim()) || direct
}
