import { createHmac, timingSafeEqual } from 'node:crypto'
import { isDemo } from '../demo.ts'
import { ownSignature } from '../own-key.ts'
import { signFields } from './telegram.ts'

/**
 * While an outside sign-in service has no credentials here, a page of our own stands in for it with
 * a few sample people. Their ids lie beyond those that the real services give out.
 */
export const samplePeople = [
  { id: 9007199254740001, first_name: 'Анна', last_name: 'Пробная', username: 'anna_proba' },
  { id: 9007199254740002, first_name: 'Борис', last_name: 'Пробный', username: 'boris_proba' },
  { id: 9007199254740003, first_name: 'Вера', last_name: 'Пробная', username: 'vera_proba' },
]
type SamplePerson = (typeof samplePeople)[number]

export const STAND_IN_PATH = '/functions/v1/local-provider'

/** The sample people are everybody's accounts, so real clubs don't let them in. */
export const isStoodInFor = (credential: string) => isDemo() && !process.env[credential]

/** A text inside the HTML of such a page. */
export const quote = (value: string) => value.replace(/[&<>"]/g, (sign) => `&#${sign.charCodeAt(0)};`)

/** Known to this installation only, so nobody else can vouch for its sample people. */
export const standInKey = () => ownSignature().update('stand-in').digest('hex')

export function signWidgetUser(person: SamplePerson, now: number) {
  const user = { ...person, auth_date: now }
  const fields = Object.entries(user).map(([name, value]): [string, string] => [name, String(value)])
  return { ...user, hash: signFields(fields, 'widget', standInKey()) }
}

export function signLaunchData(person: SamplePerson, now: number): string {
  const fields: [string, string][] = [
    ['auth_date', String(now)],
    ['user', JSON.stringify(person)],
  ]
  return String(new URLSearchParams([...fields, ['hash', signFields(fields, 'launch', standInKey())]]))
}

const sealCode = (content: string) => createHmac('sha256', standInKey()).update(content).digest('base64url')

/** Like a real service's code: good for a few minutes and for one return address. */
export function makeCode(person: SamplePerson, redirectUri: string, now: number): string {
  const content = `${person.id}.${now}`
  return `${content}.${sealCode(`${content} ${redirectUri}`)}`
}

export function readCode(code: string, redirectUri: string, now: number): SamplePerson | undefined {
  const [id = '', made = '', seal = ''] = code.split('.')
  const right = Buffer.from(sealCode(`${id}.${made} ${redirectUri}`))
  const given = Buffer.from(seal)
  if (given.length !== right.length || !timingSafeEqual(given, right) || Number(made) < now - 300)
    return undefined
  return samplePeople.find((person) => String(person.id) === id)
}
