/*
 * Shows a column of four cards: platform counts, fixed figures, links to the feature pages and the
 * way to found a club. The counts come from one query that runs a request per table side by side
 * and hands back plain numbers. They are joined to their labels and icons by position alone. The
 * other cards are drawn from constants, apart from the Telegram link, which depends on the site's
 * links.
 */
import { Button } from '@mantine/core'
import { useQuery } from '@tanstack/react-query'
import { ArrowRight, Building2, Send, Trophy, Users } from 'lucide-react'
import { Link } from 'react-router'
import { backendClient } from '@/core/backend/backend-client.ts'
import { BESIDE } from '@/core/shell/footer/FooterColumns.tsx'
import { useTelegramLinks } from '@/core/site/use-telegram-links.ts'
import { AnimatedCounter } from '@/ui/figures/AnimatedCounter.tsx'
import { Figures } from '@/ui/figures/Figures.tsx'
import { Card } from '@/ui/surfaces/Card.tsx'
import { FEATURE_LINKS, FOUND_CLUB } from './navigation.ts'
import classes from './PlatformAside.module.css'

/**
 * The order is a contract: countAll answers in this order and the list reads counts[index], so
 * both must keep going through this one array.
 */
const COUNTS = [
  { table: 'clans', label: 'Клубов', icon: Building2 },
  { table: 'tournaments', label: 'Турниров', icon: Trophy },
  { table: 'players', label: 'Игроков', icon: Users },
] as const

const PLATFORM_STATS = [
  ['Uptime', '99.9%'],
  ['Синхронизация', '<1с'],
  ['Поддержка', '24/7'],
  ['Настройка', '5 мин'],
] as const

/** What could not be counted stands there as 0. */
const countAll = () =>
  Promise.all(
    COUNTS.map(async ({ table }) => {
      // With head set, only the number travels and no rows are fetched.
      const all = backendClient.from(table).select('id', { count: 'exact', head: true })
      // Rows with a bot_kind are left out of the players; the other two tables are counted whole.
      const { count } = await (table === 'players' ? all.is('bot_kind', null) : all)
      // A failed count and an empty table look alike here: counts of 12, null and 340 become [12,
      // 0, 340], and the other two still show.
      return count ?? 0
    }),
  )

/** Beside every marketing page: how large the platform is, where else to read on, and the way in. */
export function PlatformAside() {
  // Until the answer is there the array is empty, so each counter starts from 0.
  const { data: counts = [] } = useQuery({ queryKey: ['platform-counts'], queryFn: countAll })
  const { bot } = useTelegramLinks()
  return (
    <div className={classes.aside}>
      <Card title="Платформа">
        <ul className={classes.counts}>
          {COUNTS.map(({ table, label, icon: Icon }, index) => (
            <li key={table}>
              <Icon size={20} aria-hidden />
              <AnimatedCounter className="display" value={counts[index] ?? 0} />
              <span>{label}</span>
            </li>
          ))}
        </ul>
      </Card>
      <Card title="Надёжность" caption="На что рассчитана платформа">
        <Figures items={PLATFORM_STATS} />
      </Card>
      <Card title="Модули">
        <nav className={classes.modules} aria-label="Модули">
          {FEATURE_LINKS.map(({ label, href, icon: Icon }) => (
            <Link key={href} to={href}>
              <Icon size={18} aria-hidden /> {label}
            </Link>
          ))}
        </nav>
      </Card>
      <Card title="Начните бесплатно" caption="Полный доступ, и без срока" tone="accent">
        <Button component={Link} to={FOUND_CLUB} rightSection={<ArrowRight size={18} aria-hidden />}>
          Создать клуб
        </Button>
        {bot && (
          <a className={classes.write} href={bot} {...BESIDE}>
            <Send size={16} aria-hidden /> Написать в Telegram
          </a>
        )}
      </Card>
    </div>
  )
}
