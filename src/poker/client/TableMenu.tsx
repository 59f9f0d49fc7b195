/*
 * Lists in a drawer what can be done beside playing, one button for each callback. Items whose
 * callback is optional are left out when it is missing. A press only calls that callback: onClose
 * belongs to the drawer and the layer, so a callback that should also shut the menu has to see to
 * it itself.
 */
import { Drawer, NavLink } from '@mantine/core'
import {
  Coins,
  History,
  LogOut,
  type LucideIcon,
  MessageCircle,
  Palette,
  Settings,
  Volume2,
  VolumeX,
} from 'lucide-react'
import { useLayer } from '@/ui/dialogs/use-layer.ts'
import classes from './TableMenu.module.css'

interface TableMenuProps {
  name?: string
  isOpen: boolean
  onClose: () => void
  /**
   * The item names the present state, on or off, not what a press will do.
   */
  isSoundOn: boolean
  onSound: () => void
  /** Only while more chips may be bought. */
  onTopUp?: () => void
  onLook: () => void
  onSettings: () => void
  onHistory?: () => void
  onChat?: () => void
  onLeave: () => void
}

/** Everything that can be done beside playing. */
export function TableMenu(props: TableMenuProps) {
  const {
    name = 'Стол',
    isOpen,
    onClose,
    isSoundOn,
    onSound,
    onTopUp,
    onLook,
    onSettings,
    onHistory,
    onChat,
    onLeave,
  } = props
  useLayer(isOpen, onClose)
  // A plain function called while rendering, not a component, so the buttons keep their identity
  // and focus from one render to the next. Icon has a capital because JSX would take a small
  // letter for an HTML tag. Only leaving the table passes a class of its own.
  const item = (label: string, Icon: LucideIcon, onClick: () => void, className = classes.item) => (
    <NavLink
      component="button"
      className={className}
      label={label}
      leftSection={<Icon size={20} aria-hidden />}
      onClick={onClick}
    />
  )
  return (
    <Drawer
      opened={isOpen}
      onClose={onClose}
      size="18rem"
      title={name}
      classNames={{ header: classes.header }}
    >
      {isSoundOn ? item('Звук вкл', Volume2, onSound) : item('Звук выкл', VolumeX, onSound)}
      {onTopUp && item('Докупить фишки', Coins, onTopUp)}
      {item('Персонализация', Palette, onLook)}
      {item('Настройки стола', Settings, onSettings)}
      {onChat && item('Чат стола', MessageCircle, onChat)}
      {onHistory && item('История рук', History, onHistory)}
      {item('Покинуть стол', LogOut, onLeave, classes.leave)}
    </Drawer>
  )
}
