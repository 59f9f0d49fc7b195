import { Button } from '@mantine/core'
import { Bot } from 'lucide-react'
import { lazy, Suspense } from 'react'
import { useInAddress } from '@/core/site/in-address.ts'
import { Card } from '@/ui/surfaces/Card.tsx'

const CashBotManager = lazy(() => import('./CashBotManager.tsx'))

/** The way to the bots of the cash tables. */
export default function BotsTab() {
  const manager = useInAddress('manager')
  return (
    <>
      <Card
        title="Боты для кэш-столов"
        caption="Создание, посадка и управление AI-ботами за покерными столами"
        footer={
          <Button leftSection={<Bot size={18} aria-hidden />} onClick={() => manager.open('cash')}>
            Открыть менеджер ботов
          </Button>
        }
      />
      <Suspense>{manager.value && <CashBotManager onClose={manager.close} />}</Suspense>
    </>
  )
}
