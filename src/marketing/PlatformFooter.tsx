/*
 * Draws the marketing footer from two columns of links, the first built from the same feature
 * links as the aside.
 */
import { FooterColumns } from '@/core/shell/footer/FooterColumns.tsx'
import { Card } from '@/ui/surfaces/Card.tsx'
import { FEATURE_LINKS } from './navigation.ts'

/**
 * FooterColumns takes the address as "to", so href is renamed here.
 */
const COLUMNS = [
  { heading: 'Продукт', links: FEATURE_LINKS.map(({ href, label }) => ({ to: href, label })) },
  {
    heading: 'Компания',
    links: [
      { to: '/terms', label: 'Оферта' },
      { to: '/privacy', label: 'Конфиденциальность' },
    ],
  },
]

export const PlatformFooter = () => (
  <footer>
    <Card>
      <FooterColumns caption="Платформа для покерных клубов" columns={COLUMNS} />
    </Card>
  </footer>
)
