/*
 * Shows one legal document and lets the player accept it in steps: reaching the end of the text
 * enables the checkbox, ticking it enables the button, and the button sends the consent to the
 * backend. The end can be reached by scrolling or by the text fitting its box, and both ways set
 * the same flag. The write names the club's missing consents as what to reload, so what is still
 * to be accepted comes from that query and not from this page.
 */
import { Button, Checkbox } from '@mantine/core'
import { type UIEvent, useEffect, useRef, useState } from 'react'
import { callFunction } from '@/core/backend/call-function.ts'
import { useWrite } from '@/core/writing/use-write.ts'
import { SectionHeading } from '@/ui/surfaces/SectionHeading.tsx'
import { Markdown } from '@/ui/text/Markdown.tsx'
import classes from './ConsentPage.module.css'
import { iconOfDocument, titleOfDocument } from './documents.ts'
import { type ClubWithDocuments, type LegalDocument, missingConsentsKey } from './queries.ts'

interface ConsentPageProps {
  club: ClubWithDocuments
  document: LegalDocument
  place: number
  count: number
  /**
   * Without it no cancel button is drawn, and accepting is the one action offered.
   */
  onRefuse?: () => void
}

/** Nearer to the end than this, a text has been read. */
const END_PX = 50

/**
 * A 2000 px text in a 600 px box has ended just past scroll position 1350, since 2000 - 1351 - 600
 * leaves 49. A text that fits leaves 0, so it has ended without any scrolling.
 */
const hasEnded = ({ scrollHeight, scrollTop, clientHeight }: HTMLElement) =>
  scrollHeight - scrollTop - clientHeight < END_PX

/** One document, to be read to its end and accepted. */
export function ConsentPage({ club, document, place, count, onRefuse }: ConsentPageProps) {
  const text = useRef<HTMLDivElement>(null)
  // Goes from false to true and not back, so scrolling up again keeps the checkbox enabled. It
  // belongs to the mounted page and not to the document: another document starts unread only on a
  // fresh mount.
  const [isRead, setIsRead] = useState(false)
  const [isTicked, setIsTicked] = useState(false)
  const title = titleOfDocument(document.doc_type)
  const Icon = iconOfDocument(document.doc_type)
  const isLast = place === count

  // A text that fits needs no scrolling. Its height is known only once it is formatted.
  useEffect(() => {
    const element = text.current
    if (!element) return
    // An empty box fits too. Without the check for text, a document would count as read before its
    // words are there.
    const look = () => {
      if (element.textContent && hasEnded(element)) setIsRead(true)
    }
    // The child is watched because the box may keep its size while the text inside it grows.
    // Observing also reports once at the start, which covers a text that is already laid out.
    const watcher = new ResizeObserver(look)
    for (const part of element.children) watcher.observe(part)
    return () => watcher.disconnect()
  }, [])

  // Version and id are sent together with the type, so the consent names the exact document that
  // was on screen. A success message appears after the last document only.
  const [accept, isSaving] = useWrite(
    () =>
      callFunction('record-consent', {
        clan_id: club.id,
        doc_type: document.doc_type,
        doc_version: document.version,
        document_id: document.id,
        user_agent: navigator.userAgent,
        screen_resolution: `${screen.width}x${screen.height}`,
        consent_method: 'scroll_and_checkbox',
      }),
    {
      failed: 'Ошибка сохранения',
      done: isLast ? 'Вы приняли условия клуба' : undefined,
      reloads: [missingConsentsKey(club.id)],
    },
  )
  return (
    <main className={classes.page}>
      <SectionHeading
        level={1}
        title={
          <>
            <Icon size={22} aria-hidden /> {count > 1 ? `${title} (${place} из ${count})` : title}
          </>
        }
        caption={club.name}
      />
      <section
        ref={text}
        className={classes.text}
        aria-label={title}
        // biome-ignore lint/a11y/noNoninteractiveTabindex: it scrolls, also for the keyboard
        tabIndex={0}
        onScroll={({ currentTarget }: UIEvent<HTMLElement>) => hasEnded(currentTarget) && setIsRead(true)}
      >
        <div>
          <Markdown>{document.content_md ?? ''}</Markdown>
        </div>
      </section>
      <footer className={classes.footer}>
        {!isRead && <p role="status">Прокрутите до конца для ознакомления</p>}
        <Checkbox
          label={`Я полностью ознакомился(ась) с документом «${title}» и принимаю его условия`}
          disabled={!isRead}
          checked={isTicked}
          onChange={({ currentTarget }) => setIsTicked(currentTarget.checked)}
        />
        <Button size="lg" fullWidth disabled={!isTicked} loading={isSaving} onClick={accept}>
          {isLast ? 'Принимаю условия и продолжаю' : 'Принимаю и перехожу к следующему документу'}
        </Button>
        {onRefuse && (
          <Button variant="subtle" color="gray" disabled={isSaving} onClick={onRefuse}>
            Отмена
          </Button>
        )}
        <small>
          Нажимая кнопку, вы подтверждаете ознакомление с документом. Ваше согласие фиксируется с указанием
          даты, IP-адреса и версии документа в соответствии с п.2 ст.160 ГК РФ.
        </small>
      </footer>
    </main>
  )
}
