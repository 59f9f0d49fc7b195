/*
 * Lists the testimonials, with a form for a new one above them and an editing form in each record.
 * Content rows are loaded raw and combined by readTestimonials; the raw rows are kept as well,
 * because deleting has to hand them back if it is undone. Every write reloads SITE_CONTENT_KEY,
 * which brings the list up to date.
 */
import { Avatar, Badge, Group, Rating, Stack, Text } from '@mantine/core'
import { MessageSquareQuote } from 'lucide-react'
import { resolveImageUrl } from '@/core/files/images.ts'
import { RecordList } from '@/core/forms/RecordList.tsx'
import { useRecordEditing } from '@/core/forms/record-editing.ts'
import { useOfferBack } from '@/core/writing/use-offer-back.ts'
import { useWrite } from '@/core/writing/use-write.ts'
import { QueryState } from '@/ui/feedback/QueryState.tsx'
import { EmptyState } from '@/ui/feedback/States.tsx'
import { Card } from '@/ui/surfaces/Card.tsx'
import { SectionHeading } from '@/ui/surfaces/SectionHeading.tsx'
import {
  addContent,
  type CmsContentItem,
  SITE_CONTENT_KEY,
  savePageContent,
  useCmsContentAdmin,
} from '../content.ts'
import { TestimonialForm } from './TestimonialForm.tsx'
import { readTestimonials, TESTIMONIALS_PAGE, type Testimonial } from './testimonials.ts'

/** What players say about the platform. */
export default function TestimonialsEditor() {
  // An empty answer isn't treated as empty here, since the form for the first testimonial appears
  // only inside Testimonials.
  return (
    <Stack gap="lg">
      <SectionHeading level={1} title="Редактор отзывов" caption="Управление отзывами игроков на сайте" />
      <Text c="dimmed">Сейчас страницы сайта отзывов не показывают: они хранятся здесь.</Text>
      <QueryState
        query={useCmsContentAdmin([TESTIMONIALS_PAGE])}
        failed="Не удалось загрузить отзывы"
        isEmpty={() => false}
      >
        {(items) => <Testimonials items={items} />}
      </QueryState>
    </Stack>
  )
}

/**
 * Apart from the editor, so that its hooks start with rows already loaded.
 */
function Testimonials({ items }: { items: readonly CmsContentItem[] }) {
  const testimonials = readTestimonials(items)
  const editing = useRecordEditing()
  // The form for a new testimonial makes way while a record is being edited. With an empty list it
  // shows in any case: if the last record is deleted while its form is open, editing may still
  // count as open.
  const isWriting = !editing.isOpen || !testimonials.length
  // Another that has taken its place meanwhile stays.
  const offerBack = useOfferBack(addContent, {
    reloads: [SITE_CONTENT_KEY],
    done: 'Отзыв возвращён',
    failed: 'Не удалось вернуть отзыв',
  })
  // Removes all texts of one testimonial and returns them with the name, which done needs for its
  // message and the offer to undo.
  const [remove] = useWrite(
    async ({ id, name }: Testimonial) => {
      // The closing underscore matters: 'testimonial_1_' doesn't match 'testimonial_10_name',
      // while 'testimonial_1' would. Rows that readTestimonials passes over, such as inactive
      // ones, are taken along, too.
      const texts = items.filter(({ content_key }) => content_key.startsWith(`${id}_`))
      // Saves an empty list for this beginning of keys, which leaves the other testimonials of the
      // page alone.
      await savePageContent(TESTIMONIALS_PAGE, [], `${id}_`)
      return { texts, name }
    },
    {
      reloads: [SITE_CONTENT_KEY],
      isUndoable: true,
      // The third entry carries the way back: it holds the rows as they were before the deletion.
      done: ({ texts, name }) => ['Успешно', `Отзыв удален: ${name}`, offerBack(texts)],
      failed: 'Не удалось удалить отзыв',
    },
  )
  // The heading counts testimonials rather than rows, of which each may have three.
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
