import { createHmac } from 'node:crypto'

/** Signs what only this installation may vouch for. */
export const ownSignature = () =>
  createHmac('sha256', process.env.INTERNAL_AUTH_SECRET || process.env.BACKEND_SERVICE_KEY || '')
