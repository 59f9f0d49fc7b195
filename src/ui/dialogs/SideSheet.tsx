import { Drawer } from '@mantine/core'
import type { ReactNode } from 'react'
import { useScreen } from '../theme/use-screen.ts'
import classes from './SideSheet.module.css'
import { useLayer } from './use-layer.ts'
import { useTakesFocus } from './use-takes-focus.ts'

interface SideSheetProps {
  opened: boolean
  onClose: () => void
  title: ReactNode
  size?: string
  children: ReactNode
}

/** Lies beside the lists on a desktop, and in reach of the thumb on a phone. */
export function SideSheet({ size = 'sm', ...props }: SideSheetProps) {
  useLayer(props.opened, props.onClose)
  const takesFocus = useTakesFocus(props.opened)
  const isWide = useScreen('desktop')
  return (
    <Drawer
      {...props}
      {...takesFocus}
      size={size}
      position={isWide ? 'right' : 'bottom'}
      classNames={{ content: classes.sheet, header: classes.header }}
    />
  )
}
