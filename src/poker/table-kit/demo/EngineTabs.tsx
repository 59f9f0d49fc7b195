/*
 * Puts the playable demo and a page of explanations side by side as two tabs. The explanations are
 * fixed texts, each list rendered by Facts as a card with bullet points. No state is held here;
 * the game lives inside PokerEngineDemo.
 */
import { Card } from '@/ui/surfaces/Card.tsx'
import { PanelTabs } from '@/ui/surfaces/PanelTabs.tsx'
import { PokerEngineDemo } from './PokerEngineDemo.tsx'

/**
 * These steps describe PokerEngineDemo and quote the label of its button, so they have to change
 * together with it.
 */
const HOW_IT_WORKS = [
  'Нажмите "Новая игра" для раздачи карт 4 игрокам',
  'Последовательно открывайте флоп, тёрн и ривер',
  'На вскрытии движок определит лучшую комбинацию каждого игрока',
  'Победитель определяется автоматически с учётом кикеров',
]

const TABLE_CLAIMS = [
  'Перерисовывается только то, что изменилось',
  'Карты и фишки не мигают, когда приходит новое состояние стола',
  'Таймер хода идёт сам и не трогает остальной стол',
  'Карты и фишки движутся плавно, и на недорогом телефоне',
  'Пока ничего не происходит, ничего и не движется',
]

/**
 * Each text is also the key of its list item, so no text may occur twice in one list.
 */
const Facts = ({ title, items }: { title: string; items: readonly string[] }) => (
  <Card title={title}>
    <ul>
      {items.map((item) => (
        <li key={item}>{item}</li>
      ))}
    </ul>
  </Card>
)

/** The engine at work, and what there is to say about it. */
export default function EngineTabs() {
  return (
    <PanelTabs
      label="О движке"
      tabs={[
        { id: 'engine', label: 'Движок', content: <PokerEngineDemo /> },
        {
          id: 'about',
          label: 'Информация',
          content: (
            <>
              <Facts title="Как это работает:" items={HOW_IT_WORKS} />
              <Facts title="Оптимизации стола:" items={TABLE_CLAIMS} />
            </>
          ),
        },
      ]}
    />
  )
}
