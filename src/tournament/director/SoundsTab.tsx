/*
 * Embeds the poker sound demo permanently open in a card; closing it does nothing here.
 */
import PokerSoundsDemo from '@/poker/table-kit/demo/PokerSoundsDemo.tsx'
import { Card } from '@/ui/surfaces/Card.tsx'

export default function SoundsTab() {
  return (
    <Card level={2} title="Демо звуков покера" caption="Прослушайте и настройте звуки для онлайн-покера">
      <PokerSoundsDemo isOpen embedded onClose={() => {}} />
    </Card>
  )
}
