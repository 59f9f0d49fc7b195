/*
 * Draws the bar of the table: the menu button and logo, then the name with its blinds, then chat,
 * sound, looks and settings. It holds no state; each press goes straight to a callback, and the
 * new look comes back through the props. Without onChat there is neither a chat button nor a mark
 * for unread words.
 */
import { ActionIcon, Indicator } from '@mantine/core'
import { Menu, MessageCircle, Palette, Settings, Volume2, VolumeX, X } from 'lucide-react'
import { platformName } from '@/core/site/platform-name.ts'
import { formatNumber } from '@/ui/text/format.ts'
import { BRAND_LOGO } from '@/ui/theme/brand-logo.ts'
import classes from './TableHeader.module.css'

interface TableHeaderProps {
  /**
   * Until it is known, the heading says «Стол».
   */
  name?: string
  /**
   * Changes the icon to a cross and is told to screen readers as aria-expanded; the label stays
   * the same, and so does the callback, which therefore has to both open and close.
   */
  isMenuOpen: boolean
  onMenu: () => void
  isSoundOn: boolean
  onSound: () => void
  onLook: () => void
  onSettings: () => void
  /** Opens the chat. */
  onChat?: () => void
  /**
   * Marks two places, the menu button and the chat button, so that the news is seen also where the
   * chat button is not. The mark on the menu needs onChat too.
   */
  hasNews: boolean
  /** Missing until they are known, and at a tournament's table, which shows its level in their place. */
  stakes: { smallBlind: number; bigBlind: number; ante?: number } | null
  isTournament: boolean
}

/** Along the upper edge, on a phone held sideways along the left one. A phone has the chat in the menu. */
export const TableHeader = (props: TableHeaderProps) => {
  const { name, isMenuOpen, onMenu, isSoundOn, onSound, onLook, onSettings, onChat, hasNews } = props
  // An ante of 0 is treated like a missing one: blinds of 50 and 100 with ante 0 show the two
  // blinds and no more. For isTournament, false is turned into undefined, because React would
  // otherwise write data-unseen="false" and a selector for the bare attribute would still match.
  const { stakes, isTournament } = props
  // Shared by all the icons. They are hidden from screen readers because each button has its own
  // aria-label.
  const icon = { size: 20, 'aria-hidden': true }
  return (
    <header className={classes.header}>
      <div>
        <ActionIcon aria-label="Меню" aria-expanded={isMenuOpen} onClick={onMenu}>
          {isMenuOpen ? <X {...icon} /> : <Menu {...icon} />}
          {hasNews && onChat && <i className={classes.news} />}
        </ActionIcon>
        <img className={classes.spare} src={BRAND_LOGO} alt={platformName()} />
      </div>
      <div className={`figures ${classes.stakes}`} data-unseen={isTournament || undefined}>
        <h1>{name ?? 'Стол'}</h1>
        {stakes && (
          <span>
            <small>Блайнды:</small> {formatNumber(stakes.smallBlind)}/{formatNumber(stakes.bigBlind)}{' '}
            {stakes.ante ? <small>анте {formatNumber(stakes.ante)}</small> : null}
          </span>
        )}
      </div>
      <div>
        {onChat && (
          <ActionIcon className={classes.spare} aria-label="Чат" onClick={onChat}>
            <Indicator disabled={!hasNews} color="danger">
              <MessageCircle {...icon} />
            </Indicator>
          </ActionIcon>
        )}
        <ActionIcon data-sound aria-label={isSoundOn ? 'Выключить звук' : 'Включить звук'} onClick={onSound}>
          {isSoundOn ? <Volume2 {...icon} /> : <VolumeX {...icon} />}
        </ActionIcon>
        <ActionIcon aria-label="Персонализация" onClick={onLook}>
          <Palette {...icon} />
        </ActionIcon>
        <ActionIcon aria-label="Настройки стола" onClick={onSettings}>
          <Settings {...icon} />
        </ActionIcon>
      </div>
    </header>
  )
}
