/*
 * Shows a preview of the poker table under the name of the current theme, with a button that leads
 * to the practice table. Below it stand a card for online play, if the site has that screen, and
 * the engine tabs inside Later. The page keeps no state of its own: the theme comes from the poker
 * preferences, the list of screens from the site.
 */
import { Badge, Button } from '@mantine/core'
import { ArrowLeft } from 'lucide-react'
import { Link } from 'react-router'
import { PublicPage } from '@/core/shell/PublicPage.tsx'
import { lazyPart } from '@/core/site/lazy-part.ts'
import { useSite } from '@/core/site/site.ts'
import { Later } from '@/ui/scrolling/Later.tsx'
import { Card } from '@/ui/surfaces/Card.tsx'
import { SectionHeading } from '@/ui/surfaces/SectionHeading.tsx'
import { PRACTICE_TABLE } from '../protocol.ts'
import { TablePreview } from '../table-kit/demo/TablePreview.tsx'
import { usePokerPreferences } from '../table-kit/preferences.ts'

/**
 * Made once, outside the component: made anew in each render it would be another component type,
 * and React would mount the tabs afresh. The import sits in a function, so loading this page
 * doesn't load the tabs by itself.
 */
const EngineTabs = lazyPart(() => import('../table-kit/demo/EngineTabs.tsx'))

/**
 * Both the question to hasScreen and the link use this address, so the card can't lead anywhere
 * but to the screen that was asked about.
 */
const LOBBY = '/online-poker'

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
        actions={
          <>
            <Badge variant="filled" color="live">
              STABLE
            </Badge>
            <Button component={Link} to={`/table/${PRACTICE_TABLE}`}>
              Играть
            </Button>
          </>
        }
      >
        <TablePreview />
      </Card>
      {hasScreen(LOBBY) && (
        <Card
          title="Онлайн покер"
          caption="Играйте с другими игроками в реальном времени"
          footer={
            <Button component={Link} to={LOBBY} variant="default">
              Играть онлайн
            </Button>
          }
        />
      )}
      <Later height="12rem">
        <EngineTabs />
      </Later>
    </PublicPage>
  )
}
