import { Alert, Stack } from '@mantine/core'
import { Pencil, Trash2 } from 'lucide-react'
import { type ReactNode, useMemo, useState } from 'react'
import { confirm } from '@/ui/dialogs/confirm.tsx'
import { useLeaving, useLeft } from '@/ui/dialogs/left.ts'
import { RowActions } from '@/ui/lists/RowActions.tsx'
import { useStayingPut } from '@/ui/lists/use-staying-put.ts'
import { Card } from '@/ui/surfaces/Card.tsx'
import type { RecordEditing } from './record-editing.ts'

interface RecordListProps<Row> {
  records: readonly Row[]
  editing: Pick<RecordEditing, 'isEdited' | 'edit'>
  /** How people call a record; its card's title, if no other is drawn. */
  nameOf: (record: Row) => string
  titleOf?: (record: Row) => ReactNode
  captionOf?: (record: Row) => ReactNode
  /** Heads the form of a record that is being changed. */
  formTitle?: string
  /** The same form as for a new record, filled with this one. */
  form: (record: Row) => ReactNode
  onRemove: (record: Row) => unknown
  /** What is asked first; without it a record goes at once. */
  removeQuestion?: string
  children?: (record: Row) => ReactNode
}

/** Records that are added, changed and removed one by one: the one that is being changed is a form in its place. */
export const RecordList = <Row extends { id: string }>(props: RecordListProps<Row>) => {
  const { records, editing, nameOf, titleOf = nameOf, captionOf, formTitle, form } = props
  const { onRemove, removeQuestion } = props
  const remove = async (record: Row) => {
    const question = removeQuestion && {
      title: removeQuestion,
      text: nameOf(record),
      action: 'Удалить',
      danger: true,
    }
    if (!question || (await confirm(question))) onRemove(record)
  }
  const edited = records.find(({ id }) => editing.isEdited(id))
  const earlier = useLeft<Row>('edited')
  const [kept, setKept] = useState(edited ?? earlier)
  useLeaving('edited', () => (kept && editing.isEdited(kept.id) ? kept : undefined))
  if (edited && edited !== kept) setKept(edited)
  // Somebody else has removed it, but what was typed about it must not vanish under the hands.
  const removed = !edited && kept && editing.isEdited(kept.id) ? kept : undefined
  const rows = useMemo(() => (removed ? [...records, removed] : records), [records, removed])
  const [shown, left, list] = useStayingPut(rows)
  return (
    <Stack gap="md" ref={list}>
      {shown.map((record) =>
        editing.isEdited(record.id) ? (
          <Card key={record.id} title={formTitle}>
            {removed && (
              <Alert color="warning" role="alert">
                Кто-то удалил эту запись. Скопируйте текст, если он нужен в новой.
              </Alert>
            )}
            {form(record)}
          </Card>
        ) : (
          <div
            key={record.id}
            inert={left.has(record.id)}
            style={{ opacity: left.has(record.id) ? 0.35 : undefined }}
          >
            <Card
              title={titleOf(record)}
              caption={captionOf?.(record)}
              actions={
                <RowActions
                  of={nameOf(record)}
                  actions={[
                    { label: 'Изменить', icon: Pencil, run: () => editing.edit(record.id) },
                    { label: 'Удалить', icon: Trash2, run: () => remove(record) },
                  ]}
                />
              }
            >
              {props.children?.(record)}
            </Card>
          </div>
        ),
      )}
    </Stack>
  )
}
