import { UnstyledButton } from '@mantine/core'
import type { LucideIcon } from 'lucide-react'
import { type DragEvent, type ReactNode, useRef, useState } from 'react'
import { useArriving } from '../forms/arriving.ts'
import classes from './FileDrop.module.css'

interface FileDropProps {
  /** What the file chooser offers; what is dropped may be anything. */
  accept: string
  onFile: (file: File) => void
  /** Somebody begins to choose one. */
  onChoice?: () => void
  icon: LucideIcon
  /** Left out where `children` fill the frame. */
  invitation?: ReactNode
  /** What is being done with the last file; until then no other can be chosen. */
  busy?: ReactNode
  /** Width to height. */
  ratio?: string
  children?: (choose: () => void) => ReactNode
}

/** A frame that takes a file: chosen with a press, or dropped on it. */
export function FileDrop(props: FileDropProps) {
  const { accept, onFile, onChoice, icon: Icon, invitation, busy, ratio, children } = props
  const chooser = useRef<HTMLInputElement>(null)
  const [isOver, setIsOver] = useState(false)
  useArriving(Boolean(busy))

  const choose = () => {
    onChoice?.()
    chooser.current?.click()
  }
  const take = (files: FileList | null) => {
    const file = files?.[0]
    if (file && !busy) onFile(file)
  }
  const carry = (event: DragEvent, isOver: boolean) => {
    event.preventDefault()
    setIsOver(isOver)
  }
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: dropping is a second way; the button is the first
    <div
      className={classes.frame}
      style={{ aspectRatio: ratio }}
      data-over={isOver || undefined}
      onDragOver={(event) => carry(event, true)}
      onDragLeave={(event) => carry(event, false)}
      onDrop={(event) => {
        carry(event, false)
        take(event.dataTransfer.files)
      }}
    >
      {invitation && (
        <UnstyledButton className={classes.invitation} disabled={Boolean(busy)} onClick={choose}>
          <Icon size={26} aria-hidden />
          {invitation}
        </UnstyledButton>
      )}
      {children?.(choose)}
      {busy && (
        <div className={classes.busy} role="status">
          {busy}
        </div>
      )}
      <input
        ref={chooser}
        type="file"
        hidden
        accept={accept}
        onChange={({ currentTarget }) => {
          take(currentTarget.files)
          // So that the same file can be chosen again.
          currentTarget.value = ''
        }}
      />
    </div>
  )
}
