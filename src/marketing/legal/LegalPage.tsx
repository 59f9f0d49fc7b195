import { Anchor } from '@mantine/core'
import { PublicPage } from '@/core/shell/PublicPage.tsx'
import { toTypedDomain } from '@/core/site/domain-name.ts'
import { WaitingRows } from '@/ui/feedback/States.tsx'
import { Card } from '@/ui/surfaces/Card.tsx'
import type { LegalDocument, Point } from './document.ts'
import classes from './LegalPage.module.css'
import { type Operator, useOperator } from './operator.ts'

interface LegalPageProps {
  pageSlug: string
  title: string
  /** Words the document for this installation's operator and site. */
  write: (operator: Operator, site: string) => LegalDocument
}

/** One of the platform's own documents, to be read. */
export function LegalPage({ pageSlug, title, write }: LegalPageProps) {
  const { operator, isRead, isWaiting } = useOperator()
  const site = operator.site || toTypedDomain(location.host)
  return (
    <PublicPage width="text" head={{ pageSlug }}>
      <Card>
        <article translate="yes" className={classes.text}>
          <h1>{title}</h1>
          {isWaiting ? (
            <WaitingRows />
          ) : (
            <Text
              // What a browser has translated can't be changed, so the text with his details comes in its place.
              key={JSON.stringify(operator)}
              document={write(operator, site)}
              operator={operator}
              site={site}
              unknown={isRead ? 'Реквизиты пока не указаны.' : 'Реквизиты появятся, когда сервер ответит.'}
            />
          )}
        </article>
      </Card>
    </PublicPage>
  )
}

/** Whoever wants something of the operator writes or calls with a press. */
const WAYS: Partial<Record<keyof Operator, string>> = { email: 'mailto:', phone: 'tel:' }

interface TextProps {
  document: LegalDocument
  operator: Operator
  /** His own address, or the one where the page is read. */
  site: string
  /** Stands in place of his details where there are none. */
  unknown: string
}

function Text({ document, operator, site, unknown }: TextProps) {
  const { heading, subject, place, date, preamble, sections, detailsTitle, details } = document
  const isKnown = operator.name || details.some(([, detail]) => operator[detail])
  const lines = details.map(
    ([label, detail]) => [label, detail === 'site' ? site : operator[detail], WAYS[detail]] as const,
  )
  return (
    <>
      <header>
        <strong>{heading}</strong>
        <p>{subject}</p>
        {place && (
          <p className={classes.place}>
            <span>{place}</span> <span>{date}</span>
          </p>
        )}
      </header>
      {preamble && <p>{preamble}</p>}
      {sections.map(({ title, clauses }) => (
        <section key={title}>
          <h2>{title}</h2>
          {clauses.map(({ number, text, points }) => (
            <div key={number ?? title}>
              {text && (
                <p>
                  <strong>{number}.</strong> {text}
                </p>
              )}
              {points && (
                <ul>
                  {points.map((point) => (
                    <li key={String(point)}>
                      <PointText point={point} />
                    </li>
                  ))}
                </ul>
              )}
            </div>
          ))}
        </section>
      ))}
      {detailsTitle && <h2>{detailsTitle}</h2>}
      {isKnown ? (
        <address className={classes.details}>
          <strong>{operator.name}</strong>
          {lines.map(
            ([label, text, way]) =>
              text && (
                <span key={label}>
                  <b>{label}</b> {way ? <Anchor href={way + text.trim()}>{text}</Anchor> : text}
                </span>
              ),
          )}
        </address>
      ) : (
        <p>{unknown}</p>
      )}
    </>
  )
}

/** A term is followed by what it means; words that end in a colon need no dash. */
function PointText({ point }: { point: Point }) {
  if (typeof point === 'string') return point
  const [term, text] = point
  return (
    <>
      <strong>{term}</strong>
      {term.endsWith(':') ? ' ' : ' — '}
      {text}
    </>
  )
}
