import { HOSTING_DOMAIN } from '@/core/site/settings.ts'

/** What the instructions call the machine on which the backend runs, and its settings there. */
export const SERVER = {
  provider: HOSTING_DOMAIN,
  settingsFile: '.env',
  address: 'BACKEND_URL',
  key: 'BACKEND_SERVICE_KEY',
}
