import { Avatar, Badge, Group, Rating, Stack, Text } from '@mantine/core'
import { MessageSquareQuote } from 'lucide-react'
import { deleteFile } from '@/core/files/delete-file.ts'
import { resolveImageUrl } from '@/core/files/images.ts'
import { RecordList } from '@/core/forms/RecordList.tsx'
import { useRecordEditing } from '@/core/forms/record-editing.ts'
import { useWrite } from '@/core/writing/use-write.ts'
import { QueryState } from '@/ui/feedback/QueryState.tsx'
import { EmptyState } from '@/ui/feedback/States.tsx'
import { Card } from '@/ui/surfaces/Card.tsx'
import { SectionHeading } from '@/ui/surfaces/SectionHeading.tsx'
import { SITE_CONTENT_KEY, savePageContent, useCmsContentAdmin } from '../content.ts'
import { PHOTOS, TestimonialForm } from './TestimonialForm.tsx'
import { readTestimonials, TESTIMONIALS_PAGE, type Testimonial } from './testimonials.ts'

/** What players say about the platform. */
export default function TestimonialsEditor() {
  return (
    <Stack gap="lg">
      <SectionHeading level={1} title="Редактор отзывов" caption="Управление отзывами игроков на сайте" />
      <Text c="dimmed">Сейчас страницы сайта отзывов не показывают: они хранятся здесь.</Text>
      <QueryState
        query={useCmsContentAdmin([TESTIMONIALS_PAGE])}
        failed="Не удалось загрузить отзывы"
        isEmpty={() => false}
      >
        {(items) => <Testimonials testimonials={readTestimonials(items)} />}
      </QueryState>
    </Stack>
  )
}

function Testimonials({ testimonials }: { testimonials: readonly Testimonial[] }) {
  const editing = useRecordEditing()
  const isWriting = !editing.isOpen || !testimonials.length
  const [remove] = useWrite(
    async ({ id, image }: Testimonial) => {
      await savePageContent(TESTIMONIALS_PAGE, [], `${id}_`)
      await deleteFile(image, PHOTOS)
    },
    { reloads: [SITE_CONTENT_KEY], done: ['Успешно', 'Отзыв удален'], failed: 'Не удалось удалить отзыв' },
  )
  return (
    <>
      {isWriting && (
        <Card title="Добавить отзыв">
          <TestimonialForm />
        </Card>
      )}
      <SectionHeading title={`Отзывы (${testimonials.length})`} />
      {testimonials.length ? (
        <RecordList
          records={testimonials}
          editing={editing}
          nameOf={({ name }) => name || 'Без имени'}
          captionOf={({ position, rating }) => (
            <Group gap="sm">
              <Rating value={rating} readOnly size="xs" role="img" aria-label={`Оценка: ${rating}`} />
              <Badge color="gray" tt="none">
                Позиция: {position}
              </Badge>
            </Group>
          )}
          formTitle="Редактировать отзыв"
          form={(testimonial) => (
            <TestimonialForm testimonial={testimonial} onDone={editing.close} onCancel={editing.close} />
          )}
          onRemove={remove}
          removeQuestion="Удалить отзыв?"
        >
          {({ text, image }) => (
            <Group wrap="nowrap" align="start">
              {image && <Avatar src={resolveImageUrl(image)} alt="" size="lg" />}
              <span>«{text}»</span>
            </Group>
          )}
        </RecordList>
      ) : (
        <EmptyState icon={MessageSquareQuote} title="Пока нет отзывов. Добавьте первый отзыв выше." />
      )}
    </>
  )
}
