import { Alert, Button, Text } from '@mantine/core'
import { Users } from 'lucide-react'
import type { ReactNode } from 'react'

interface OutdatedNoticeProps {
  title: string
  children: ReactNode
  onLoad: () => void
}

/** Somebody else has saved another version of what is being edited here. */
export const OutdatedNotice = ({ title, children, onLoad }: OutdatedNoticeProps) => (
  <Alert color="warning" icon={<Users />} title={title} role="alert">
    <Text mb="md">{children}</Text>
    <Button variant="default" onClick={onLoad}>
      Загрузить его версию
    </Button>
  </Alert>
)
