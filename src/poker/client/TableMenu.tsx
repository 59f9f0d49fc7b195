import { Drawer, NavLink } from '@mantine/core'
import { Coins, LogOut, Palette, Settings, Volume2, VolumeX } from 'lucide-react'
import classes from './TableMenu.module.css'

interface TableMenuProps {
  isOpen: boolean
  onClose: () => void
  isSoundOn: boolean
  onSound: () => void
  /** Only while more chips may be bought. */
  onTopUp?: () => void
  onLook: () => void
  onSettings: () => void
  onLeave: () => void
}

/** Everything that can be done beside playing. */
export function TableMenu(props: TableMenuProps) {
  const { isOpen, onClose, isSoundOn, onSound, onTopUp, onLook, onSettings, onLeave } = props
  const icon = { size: 20, 'aria-hidden': true }
  const SoundIcon = isSoundOn ? Volume2 : VolumeX
  return (
    <Drawer
      opened={isOpen}
      onClose={onClose}
      size="18rem"
      title="Стол"
      classNames={{ header: classes.header }}
    >
      <NavLink
        component="button"
        label={isSoundOn ? 'Звук вкл' : 'Звук выкл'}
        leftSection={<SoundIcon {...icon} />}
        onClick={onSound}
      />
      {onTopUp && (
        <NavLink
          component="button"
          label="Докупить фишки"
          leftSection={<Coins {...icon} />}
          onClick={onTopUp}
        />
      )}
      <NavLink
        component="button"
        label="Персонализация"
        leftSection={<Palette {...icon} />}
        onClick={onLook}
      />
      <NavLink
        component="button"
        label="Настройки стола"
        leftSection={<Settings {...icon} />}
        onClick={onSettings}
      />
      <NavLink
        component="button"
        className={classes.leave}
        label="Покинуть стол"
        leftSection={<LogOut {...icon} />}
        onClick={onLeave}
      />
    </Drawer>
  )
}
