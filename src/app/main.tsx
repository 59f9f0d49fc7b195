import '@mantine/core/styles.css'
import '@mantine/notifications/styles.css'
import '@/ui/fonts.css'
import '@/ui/base.css'
import { createRoot } from 'react-dom/client'
import { startTexts } from '@/core/texts/texts.ts'
import { App } from './App.tsx'
import { renewOutdatedPage } from './outdated-page.ts'

renewOutdatedPage()
startTexts()
const root = document.getElementById('root')
if (root) createRoot(root).render(<App />)
