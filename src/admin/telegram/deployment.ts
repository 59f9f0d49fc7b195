import { HOSTING_DOMAIN } from '@/core/site/settings.ts'

/** The bot that players know, while the server doesn't name its own. */
export const PLATFORM_BOT = 'tavrellobot'

/** What the instructions call the machine on which the backend runs, and its settings there. */
export const SERVER = {
  provider: HOSTING_DOMAIN,
  settingsFile: '.env',
  address: 'BACKEND_URL',
  key: 'BACKEND_SERVICE_KEY',
}
