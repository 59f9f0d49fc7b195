/*
 * Shows the same record list and add button as the full console, but with an editing state of its
 * own and no onTyped listener, since no preview stands beside it.
 */
import { useRecordEditing } from '@/core/forms/record-editing.ts'
import { SectionHeading } from '@/ui/surfaces/SectionHeading.tsx'
import { AddRecordButton, SeoOverview } from './SeoOverview.tsx'

/** The records without their tools, among a site's other texts. */
export default function SeoRecords() {
  const editing = useRecordEditing()
  const add = <AddRecordButton onClick={() => editing.add()} />
  return (
    <>
      <SectionHeading title="SEO данные страниц">{add}</SectionHeading>
      <SeoOverview editing={editing} add={add} />
    </>
  )
}
