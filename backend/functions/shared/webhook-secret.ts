import { createHmac } from 'node:crypto'

/** Telegram sends it along with each message, so that nobody else can speak for its people. */
export const webhookSecret = () =>
  createHmac('sha256', process.env.BACKEND_SERVICE_KEY ?? '')
    .update('telegram-webhook')
    .digest('hex')
