/*
 * Opens the typed mini app address in a new tab.
 */
import { Button } from '@mantine/core'
import { ExternalLink } from 'lucide-react'
import { safeLink } from '@/ui/text/safe-link.ts'

/** Shows the mini app as players will see it. */
export function OpenMiniApp({ address }: { address: string }) {
  // Without a usable link the href is left out and the button is marked with data-disabled,
  // because an anchor has no disabled attribute.
  const link = safeLink(address)
  return (
    <Button
      component="a"
      variant="default"
      href={link || undefined}
      target="_blank"
      rel="noopener noreferrer"
      data-disabled={!link || undefined}
      leftSection={<ExternalLink size={18} aria-hidden />}
    >
      Предпросмотр
    </Button>
  )
}
