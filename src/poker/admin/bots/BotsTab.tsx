/*
 * Shows a card that opens the cash bot manager, and mounts that manager while `manager` holds a
 * value.
 */
import { Button } from '@mantine/core'
import { Bot } from 'lucide-react'
import { useInAddress } from '@/core/site/in-address.ts'
import { OnceOpen } from '@/ui/dialogs/OnceOpen.tsx'
import { optional } from '@/ui/feedback/optional.tsx'
import { Card } from '@/ui/surfaces/Card.tsx'

/**
 * The dynamic import keeps the manager's code apart from this tab's until it is asked for.
 */
const CashBotManager = optional(async () => (await import('./CashBotManager.tsx')).default)

/** The way to the bots of the cash tables. */
export default function BotsTab() {
  // `null` means closed. The value isn't compared with `cash`: another non-empty one shows the
  // same manager.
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
      <OnceOpen isOpen={manager.value !== null} onClose={manager.close}>
        {manager.value && <CashBotManager onClose={manager.close} />}
      </OnceOpen>
    </>
  )
}
