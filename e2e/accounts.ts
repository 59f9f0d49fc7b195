import {
  type APIRequestContext,
  type Browser,
  type BrowserContextOptions,
  expect,
  type Page,
} from '@playwright/test'
import { ADMINISTRATOR, signInToBackend } from './backend.ts'

/** Signs in as one of the demo's people, who all have the same password. */
export async function signIn(page: Page, email: string) {
  await page.goto('/auth')
  await submitSignIn(page, email)
  await expect(page).not.toHaveURL(/auth/)
}

/** The same on the sign-in page that is already open. */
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

/**
 * Follows the link of the newest letter, and presses its button. Another browser than the one that asked for the letter
 * wants to know the password.
 */
export async function openLetter(page: Page, request: APIRequestContext, email: string, password?: string) {
  await page.goto(/http\S+/.exec(await readMessage(request, email))?.[0] ?? '')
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

/** Somebody new signs up in a browser of his own and opens a page. */
export async function arrive(
  browser: Browser,
  request: APIRequestContext,
  name: string,
  path: string,
  options?: BrowserContextOptions,
) {
  const page = await browser.newPage(options)
  const email = `${Date.now()}.${Math.random().toString(36).slice(2)}@example.com`
  await signUp(page, name, email, 'long-password')
  await openLetter(page, request, email)
  await expect(page).not.toHaveURL(/auth|#/)
  await page.goto(path)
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
