import { Button, Stack } from '@mantine/core'
import { Plus } from 'lucide-react'
import { useRecordEditing } from '@/core/forms/record-editing.ts'
import { Figures } from '@/ui/Figures.tsx'
import { QueryState } from '@/ui/QueryState.tsx'
import { SectionHeading } from '@/ui/SectionHeading.tsx'
import { EmptyState, WaitingRows } from '@/ui/States.tsx'
import { SeoEditDialog } from './SeoEditDialog.tsx'
import { SeoRecordCard } from './SeoRecordCard.tsx'
import { useCmsSeo } from './use-cms-seo.ts'

/** How the site's pages present themselves to search engines. */
export default function SeoManager() {
  const query = useCmsSeo()
  const editing = useRecordEditing()
  const add = (
    <Button leftSection={<Plus size={18} />} onClick={() => editing.add()}>
      Добавить SEO данные
    </Button>
  )
  return (
    <Stack gap="lg">
      <SectionHeading
        level={1}
        title="SEO Управление"
        caption="Полнофункциональный инструмент для SEO оптимизации"
      >
        {add}
      </SectionHeading>
      {editing.isNew && <SeoEditDialog onClose={editing.close} />}
      <QueryState
        query={query}
        waiting={<WaitingRows count={3} />}
        empty={
          <EmptyState title="Нет SEO данных" text="Создайте первые SEO настройки">
            {add}
          </EmptyState>
        }
      >
        {(records) => {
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
                  <SeoEditDialog key={record.id} record={record} onClose={editing.close} />
                ) : (
                  <SeoRecordCard key={record.id} record={record} onEdit={() => editing.edit(record.id)} />
                ),
              )}
            </>
          )
        }}
      </QueryState>
    </Stack>
  )
}
