/*
 * Picks an icon and a tone for a wallet movement by its type; the stylesheet shared with
 * DiamondWallet can colour it through data-tone.
 */
import { Gem, Gift, type LucideIcon, ShoppingBag, TrendingDown, TrendingUp, Trophy } from 'lucide-react'
import classes from './DiamondWallet.module.css'

const ICONS: Record<string, [icon: LucideIcon, tone: string]> = {
  purchase: [ShoppingBag, 'live'],
  admin_add: [Gift, 'gift'],
  bonus: [Gift, 'gift'],
  admin_remove: [TrendingDown, 'danger'],
  tournament_entry: [TrendingDown, 'danger'],
  tournament_prize: [Trophy, 'warning'],
  refund: [TrendingUp, 'refund'],
}

export function TransactionTypeIcon({ type }: { type: string }) {
  // Types without an entry above, such as cash_game_buyin, get the plain gem instead of failing on
  // a missing pair.
  const [Icon, tone] = ICONS[type] ?? [Gem, 'diamond']
  return <Icon className={classes.icon} data-tone={tone} size={20} aria-hidden />
}
