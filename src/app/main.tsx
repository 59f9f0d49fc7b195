import '@mantine/core/styles/baseline.css'
import '@mantine/core/styles/default-css-variables.css'
import '@mantine/core/styles/global.css'
import '@/ui/fonts.css'
import '@/ui/base.css'
import { createRoot } from 'react-dom/client'
import { beginWithLastClub } from '@/club-site/last-club.ts'
import { joinRepeatedTaps } from '@/core/device/one-tap.ts'
import { startTexts } from '@/core/texts/texts.ts'
import { App } from './App.tsx'
import { followVersions } from './new-version.ts'
import { renewOutdatedPage } from './outdated-page.ts'

renewOutdatedPage()
followVersions()
joinRepeatedTaps()
beginWithLastClub()
const root = document.getElementById('root')
// An await out here would split the first chunk into dozens.
startTexts().then(() => root && createRoot(root).render(<App />))
