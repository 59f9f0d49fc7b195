/*
 * Starts the application in the browser. The missing functions are imported first, because modules
 * run in the order of their imports and later ones may need them while loading. Then the services
 * for the whole page start, the site is opened, and React draws once the texts are there and the
 * first screen has come or its time is up.
 */
import './missing-functions.ts'
import '@mantine/core/styles/baseline.css'
import '@mantine/core/styles/default-css-variables.css'
import '@mantine/core/styles/global.css'
import '@/ui/theme/fonts.css'
import '@/ui/theme/base.css'
import '@/ui/theme/print.css'
import { createRoot } from 'react-dom/client'
import { beginWithLastClub } from '@/club-site/last-club.ts'
import { getStoredSession } from '@/core/backend/stored-session.ts'
import { joinRepeatedTaps } from '@/core/device/one-tap.ts'
import { provideStorage } from '@/core/device/page-storage.ts'
import { pause } from '@/core/pause.ts'
import { startTexts } from '@/core/texts/texts.ts'
import { startLeaving } from '@/ui/dialogs/left.ts'
import { returnFocus } from '@/ui/dialogs/return-focus.ts'
import { App } from './App.tsx'
import { followVersions } from './new-version.ts'
import { renewOutdatedPage } from './outdated-page.ts'
import { fetchFirstScreen, openSite } from './site.ts'

/** A screen that comes soon is drawn at once, and not after a sign of waiting. */
const PATIENCE_MS = 1000

provideStorage()
renewOutdatedPage()
// Not awaited: it waits for the page to load and some seconds more, which must not hold up
// drawing.
followVersions()
joinRepeatedTaps()
returnFocus()
// A function and not a value, so the account is read at the time of each call.
startLeaving(() => getStoredSession()?.user.id)
beginWithLastClub()
const site = openSite()
const root = document.getElementById('root')
// An await out here would split the first chunk into dozens.
Promise.all([startTexts(), Promise.race([fetchFirstScreen(site), pause(PATIENCE_MS)])]).then(
  () => root && createRoot(root).render(<App site={site} />),
)
