import { ActionIcon } from '@mantine/core'
import { Menu, Palette, Settings, Volume2, VolumeX, X } from 'lucide-react'
import { BRAND_LOGO } from '@/ui/brand-logo.ts'
import { formatNumber } from '@/ui/format.ts'
import classes from './TableHeader.module.css'

interface TableHeaderProps {
  isMenuOpen: boolean
  onMenu: () => void
  isSoundOn: boolean
  onSound: () => void
  onLook: () => void
  onSettings: () => void
  stakes: { smallBlind: number; bigBlind: number; ante?: number } | null
}

/** Along the upper edge, and along the left one of a phone that lies. */
export const TableHeader = (props: TableHeaderProps) => {
  const { isMenuOpen, onMenu, isSoundOn, onSound, onLook, onSettings, stakes } = props
  const icon = { size: 20, 'aria-hidden': true }
  return (
    <header className={classes.header}>
      <ActionIcon aria-label="Меню" aria-expanded={isMenuOpen} onClick={onMenu}>
        {isMenuOpen ? <X {...icon} /> : <Menu {...icon} />}
      </ActionIcon>
      <img src={BRAND_LOGO} alt="Brennick" />
      <div className={`figures ${classes.stakes}`}>
        {stakes && (
          <>
            <span>
              <small>Блайнды:</small> {formatNumber(stakes.smallBlind)}/{formatNumber(stakes.bigBlind)}
            </span>{' '}
            {stakes.ante ? <small>анте {formatNumber(stakes.ante)}</small> : null}
          </>
        )}
      </div>
      <ActionIcon aria-label={isSoundOn ? 'Выключить звук' : 'Включить звук'} onClick={onSound}>
        {isSoundOn ? <Volume2 {...icon} /> : <VolumeX {...icon} />}
      </ActionIcon>
      <ActionIcon aria-label="Персонализация" onClick={onLook}>
        <Palette {...icon} />
      </ActionIcon>
      <ActionIcon aria-label="Настройки стола" onClick={onSettings}>
        <Settings {...icon} />
      </ActionIcon>
    </header>
  )
}
