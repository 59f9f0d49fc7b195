import type { Hall } from '../night/hall.ts'
import { launchBrowser, openVisit } from '../visits.ts'

interface Request {
  path: string
  method: string
  body: string | null
}

const BACKEND = /^\/(rest|auth|storage|functions)\/v1\//

/**
 * Opens an address in a browser once, and takes down which files it fetches and what it asks the backend. The result does the
 * same as another phone, without a browser.
 */
export async function learnVisit({ url, anonKey, send }: Hall, address: string) {
  const browser = await launchBrowser()
  const context = await openVisit(browser, url, undefined, { width: 390, height: 664 })
  const page = await context.newPage()
  const requests: Request[] = []
  page.on('request', (request) => {
    const path = request.url().slice(url.length)
    if (request.url().startsWith(`${url}/`))
      requests.push({ path, method: request.method(), body: request.postData() })
  })
  await page.goto(address, { waitUntil: 'networkidle' })
  await browser.close()
  const [first, ...others] = requests

  const ask = ({ path, method, body }: Request) =>
    send(path, {
      method,
      body,
      headers: BACKEND.test(path)
        ? { authorization: `Bearer ${anonKey}`, 'content-type': 'application/json' }
        : {},
    })
  return async () => {
    if (first) await ask(first)
    await Promise.all(others.map(ask))
  }
}
