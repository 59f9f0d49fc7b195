import { isMadeUp } from '../../../src/core/made-up-email.ts'
import type { Run } from '../database/database.ts'
import { refusal } from './refusals.ts'

export interface Account {
  id: string
  email: string | null
  phone: string | null
  /** The address that it gets as soon as it is confirmed, by the holder of the present one, too. */
  new_email: string | null
  encrypted_password: string | null
  email_confirmed_at: Date | null
  phone_confirmed_at: Date | null
  last_sign_in_at: Date | null
  raw_app_meta_data: Record<string, unknown>
  raw_user_meta_data: Record<string, unknown>
  created_at: Date
  updated_at: Date
}

/** What can be set on an account; a value left out stays as it is. */
export interface AccountChanges {
  email?: string
  phone?: string
  passwordHash?: string
  emailConfirmed?: boolean
  phoneConfirmed?: boolean
  userMetadata?: object
  appMetadata?: object
}

/** What is read of an account, also of one that was just written. */
export const ACCOUNT = `users.*, (
  select new_email from auth.email_changes
  where user_id = users.id and (new_agreed or asked_at > now() - interval '1 day'))`

/** The ways in which its holder has shown who he is. */
function toIdentities(account: Account) {
  const { id, email, phone, raw_app_meta_data: known } = account
  const providers = Array.isArray(known.providers) ? known.providers : []
  return providers.map((provider) => ({
    id,
    identity_id: id,
    user_id: id,
    provider,
    identity_data: {
      sub: id,
      ...(email && { email, email_verified: account.email_confirmed_at !== null }),
      ...(phone && { phone, phone_verified: account.phone_confirmed_at !== null }),
    },
    created_at: account.created_at,
    updated_at: account.updated_at,
    last_sign_in_at: account.last_sign_in_at ?? undefined,
  }))
}

/** Neither an address nor a number nor another service tells who a guest is; only his session does. */
export const isGuest = ({ email, phone }: Account) => email === null && phone === null

/** Whether somebody reads what is sent to its address. Nobody does where another service vouches for the account. */
export const hasOwnAddress = ({ email, email_confirmed_at: confirmedAt }: Account) =>
  email !== null && confirmedAt !== null && !isMadeUp(email)

/** The account as the client knows it. */
export function toUser(account: Account) {
  return {
    id: account.id,
    aud: 'authenticated',
    role: 'authenticated',
    email: account.email ?? '',
    new_email: account.new_email ?? undefined,
    phone: account.phone ?? '',
    email_confirmed_at: account.email_confirmed_at ?? undefined,
    phone_confirmed_at: account.phone_confirmed_at ?? undefined,
    confirmed_at: account.email_confirmed_at ?? account.phone_confirmed_at ?? undefined,
    last_sign_in_at: account.last_sign_in_at ?? undefined,
    app_metadata: account.raw_app_meta_data,
    user_metadata: account.raw_user_meta_data,
    identities: toIdentities(account),
    created_at: account.created_at,
    updated_at: account.updated_at,
    is_anonymous: isGuest(account),
  }
}

export function readEmail(value: unknown): string {
  const email = String(value ?? '')
    .trim()
    .toLowerCase()
  // The length first: the form of a very long one keeps the whole server busy.
  if (email.length > 254 || !/^[^\s@]+@[^\s@]+\.[^\s@]+$/.test(email)) throw refusal('email_address_invalid')
  return email
}

/** Digits only: the plus sign and the gaps of a number say nothing about whose it is. */
export function readPhone(value: unknown): string {
  const phone = String(value ?? '').replace(/\D/g, '')
  if (phone.length < 10 || phone.length > 15)
    throw refusal('validation_failed', { msg: 'Invalid phone number' })
  return phone
}

/** Details about an account are an object of the caller's choosing; anything else counts as left out. */
export const readObject = (value: unknown) =>
  value && typeof value === 'object' && !Array.isArray(value) ? value : undefined

const lookups = {
  id: `select ${ACCOUNT} from auth.users where id = $1::uuid`,
  email: `select ${ACCOUNT} from auth.users where lower(email) = $1`,
}

export async function findAccount(run: Run, by: keyof typeof lookups, value: string) {
  return (await run<Account>(lookups[by], [value])).rows[0]
}

export function addAccount(run: Run, first: AccountChanges): Promise<Account> {
  const provider = first.email ? 'email' : first.phone && 'phone'
  return write(
    run,
    `insert into auth.users (email, phone, encrypted_password, email_confirmed_at, phone_confirmed_at,
                             raw_user_meta_data, raw_app_meta_data)
     values ($1, $2, $3, case when $4::boolean then now() end, case when $5::boolean then now() end,
             $6::jsonb, $7::jsonb)
     returning ${ACCOUNT}`,
    valuesOf({
      ...first,
      appMetadata: { ...(provider && { provider, providers: [provider] }), ...first.appMetadata },
    }),
  )
}

export function changeAccount(run: Run, id: string, changes: AccountChanges): Promise<Account> {
  return write(
    run,
    `update auth.users set
       email = coalesce($1, email),
       phone = coalesce($2, phone),
       encrypted_password = coalesce($3, encrypted_password),
       email_confirmed_at = case $4::boolean
         when true then coalesce(email_confirmed_at, now()) when false then null else email_confirmed_at end,
       phone_confirmed_at = case $5::boolean
         when true then coalesce(phone_confirmed_at, now()) when false then null else phone_confirmed_at end,
       raw_user_meta_data = raw_user_meta_data || $6::jsonb,
       raw_app_meta_data = raw_app_meta_data || $7::jsonb,
       updated_at = now()
     where id = $8::uuid returning ${ACCOUNT}`,
    [...valuesOf(changes), id],
  )
}

const valuesOf = (changes: AccountChanges) => [
  changes.email ?? null,
  changes.phone ?? null,
  changes.passwordHash ?? null,
  changes.emailConfirmed ?? null,
  changes.phoneConfirmed ?? null,
  JSON.stringify(changes.userMetadata ?? {}),
  JSON.stringify(changes.appMetadata ?? {}),
]

async function write(run: Run, sql: string, values: unknown[]): Promise<Account> {
  try {
    const { rows } = await run<Account>(sql, values)
    if (!rows[0]) throw refusal('user_not_found')
    return rows[0]
  } catch (error) {
    const { code } = error as { code?: string }
    if (code === '23514')
      throw refusal('validation_failed', { msg: 'The details about the account are too long' })
    if (code !== '23505') throw error
    throw refusal((error as Error).message.includes('phone') ? 'phone_exists' : 'email_exists')
  }
}
