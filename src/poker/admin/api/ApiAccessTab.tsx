/*
 * Puts together a sample screen of three tabs: a note that access is still to come, webhooks that
 * can be tried out, and a list of endpoints. The notice above the tabs tells the reader that
 * nothing is sent. The state of the webhooks is made here and spread into their panel as props.
 */
import { Stack } from '@mantine/core'
import { ShieldCheck } from 'lucide-react'
import { SampleNotice } from '@/ui/feedback/SampleNotice.tsx'
import { EmptyState } from '@/ui/feedback/States.tsx'
import { Card } from '@/ui/surfaces/Card.tsx'
import { PanelTabs } from '@/ui/surfaces/PanelTabs.tsx'
import { Endpoints } from './Endpoints.tsx'
import { useWebhooks } from './use-webhooks.ts'
import { Webhooks } from './Webhooks.tsx'

/** How access for other programs would look: there is none. */
export default function ApiAccessTab() {
  // Held above the tabs, so the webhooks last as long as this screen and do not depend on their
  // own panel staying mounted.
  const webhooks = useWebhooks()
  return (
    <Stack gap="lg">
      <SampleNotice>
        Экран показывает, как всё могло бы работать. Вебхуки живут, пока он открыт, а тесты ничего не
        отправляют.
      </SampleNotice>
      <PanelTabs
        label="Программный доступ"
        tabs={[
          {
            id: 'access',
            label: 'API Access',
            content: (
              <Card title="API Access" caption="Программный доступ к данным клуба">
                <EmptyState
                  icon={ShieldCheck}
                  title="В разработке"
                  text="API-ключи и программный доступ будут доступны в следующем обновлении"
                />
              </Card>
            ),
          },
          { id: 'webhooks', label: 'Webhooks', keepsInput: true, content: <Webhooks {...webhooks} /> },
          { id: 'endpoints', label: 'Endpoints', content: <Endpoints /> },
        ]}
      />
    </Stack>
  )
}
