import { Alert } from '@mantine/core'
import type { MiniAppActivation } from './use-telegram-settings.ts'

/** What the bot answered to the last attempt. */
export const ActivationNotice = ({ activation: { ended } }: { activation: MiniAppActivation }) =>
  ended && (
    <Alert color={ended.hasWorked ? 'live' : 'danger'} role={ended.hasWorked ? 'status' : 'alert'}>
      {ended.text}
    </Alert>
  )
