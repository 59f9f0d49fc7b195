import { Alert } from '@mantine/core'
import { FlaskConical } from 'lucide-react'
import type { ReactNode } from 'react'

/** Stands above what shows how something would look, and is no reading of anything. */
export const SampleNotice = ({ children }: { children: ReactNode }) => (
  <Alert color="gray" icon={<FlaskConical />} title="Пример">
    {children}
  </Alert>
)
