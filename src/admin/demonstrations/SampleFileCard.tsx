import { Copy, Trash2 } from 'lucide-react'
import type { ReactNode } from 'react'
import { Card } from '@/ui/Card.tsx'
import { copyText } from '@/ui/clipboard.ts'
import { confirm } from '@/ui/confirm.tsx'
import { RowActions } from '@/ui/RowActions.tsx'
import { StorageImage } from '@/ui/StorageImage.tsx'
import { showDone } from './Demonstration.tsx'
import classes from './SampleFileCard.module.css'
import { kindOf, type SampleFile } from './sample-files.ts'

interface SampleFileCardProps {
  file: SampleFile
  copied: string
  onDelete: (file: SampleFile) => void
  children: ReactNode
}

export function SampleFileCard({ file, copied, onDelete, children }: SampleFileCardProps) {
  const { kind, Icon } = kindOf(file)
  const remove = async () => {
    if (!(await confirm({ title: 'Удалить файл?', text: file.name, action: 'Удалить', danger: true }))) return
    onDelete(file)
    showDone('Успешно', 'Файл удален')
  }
  const icon = (
    <div className={classes.preview}>
      <Icon size={40} aria-hidden />
    </div>
  )
  return (
    <Card
      title={file.name}
      cover={
        kind === 'image' ? (
          <StorageImage className={classes.preview} src={file.url} alt="" fallback={icon} />
        ) : (
          icon
        )
      }
      actions={
        <RowActions
          of={file.name}
          actions={[
            { label: 'Скопировать URL', icon: Copy, run: () => copyText(file.url, copied) },
            { label: 'Удалить', icon: Trash2, run: remove },
          ]}
        />
      }
    >
      {children}
    </Card>
  )
}
