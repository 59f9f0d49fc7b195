import { type Browser, chromium, type ViewportSize } from '@playwright/test'
import { findBrowser } from '../../e2e/browser.ts'
import { sessionKeyOf } from '../../src/core/backend/stored-session.ts'

export const launchBrowser = () => chromium.launch({ executablePath: findBrowser(), args: ['--disable-gpu'] })

/** What a browser stores of whoever has signed in. */
export async function openSession(url: string, anonKey: string, email: string, password: string) {
  const answer = await fetch(`${url}/auth/v1/token?grant_type=password`, {
    method: 'POST',
    headers: { apikey: anonKey, 'content-type': 'application/json' },
    body: JSON.stringify({ email, password }),
  })
  return answer.text()
}

/** The browser of somebody who has been at this site before; without a session he is nobody. */
export async function openVisit(browser: Browser, url: string, session?: string, viewport?: ViewportSize) {
  const localStorage = session ? [{ name: sessionKeyOf(url), value: session }] : []
  const context = await browser.newContext({
    baseURL: url,
    viewport,
    locale: 'ru-RU',
    timezoneId: 'Europe/Moscow',
    serviceWorkers: 'block',
    storageState: { cookies: [], origins: [{ origin: url, localStorage }] },
  })
  await context.addInitScript(() => sessionStorage.setItem('brennick_visited', '1'))
  return context
}
