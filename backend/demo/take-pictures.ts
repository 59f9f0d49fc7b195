/*
 * Starts a whole demo in a temporary folder, drives Chromium through it and stores the screenshots
 * as WebP files. Everything runs at the top level, so importing the module already starts the
 * work. Database, backend, browser and saved sign-ins are shared by all pictures, which are taken
 * strictly one after another because a picture may change the common database first. A picture
 * passes from openSite through take to save, with a detour through takeClubSite for the combined
 * one. Whatever happens while pictures are taken, the closing block shuts the demo down and
 * removes its folder.
 */
import { mkdir, mkdtemp, readFile, rm, writeFile } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { type BrowserContext, chromium, type Page } from '@playwright/test'
import { findBrowser } from '../../e2e/browser.ts'
import { MARKETING_SCREENSHOTS, SCREENS } from '../../src/marketing/screenshots.ts'
import { startBackend } from '../server/backend.ts'
import { openEmbedded } from '../server/database/embedded-database.ts'
import { prepareDatabase } from '../server/database/prepare.ts'
import { readSettings } from '../server/settings.ts'
import { createTokens } from '../server/tokens.ts'
import { PICTURES, type Picture } from './pictures.ts'
import { seedDemo } from './seed.ts'

/**
 * Takes the pictures of the marketing pages from the running product: `npm run pictures`, or some of them with
 * `npm run pictures pwa-home …`. It starts a demo of its own, so a picture may store whatever it shows.
 */
const FOLDER = 'public/assets/marketing'
const HERO = 'public/assets/gold-cards-premium.jpg'
/** Screens show their addresses, and these are to be the platform's own. */
const SITE = 'tavrello.ru'
const CLUB_SITE = `polnoch.${SITE}`
const QUALITY = 0.8

type Size = keyof typeof SCREENS

const dataDir = await mkdtemp(join(tmpdir(), 'tavrello-pictures-'))
/**
 * Port 0 lets the system pick a free port, so the real address is known only after the start and
 * is read from backend.url.
 */
const settings = { ...readSettings(''), databaseUrl: '', port: 0, dataDir }
const database = await openEmbedded(join(dataDir, 'postgres'))
await prepareDatabase(database)
await seedDemo(database, settings)
const { rows } = await database.run<{ id: string }>("select id from tournaments where status = 'running'")
/**
 * Replaces :running in the paths of pictures, so the seed must have left a tournament with that
 * status.
 */
const running = String(rows[0]?.id)
const tokens = createTokens('a secret for as long as the pictures take', settings.backendAnonKey)
const backend = await startBackend({ database, tokens, settings })
const { host } = new URL(backend.url)
/**
 * The resolver rules lead both site names to the local backend, port included, so pages load under
 * their public names without any DNS. The last flag makes these plain http origins count as
 * secure, since browsers keep some features, service workers among them, for secure origins.
 */
const browser = await chromium.launch({
  executablePath: findBrowser(),
  args: [
    '--disable-gpu',
    `--host-resolver-rules=MAP ${SITE}:80 ${host}, MAP ${CLUB_SITE}:80 ${host}`,
    `--unsafely-treat-insecure-origin-as-secure=http://${SITE},http://${CLUB_SITE}`,
  ],
})

/**
 * Sign-ins by account and site, filled by openSite. The site is part of the key because browser
 * storage belongs to an origin: an account signed in on the platform is not thereby signed in on
 * the club's site.
 */
const sessions = new Map<string, Awaited<ReturnType<BrowserContext['storageState']>>>()

/**
 * Opens a fresh context for every picture and signs in just the first time an account meets a
 * site; later contexts start from the stored state. Without an account the sign-in is skipped. The
 * caller has to close the context, not merely the page.
 */
async function openSite(of: Picture['of'], size: Size, site: string): Promise<Page> {
  const context = await browser.newContext({
    // Without an account it is the clock in the hall, on a screen as wide as a television.
    viewport: of ? SCREENS[size] : { width: 1920, height: 1200 },
    deviceScaleFactor: of ? 2 : 1,
    isMobile: size === 'phone',
    hasTouch: size === 'phone',
    reducedMotion: 'reduce',
    locale: 'ru-RU',
    timezoneId: 'Europe/Moscow',
    storageState: sessions.get(`${of} ${site}`),
  })
  // Set anew in each context because Playwright's storage state leaves session storage out. As an
  // init script it runs before the page's own scripts, so the mark is there when the application
  // first looks.
  await context.addInitScript(() => sessionStorage.setItem('brennick_visited', '1'))
  const page = await context.newPage()
  if (of && !sessions.has(`${of} ${site}`)) {
    await page.goto(`http://${site}/auth`)
    await page.getByLabel('Email').fill(`${of}@tavrello.local`)
    await page.getByLabel('Пароль').fill(settings.demoPassword)
    await page.getByRole('button', { name: 'Войти', exact: true }).click()
    // The state may be stored only after the page has left /auth; taken earlier, it could lack the
    // finished sign-in.
    await page.waitForURL(({ pathname }) => pathname !== '/auth')
    sessions.set(`${of} ${site}`, await context.storageState())
  }
  return page
}

