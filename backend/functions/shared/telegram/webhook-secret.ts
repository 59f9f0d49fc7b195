import { ownSignature } from '../own-key.ts'

/** Telegram sends it along with each message, so that nobody else can speak for its people. */
export const webhookSecret = () => ownSignature().update('telegram-webhook').digest('hex')
