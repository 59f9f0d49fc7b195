import { Button } from '@mantine/core'
import { Link } from 'react-router'
import { knownOnPlatform } from '@/core/site/own-address.ts'
import { useSite } from '@/core/site/site.ts'
import { Card } from '@/ui/surfaces/Card.tsx'

type PageLink = readonly [path: string, label: string]

/** Clubs and the portal have none of their own, and their players look for it here. */
const ONLINE_POKER = '/online-poker'

const POKER_LINKS: PageLink[] = [
  [ONLINE_POKER, 'Онлайн-покер'],
  ['/poker-demo', 'Покерный движок'],
]

const LINKS: PageLink[] = [
  ['/tournaments', 'Мои турниры'],
  ['/rating', 'Рейтинг игроков'],
  ['/about', 'О клубе'],
  ...POKER_LINKS,
]

function Links({ links }: { links: PageLink[] }) {
  const { hasScreen } = useSite()
  const open = links.filter(([path]) => hasScreen(path) || path === ONLINE_POKER)
  return (
    open.length > 0 && (
      <Card title="Быстрые действия">
        {open.map(([path, label]) => (
          <Button
            key={path}
            component={Link}
            to={hasScreen(path) ? path : knownOnPlatform(path)}
            reloadDocument={!hasScreen(path)}
            variant="default"
          >
            {label}
          </Button>
        ))}
      </Card>
    )
  )
}

/** On phones the site's own bar leads everywhere else. */
export const PokerLinks = () => <Links links={POKER_LINKS} />

/** Where a player goes from his profile, as far as this site has the pages. */
export function QuickLinks() {
  const { hasScreen } = useSite()
  return (
    <>
      <Links links={LINKS} />
      {hasScreen('/tournaments') && (
        <Card
          tone="accent"
          title="Сыграй ещё!"
          caption="Запишись на ближайший турнир"
          to="/tournaments"
          actions={<strong>Играть</strong>}
        />
      )}
    </>
  )
}
