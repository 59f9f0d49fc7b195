import { ActionIcon, Button } from '@mantine/core'
import { ExternalLink, MessageCircle, Send } from 'lucide-react'
import type { ReactNode } from 'react'
import { Link } from 'react-router'
import { useSiteNotice } from '@/core/shell/use-site-notice.ts'
import { useBot } from '@/core/sign-in/use-bot.ts'
import { TELEGRAM_COMMUNITY } from '@/core/site/settings.ts'
import { useSite } from '@/core/site/site.ts'
import { getSiteAddress } from '@/core/site/site-mode.ts'
import { BrandMark } from '@/ui/BrandMark.tsx'
import { safeLink } from '@/ui/safe-link.ts'
import classes from './AggregatorFooter.module.css'

const COLUMNS = [
  {
    heading: 'Навигация',
    links: [
      { to: '/tournaments', label: 'Турниры' },
      { to: '/rating', label: 'Рейтинг' },
      { to: '/cross-rating', label: 'Кросс-рейтинг' },
      { to: '/clans', label: 'Клубы' },
      { to: '/calendar', label: 'Календарь' },
      { to: '/map', label: 'Карта' },
    ],
  },
  {
    heading: 'Информация',
    links: [
      { to: '/about', label: 'О проекте' },
      { to: '/blog', label: 'Блог' },
      { to: '/gallery', label: 'Галерея' },
      { to: '/terms', label: 'Оферта' },
      { to: '/privacy', label: 'Конфиденциальность' },
    ],
  },
]

const BESIDE = { target: '_blank', rel: 'noopener noreferrer' }

/** The end of the front page: all other pages, and the people behind them. */
export default function AggregatorFooter() {
  const { hasScreen } = useSite()
  const { brand, notice } = useSiteNotice()
  const { data: bot } = useBot(null)
  const community = safeLink(TELEGRAM_COMMUNITY)
  return (
    <footer className={classes.footer}>
      {hasScreen('/clans') && (
        <div className={classes.band}>
          <div>
            <h2>Найдите свой клуб</h2>
            <p>Все покерные клубы Москвы и расписание турниров</p>
          </div>
          <Button component={Link} to="/clans" variant="default">
            Каталог клубов
          </Button>
        </div>
      )}
      <div className={classes.columns}>
        <div className={classes.brand}>
          <BrandMark />
          <div>
            <strong>{brand}</strong>
            <small>Агрегатор покера</small>
            <small>{notice}</small>
          </div>
        </div>
        {COLUMNS.map(({ heading, links }) => (
          <Column key={heading} heading={heading}>
            {links
              .filter(({ to }) => hasScreen(to))
              .map(({ to, label }) => (
                <Link key={to} to={to}>
                  {label}
                </Link>
              ))}
          </Column>
        ))}
        <Column heading="Для клубов">
          <a href={getSiteAddress('platform')} {...BESIDE}>
            Tavrello <ExternalLink size={14} aria-hidden />
          </a>
        </Column>
        {(bot?.username || community) && (
          <Column heading="Связаться">
            <span>
              {bot?.username && (
                <ActionIcon
                  component="a"
                  href={`https://t.me/${bot.username}`}
                  aria-label="Бот в Telegram"
                  {...BESIDE}
                >
                  <Send size={20} aria-hidden />
                </ActionIcon>
              )}
              {community && (
                <ActionIcon component="a" href={community} aria-label="Сообщество в Telegram" {...BESIDE}>
                  <MessageCircle size={20} aria-hidden />
                </ActionIcon>
              )}
            </span>
          </Column>
        )}
      </div>
    </footer>
  )
}

const Column = ({ heading, children }: { heading: string; children: ReactNode }) => (
  <nav aria-label={heading}>
    <small>{heading}</small>
    {children}
  </nav>
)
