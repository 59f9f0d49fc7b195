import {
  type APIRequestContext,
  type Browser,
  type BrowserContextOptions,
  expect,
  type Page,
} from '@playwright/test'
import { sessionKeyOf } from '../src/core/backend/stored-session.ts'
import { ADMINISTRATOR, addAccount, openSession, signInToBackend } from './backend.ts'

/** Whom the browser has already let in; loading the page for that costs as much as a whole road through one screen. */
async function open(page: Page, email: string, password: string) {
  const { session, origin } = await openSession(page.request, email, password)
  const localStorage = [{ name: sessionKeyOf(origin), value: JSON.stringify(session) }]
  await page.context().setStorageState({ cookies: [], origins: [{ origin, localStorage }] })
}

/** Somebody of the demo, whose people all have the same password, has signed in before. */
export const signIn = (page: Page, email: string) => open(page, email, ADMINISTRATOR.password)

/** Signs in on the sign-in page that is already open. */
export async function submitSignIn(page: Page, email: string) {
  await page.getByLabel('Email').fill(email)
  await page.getByLabel('Пароль').fill(ADMINISTRATOR.password)
  await page.getByRole('button', { name: 'Войти', exact: true }).click()
}

/** The newest message in the outbox, which administrators read. */
export async function readMessage(request: APIRequestContext, recipient: string): Promise<string> {
  const { read } = await signInToBackend(request)
  const recipientIs = `recipient=eq.${encodeURIComponent(recipient)}`
  const [message] = await read(`outbox?${recipientIs}&order=created_at.desc&limit=1`)
  return message.body
}

const findLink = (letter: string) => /http\S+/.exec(letter)?.[0] ?? ''

/**
 * Follows the link of the newest letter, and presses its button. Another browser than the one that asked for the letter
 * wants to know the password.
 */
export async function openLetter(page: Page, request: APIRequestContext, email: string, password?: string) {
  await page.goto(findLink(await readMessage(request, email)))
  if (password) await page.getByLabel('Пароль', { exact: true }).fill(password)
  await page.getByRole('button', { name: /Подтвердить|Продолжить/ }).click()
}

/** Asks for an account; it opens with the link that the letter brings. */
export async function signUp(page: Page, name: string, email: string, password: string) {
  await page.goto('/auth')
  await submitSignUp(page, name, email, password)
}

/** The same on the sign-in page that is already open. */
export async function submitSignUp(page: Page, name: string, email: string, password: string) {
  await page.getByRole('tab', { name: 'Регистрация' }).click()
  await page.getByLabel('Никнейм').fill(name)
  await page.getByLabel('Email').fill(email)
  await page.getByLabel('Пароль').fill(password)
  await page.getByLabel('Я согласен').check()
  await page.getByRole('button', { name: 'Создать аккаунт' }).click()
  await expect(page.getByText(`Письмо отправлено на ${email}`)).toBeVisible()
}

/** Somebody new, who has just signed up in a browser of his own, opens a page. */
export async function arrive(
  browser: Browser,
  request: APIRequestContext,
  name: string,
  path: string,
  options?: BrowserContextOptions,
) {
  const page = await browser.newPage(options)
  const email = `${Date.now()}.${Math.random().toString(36).slice(2)}@example.com`
  await addAccount(page.request, name, email, 'long-password')
  await page.request.post(findLink(await readMessage(request, email)))
  await open(page, email, 'long-password')
  // The first page makes a player of him.
  await Promise.all([page.waitForResponse(/\/rpc\/create_player_safe/), page.goto(path)])
  return { page, email }
}

/** Somebody new who can pay for a seat: what others do at the same time leaves his wallet alone. */
export async function arriveWithDiamonds(browser: Browser, request: APIRequestContext, name: string) {
  const { page } = await arrive(browser, request, name, '/')
  const { read, write } = await signInToBackend(request)
  const [{ id }] = await read(`players?name=eq.${encodeURIComponent(name)}&select=id`)
  await write('rpc/admin_diamond_transaction', { p_player_id: id, p_amount: 5000, p_type: 'bonus' })
  return page
}
