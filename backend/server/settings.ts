import { isDemo } from '../functions/shared/demo.ts'
import { readAsMeant } from './setting-kinds.ts'
import { readSettingsFile } from './settings-file.ts'

/** A browser shows this key to everybody, so it is no secret; it only marks a request as this application's. */
const LOCAL_ANON_KEY =
  'eyJhbGciOiJIUzI1NiIsInR5cCI6IkpXVCJ9.eyJyb2xlIjoiYW5vbiIsImlzcyI6InRhdnJlbGxvIiwicmVmIjoidGF2cmVsbG9sb2NsIiwiaWF0IjoxNzY3MjI1NjAwLCJleHAiOjQxMDI0NDQ4MDB9.SzlpyIwiS_7G6Ryl63mQce4wYuAQh0G97gcegRGOzGU'

/** Of the demo's accounts, unless `DEMO_PASSWORD` says otherwise. */
export const PUBLISHED_PASSWORD = 'tavrello-demo'

export interface Settings {
  port: number
  host: string
  dataDir: string
  /** Empty: the embedded database in `dataDir`. */
  databaseUrl: string
  /** Empty: the address that serves the page. */
  backendUrl: string
  /** Where the backend was before it moved; empty: it never did. */
  legacyBackendUrl: string
  backendAnonKey: string
  /** The sites' own domains; empty: those that the application was built for. */
  portalDomain: string
  platformDomain: string
  hostingDomain: string
  demo: boolean
  demoPassword: string
  /** Whose account becomes platform administrator at the start. */
  adminEmail: string
}

/** Reads `.env` beside package.json, then the environment, which wins. */
export function readSettings(file?: string): Settings {
  for (const [name, value] of Object.entries(readSettingsFile(file).written)) process.env[name] ??= value
  readAsMeant(process.env)
  const text = (name: string, standard = '') => process.env[name]?.trim() || standard
  return {
    port: Number(text('PORT', '4000')),
    host: text('HOST', '127.0.0.1'),
    dataDir: text('DATA_DIR', '.data'),
    databaseUrl: text('DATABASE_URL'),
    backendUrl: text('BACKEND_URL'),
    legacyBackendUrl: text('LEGACY_BACKEND_URL'),
    backendAnonKey: text('BACKEND_ANON_KEY', LOCAL_ANON_KEY),
    portalDomain: text('PORTAL_DOMAIN'),
    platformDomain: text('PLATFORM_DOMAIN'),
    hostingDomain: text('HOSTING_DOMAIN'),
    demo: isDemo(),
    demoPassword: text('DEMO_PASSWORD', PUBLISHED_PASSWORD),
    adminEmail: text('ADMIN_EMAIL'),
  }
}
