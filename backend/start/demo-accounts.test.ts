import { afterAll, expect, it } from 'vitest'
import { seedDemo } from '../demo/seed.ts'
import { PUBLISHED_PASSWORD } from '../server/settings.ts'
import { startTestBackend } from '../server/testing.ts'
import { tendDemoAccounts } from './demo-accounts.ts'

const { database, settings, ask, close } = await startTestBackend()
afterAll(close)

const askForSession = async (way: string, body: object) => {
  const answer = await ask(`auth/v1/token?grant_type=${way}`, {
    method: 'POST',
    headers: { 'content-type': 'application/json' },
    body: JSON.stringify(body),
  })
  return { status: answer.status, ...(await answer.json()) }
}
const signIn = (name: string, password = PUBLISHED_PASSWORD) =>
  askForSession('password', { email: name.includes('@') ? name : `${name}@tavrello.local`, password })

it('leaves nothing open to the published password once the demo is off, and keeps a password of one’s own', async () => {
  await seedDemo(database, { ...settings, demoPassword: PUBLISHED_PASSWORD })
  const own = { password: 'chosen by the operator' }
  const { access_token: token } = await signIn('owner')
  const headers = { authorization: `Bearer ${token}`, 'content-type': 'application/json' }
  await ask('auth/v1/user', { method: 'PUT', headers, body: JSON.stringify(own) })
  await database.run(`update auth.users set email = 'me@club.example' where email = 'admin@tavrello.local'`)
  const { refresh_token: held } = await signIn('director')

  await tendDemoAccounts(database, { ...settings, demo: false })
  for (const name of ['me@club.example', 'owner', 'director', 'player'])
    expect(await signIn(name)).toMatchObject({ status: 400 })
  expect(await askForSession('refresh_token', { refresh_token: held })).toMatchObject({ status: 400 })
  expect(await signIn('owner', own.password)).toMatchObject({ status: 200 })
})
