/*
 * Draws one sample file as a card: its name, a picture or an icon, and the actions that copy its
 * address or delete it. The preview and the actions are exported beside the card, so that another
 * layout can use them without it. The list of files is not held here: after a confirmed deletion
 * the file is handed to the owner through `onDelete`.
 */
import { Copy, Trash2 } from 'lucide-react'
import type { ReactNode } from 'react'
import { copyText } from '@/ui/copying/clipboard.ts'
import { confirm } from '@/ui/dialogs/confirm.tsx'
import { RowActions } from '@/ui/lists/RowActions.tsx'
import { StorageImage } from '@/ui/pictures/StorageImage.tsx'
import { Card } from '@/ui/surfaces/Card.tsx'
import { showDone } from './Demonstration.tsx'
import classes from './SampleFileCard.module.css'
import { kindOf, type SampleFile } from './sample-files.ts'

interface FileActionsProps {
  file: SampleFile
  copied: string
  onDelete: (file: SampleFile) => void
}

export function FileActions({ file, copied, onDelete }: FileActionsProps) {
  const remove = async () => {
    // A falsy answer ends it here, so neither `onDelete` nor the notice of success runs.
    if (!(await confirm({ title: 'Удалить файл?', text: file.name, action: 'Удалить', danger: true }))) return
    onDelete(file)
    showDone('Успешно', 'Файл удален')
  }
  return (
    <RowActions
      of={file.name}
      actions={[
        { label: 'Скопировать URL', icon: Copy, run: () => copyText(file.url, copied) },
        { label: 'Удалить', icon: Trash2, run: remove },
      ]}
    />
  )
}

/** The picture itself, or the sign of its kind. */
export function FilePreview({ file, isSmall }: { file: SampleFile; isSmall?: boolean }) {
  const { kind, Icon } = kindOf(file)
  // The icon's box and the picture share these attributes, so the fallback keeps the look of the
  // picture it replaces.
  const look = { className: classes.preview, 'data-small': isSmall }
  const icon = (
    <div {...look}>
      <Icon size={isSmall ? 20 : 40} aria-hidden />
    </div>
  )
  return kind === 'image' ? <StorageImage {...look} src={file.url} alt="" fallback={icon} /> : icon
}

export const SampleFileCard = ({ children, ...props }: FileActionsProps & { children: ReactNode }) => (
  <Card
    title={props.file.name}
    cover={<FilePreview file={props.file} />}
    actions={<FileActions {...props} />}
  >
    {children}
  </Card>
)
