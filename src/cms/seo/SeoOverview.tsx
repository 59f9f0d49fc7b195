/*
 * Lists the stored SEO records under three summary figures and swaps a card for its form while
 * that record is edited. Which record is open is decided by the editing state the caller passes
 * in; closing a form goes back through the same state. The caller also supplies the add button,
 * which appears here when there are no records.
 */
import { Button } from '@mantine/core'
import { Plus } from 'lucide-react'
import type { ReactNode } from 'react'
import type { RecordEditing } from '@/core/forms/record-editing.ts'
import { QueryState } from '@/ui/feedback/QueryState.tsx'
import { EmptyState, WaitingRows } from '@/ui/feedback/States.tsx'
import { Figures } from '@/ui/figures/Figures.tsx'
import { SeoEditDialog } from './SeoEditDialog.tsx'
import { SeoRecordCard } from './SeoRecordCard.tsx'
import { type SeoValues, useCmsSeo } from './use-cms-seo.ts'

interface AddRecordButtonProps {
  /** Where the page has another main button. */
  isQuiet?: boolean
  onClick: () => void
}

/**
 * Quiet gives Mantine's default variant; otherwise the variant is left undefined, so the theme's
 * own choice applies.
 */
export const AddRecordButton = ({ isQuiet, onClick }: AddRecordButtonProps) => (
  <Button variant={isQuiet ? 'default' : undefined} leftSection={<Plus size={18} />} onClick={onClick}>
    Добавить SEO данные
  </Button>
)

interface SeoOverviewProps {
  editing: RecordEditing
  /** The button that begins a record. */
  add: ReactNode
  /** Hears what the open form holds. */
  onTyped?: (values: SeoValues) => void
}

export function SeoOverview({ editing, add, onTyped }: SeoOverviewProps) {
  // Shared by the new-record form and the forms in the list, so both close and report typing
  // alike. The new-record form stands outside QueryState and therefore doesn't depend on the list
  // having loaded or holding anything.
  const form = { onClose: editing.close, onTyped }
  return (
    <>
      {editing.isNew && <SeoEditDialog {...form} />}
      <QueryState
        query={useCmsSeo()}
        waiting={<WaitingRows count={3} />}
        empty={
          <EmptyState title="Нет SEO данных" text="Создайте первые SEO настройки">
            {add}
          </EmptyState>
        }
      >
        {(records) => {
          // A record counts as complete when both texts are filled; null and an empty string both
          // count as missing. With five records of which three have both, the figures read 5, 3
          // and 2.
          const complete = records.filter((one) => one.meta_title && one.meta_description).length
          return (
            <>
              <Figures
                items={[
                  ['Настроенных страниц', records.length],
                  ['Полностью оптимизированы', complete],
                  ['Требуют доработки', records.length - complete],
                ]}
              />
              {records.map((record) =>
                editing.isEdited(record.id) ? (
                  <SeoEditDialog key={record.id} record={record} {...form} />
                ) : (
                  <SeoRecordCard key={record.id} record={record} onEdit={() => editing.edit(record.id)} />
                ),
              )}
            </>
          )
        }}
      </QueryState>
    </>
  )
}
