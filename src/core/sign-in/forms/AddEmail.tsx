import { Box } from '@mantine/core'
import { Suspense } from 'react'
import { lazyPart } from '@/core/site/lazy-part.ts'
import { WaitingState } from '@/ui/feedback/States.tsx'

/** Few need it, and the pages where they do are opened by everybody. */
const AddEmailForm = lazyPart(() => import('./AddEmailForm.tsx'))

/** What is said where nothing goes on without an address. */
export const EMAIL_FIRST = {
  title: 'Сначала добавьте email',
  caption: 'Клуб можно доверить только тому, кто входит сам: с email и паролем, на любом устройстве.',
}

interface AddEmailProps {
  action?: string
  /** He has an address and a password already. */
  isChange?: boolean
  /** Whoever has opened it wants to type at once. */
  isFirst?: boolean
  /** Is called once the address counts, without a letter to wait for. */
  onAdded?(): void
}

/** For whoever came without an address: as a guest, or by Telegram. */
export const AddEmail = ({ action = 'Добавить email', ...more }: AddEmailProps) => (
  <Box maw="26rem">
    <Suspense fallback={<WaitingState />}>
      <AddEmailForm action={action} {...more} />
    </Suspense>
  </Box>
)