async function take({ of, path, isClubSite, store, prepare }: Picture, size: Size): Promise<Buffer> {
  // What the script changes stays in the database, so it is also seen by the pictures taken after
  // this one.
  if (store) await database.script(store)
  const site = isClubSite ? CLUB_SITE : SITE
  const page = await openSite(of, size, site)
  await page.goto(`http://${site}${path.replace(':running', running)}`)
  // A quiet network does not mean that everything is drawn, hence the second wait below. Its
  // locator is evaluated again and again, so when one loader goes the next becomes the first, and
  // the wait ends when no visible one is left. It passes at once if there was none.
  await page.waitForLoadState('networkidle')
  // Whatever is still being read shows one of these.
  await page
    .locator('.mantine-Loader-root, .mantine-Skeleton-root[data-visible]')
    .filter({ visible: true })
    .first()
    .waitFor({ state: 'hidden' })
  if (of === 'owner' && size === 'wide') await page.getByRole('button', { name: 'Свернуть меню' }).click()
  await prepare?.(page)
  await page.waitForTimeout(2000)
  const picture = await page.screenshot()
  await page.context().close()
  return picture
}

const asAddress = (picture: Buffer) => `data:image/png;base64,${picture.toString('base64')}`

/** A club's site at a desk, with its phone in front. */
async function takeClubSite(): Promise<Buffer> {
  // The elements are awaited from left to right, so the second picture begins when the first is
  // done and the two do not touch the database at the same time.
  const [desk, phone] = [await take(PICTURES['pwa-home'], 'wide'), await take(PICTURES['pwa-home'], 'phone')]
  const page = await browser.newPage({ viewport: SCREENS.wide, deviceScaleFactor: 2 })
  // Both pictures are embedded as data addresses, so this page needs neither the backend nor
  // files.
  await page.setContent(`
    <style>
      body { margin: 0; background: radial-gradient(circle at 80% 20%, #3a2a14, #141414 70%) }
      img { position: absolute; border: 1px solid #444; border-radius: 16px; box-shadow: 0 20px 60px #000 }
    </style>
    <img src="${asAddress(desk)}" style="top: 48px; left: 48px; width: 1060px">
    <img src="${asAddress(phone)}" style="top: 112px; right: 48px; width: 296px; border-radius: 28px">`)
  const picture = await page.screenshot()
  await page.close()
  return picture
}

/** Drawn twice as large as it is stored, so that small words stay sharp. */
async function save(name: string, picture: Buffer) {
  // The callback runs inside the browser and cannot see variables of this module, so address,
  // width and quality are handed over as an argument. The bytes return as a plain array of
  // numbers, which Buffer.from turns back into a file.
  const page = await browser.newPage()
  const file = await page.evaluate(
    async ({ address, widest, quality }) => {
      const drawn = await createImageBitmap(await (await fetch(address)).blob())
      // Shrinks but never enlarges: a wide screenshot, taken at twice the density, is scaled by
      // 0.5, and a picture no wider than the limit keeps its size.
      const scale = Math.min(1, widest / drawn.width)
      const canvas = new OffscreenCanvas(drawn.width * scale, drawn.height * scale)
      const pen = canvas.getContext('2d')
      if (pen) pen.imageSmoothingQuality = 'high'
      pen?.drawImage(drawn, 0, 0, canvas.width, canvas.height)
      const file = await canvas.convertToBlob({ type: 'image/webp', quality })
      return [...new Uint8Array(await file.arrayBuffer())]
    },
    { address: asAddress(picture), widest: SCREENS.wide.width, quality: QUALITY },
  )
  await page.close()
  await writeFile(join(FOLDER, `${name}.webp`), Buffer.from(file))
  console.log(`${name}: ${Math.round(file.length / 1024)} KB`)
}

const wanted = process.argv.slice(2)
/**
 * With no names on the command line everything is wanted. A name that matches nothing is passed
 * over without a message.
 */
const isWanted = (name: string) => !wanted.length || wanted.includes(name)
try {
  await mkdir(FOLDER, { recursive: true })
  if (isWanted('hero-bg-premium')) await save('hero-bg-premium', await readFile(HERO))
  if (isWanted('club-website-combined')) await save('club-website-combined', await takeClubSite())
  for (const name of Object.keys(PICTURES).filter(isWanted) as (keyof typeof PICTURES)[]) {
    const sizes = MARKETING_SCREENSHOTS[name]
    if (sizes !== 'phone') await save(name, await take(PICTURES[name], 'wide'))
    // A picture wanted in both sizes gives two files, the phone one with the suffix -phone. One
    // wanted for the phone alone keeps its plain name.
    if (sizes !== 'wide')
      await save(sizes === 'both' ? `${name}-phone` : name, await take(PICTURES[name], 'phone'))
  }
} finally {
  // Taken down in reverse order of dependence: pages talk to the backend, the backend to the
  // database, and the database keeps its files in the folder that is removed last.
  await browser.close()
  await backend.close()
  await database.close()
  await rm(dataDir, { recursive: true, force: true })
}
