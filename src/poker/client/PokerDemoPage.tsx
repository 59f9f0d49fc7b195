import { Badge, Button, List } from '@mantine/core'
import { ArrowLeft } from 'lucide-react'
import { Link } from 'react-router'
import { PublicPage } from '@/core/shell/PublicPage.tsx'
import { useSite } from '@/core/site/site.ts'
import { Card } from '@/ui/Card.tsx'
import { PanelTabs } from '@/ui/PanelTabs.tsx'
import { SectionHeading } from '@/ui/SectionHeading.tsx'
import { PokerEngineDemo } from '../table-kit/demo/PokerEngineDemo.tsx'
import { TablePreview } from '../table-kit/demo/TablePreview.tsx'
import { usePokerPreferences } from '../table-kit/preferences.ts'

const LOBBY = '/online-poker'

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

/** What the poker table and its rules can do, for everybody who passes by. */
export default function PokerDemoPage() {
  const { hasScreen } = useSite()
  const { currentTableTheme } = usePokerPreferences()
  return (
    <PublicPage width="public">
      <SectionHeading
        level={1}
        title="Покерный движок"
        caption="Демонстрация работы игрового движка: раздача карт, оценка комбинаций"
      >
        <Button component={Link} to="/" variant="subtle" color="gray" leftSection={<ArrowLeft size={18} />}>
          Назад
        </Button>
      </SectionHeading>
      <Card
        level={2}
        title={`Стол «${currentTableTheme.name}»`}
        caption="Оптимизированный стол без миганий и лагов"
        actions={<Badge color="live">STABLE</Badge>}
      >
        <TablePreview />
      </Card>
      {hasScreen(LOBBY) && (
        <Card
          title="Онлайн покер"
          caption="Играйте с другими игроками в реальном времени"
          footer={
            <Button component={Link} to={LOBBY}>
              Играть онлайн
            </Button>
          }
        />
      )}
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
    </PublicPage>
  )
}

const Facts = ({ title, items }: { title: string; items: readonly string[] }) => (
  <Card title={title}>
    <List>
      {items.map((item) => (
        <List.Item key={item}>{item}</List.Item>
      ))}
    </List>
  </Card>
)
