/*
 * Checks in whose name requests go out while sessions run out, are refused, or change hands. The
 * account client and `fetch` are faked, and the session lies in a `Map` behind `localStorage`.
 * Each test stores a session, sets the tokens in `refused` that get a 401, and compares `callers`
 * with the names it expects; `beforeEach` empties this shared state.
 */
import { beforeEach, expect, it, vi } from 'vitest'

const account = { getSession: vi.fn(), refreshSession: vi.fn(), signOut: vi.fn() }
vi.mock('./auth-client.ts', () => ({ authClient: account }))
vi.mock('../site/settings.ts', () => ({ BACKEND_URL: 'https://house.example', BACKEND_ANON_KEY: 'visitor' }))

const stored = new Map<string, string>()
vi.stubGlobal('localStorage', { getItem: (key: string) => stored.get(key) ?? null })

/**
 * Has to come after `account` is set: `vi.mock` is hoisted, and its factory reads that constant
 * when the mocked module is loaded.
 */
const { fetchAsSignedIn, fetchAsVisitor } = await import('./callers.ts')

const session = (access_token: string, lifeSeconds = 3600, id = 'anna') => ({
  access_token,
  refresh_token: 'renews',
  expires_at: Date.now() / 1000 + lifeSeconds,
  user: { id },
})
/**
 * The key must be the one that `getStoredSession` reads, or everybody would pass for a visitor.
 */
const store = (next: ReturnType<typeof session> | null) =>
  next ? stored.set('sb-house-auth-token', JSON.stringify(next)) : stored.clear()

/** In whose name requests went out, in their order. */
const callers: (string | undefined)[] = []
let refused: string[]
/** Happens while a request is on its way. */
let meanwhile: (() => void) | undefined

beforeEach(() => {
  vi.clearAllMocks()
  store(null)
  callers.length = 0
  refused = []
  meanwhile = undefined
  vi.stubGlobal('fetch', async (_: string, { headers }: RequestInit) => {
    const caller = new Headers(headers).get('authorization')?.slice('Bearer '.length)
    callers.push(caller)
    // Runs after the caller is noted and before the answer, so a change of session here meets a
    // request already sent.
    meanwhile?.()
    return Response.json({}, { status: refused.includes(caller ?? '') ? 401 : 200 })
  })
})

const ask = () => fetchAsSignedIn('https://house.example/rest/v1/players')

it('speaks for a visitor where nobody is signed in, and where nobody should be', async () => {
  await ask()
  store(session('own'))
  await fetchAsVisitor('https://house.example/functions/v1/phone-auth')
  await ask()
  expect(callers).toEqual(['visitor', 'visitor', 'own'])
})

it('renews a session that has run out first, and sends nothing without a name meanwhile', async () => {
  store(session('old', 10))
  account.getSession.mockResolvedValueOnce({ data: { session: session('new') } })
  expect((await ask()).status).toBe(200)
  // The store still holds `old`, so a missing renewal means "not yet", not "signed out": the
  // request fails without being sent.
  account.getSession.mockResolvedValueOnce({ data: { session: null } })
  await expect(ask()).rejects.toThrow('not renewed')
  expect(callers).toEqual(['new'])
})

it('renews a refused session once for all who are refused, and sends again', async () => {
  store(session('old'))
  refused = ['old']
  account.refreshSession.mockImplementation(async () => {
    store(session('new'))
    return { data: { session: session('new') }, error: null }
  })
  // Both go out as `old` before either is refused, yet they share one renewal.
  const answers = await Promise.all([ask(), ask()])
  expect(answers.map(({ status }) => status)).toEqual([200, 200])
  expect(callers).toEqual(['old', 'old', 'new', 'new'])
  expect(account.refreshSession).toHaveBeenCalledOnce()
})

it('leaves who was signed out elsewhere signed out, and never sends in the name of the next one', async () => {
  store(session('old'))
  refused = ['old']
  const error = { code: 'session_not_found' }
  // The faked `signOut` leaves the store alone, so the next request starts from `old` again.
  account.refreshSession.mockResolvedValueOnce({ data: { session: null }, error })
  expect((await ask()).status).toBe(401)
  expect(account.signOut).toHaveBeenCalledWith({ scope: 'local' })

  // Boris signs in first while the request is on its way, then during the renewal. Both times the
  // 401 is handed back, and nothing is sent again with his token.
  const comeBoris = () => store(session('of Boris', 3600, 'boris'))
  meanwhile = comeBoris
  expect((await ask()).status).toBe(401)
  meanwhile = undefined
  store(session('old'))
  account.refreshSession.mockImplementationOnce(async () => {
    comeBoris()
    return { data: { session: null }, error }
  })
  expect((await ask()).status).toBe(401)
  expect(callers).toEqual(['old', 'old', 'old'])
  // Still the one call from the first case: Boris is not signed out because the session before his
  // is gone.
  expect(account.signOut).toHaveBeenCalledOnce()
})

it('sends nothing as a visitor, or as the next person, when a session that has run out is over', async () => {
  refused = ['old']
  // `null` stands for nobody signed in afterwards. In both rounds the old token is sent all the
  // same, so that the backend refuses it.
  for (const next of [null, session('of Boris', 3600, 'boris')]) {
    store(session('old', -10))
    account.getSession.mockImplementationOnce(async () => {
      store(next)
      return { data: { session: next } }
    })
    expect((await ask()).status).toBe(401)
  }
  expect(callers).toEqual(['old', 'old'])
})

it('takes the session that another window has renewed first', async () => {
  // The client reports a failure without a code, while the store already holds the other window's
  // session, which is the one to be used.
  const renewedElsewhere = async () => {
    store(session('new'))
    return { data: { session: null }, error: { code: undefined } }
  }
  store(session('old', 10))
  account.getSession.mockImplementationOnce(renewedElsewhere)
  expect((await ask()).status).toBe(200)
  store(session('old'))
  refused = ['old']
  account.refreshSession.mockImplementationOnce(renewedElsewhere)
  expect((await ask()).status).toBe(200)
  // The first request goes out as `new` at once; the second is refused as `old` and sent again.
  expect(callers).toEqual(['new', 'old', 'new'])
})
