import { Button } from '@mantine/core'
import { Link } from 'react-router'
import { useSite } from '@/core/site/site.ts'
import { Card } from '@/ui/Card.tsx'

const LINKS = [
  ['/tournaments', 'Мои турниры'],
  ['/rating', 'Рейтинг игроков'],
  ['/about', 'О клубе'],
] as const

/** Where a player goes from his profile, as far as this site has the pages. */
export function QuickLinks() {
  const { hasScreen } = useSite()
  const links = LINKS.filter(([path]) => hasScreen(path))
  return (
    <>
      {links.length > 0 && (
        <Card title="Быстрые действия">
          {links.map(([path, label]) => (
            <Button key={path} component={Link} to={path} variant="default">
              {label}
            </Button>
          ))}
        </Card>
      )}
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
